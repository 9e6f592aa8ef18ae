/*
 * Readies the units that one match can need, keeps the decks of its players by peer id, and spawns
 * units from what it has readied. An init call fills the table of units and the decks,
 * BeginLoadingUnits then makes the pools, and spawning looks units up in that same table.
 * Preparation follows the units that a unit itself brings in, and the first one that can't be
 * played ends it with false. The object serves as the UnitSource while it is registered, and its
 * lookups in the table give null for a unit that was not prepared.
 */
#include "game/match/offline/local_unit_loader.h"

#include <cctype>

#include "engine/base/log.h"
#include "game/core/data/data_file.h"
#include "game/match/arena/spawn_point.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_controller.h"
#include "game/match/players/player_deck.h"
#include "game/match/players/unit_ai_data.h"
#include "game/online/requests/properties/unit_upgrade_settings.h"
#include "game/sim/entities/entity_manager.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/projectiles/bullet_manager.h"
#include "game/units/stats/tower_container.h"
#include "game/units/stats/unit_container.h"
#include "game/units/stats/unit_stats.h"

namespace {

// Every match needs them, whatever the decks.
constexpr const char* c_essentialUnits[] = {"playerDeck", "logicMatchController", "logicBulletManager",
                                            "structureTower"};

// Null when no player has this index. Spawn takes that to mean a unit without an owner.
MatchPlayer* PlayerWithIndex(int playerIdx) {
    for (MatchPlayer* player : MatchHost::Get().Players()) {
        if (player->PlayerIdx() == playerIdx) return player;
    }
    return nullptr;
}

// A file that can't be loaded gives a default value, which has no map, so LoadDeck answers with no
// deck instead of failing.
QM::DataValue DataOf(const std::string& path) {
    const auto* const file = engine::Resources::Load<QM::DataFile>(path);
    return file ? file->data : QM::DataValue();
}

}  // namespace

std::optional<DeckData> LocalUnitLoader::LoadDeck(const std::string& name) {
    const QM::DataMapPtr data = DataOf("decks/" + name).Map();
    if (!data) return std::nullopt;
    QM::QMDataObject content(*data);
    DeckData deck;
    deck.OnDeckUpdateReceived(content);
    return deck;
}

// The catalogue is bound once, as a reference, so this loader looks in the same one for its whole
// life. Registering as the UnitSource lasts until the destructor or until another source is set.
LocalUnitLoader::LocalUnitLoader() : m_catalogue(UnitCatalogue::CurrentOrLocal()) {
    UnitSource::Set(this);
    UnitUpgradeSettings::UseLocalUnlessKnown();
}

LocalUnitLoader::~LocalUnitLoader() {
    // Another source may have taken the place meanwhile. Clearing it without this check would
    // leave that one unregistered.
    if (&UnitSource::Get() == this) UnitSource::Set(nullptr);
}

// --- Preparation

bool LocalUnitLoader::InitOfflineGame(int remoteDeckCopyTarget) {
    // This has to come first, since it clears the units and decks that the loop then fills. One
    // player without a deck, or with a card that can't be played, fails the whole call.
    if (!PrepareMatch()) return false;
    for (const Player* player : GameManager::Instance()->GetPlayers()) {
        const std::optional<DeckData> deck = OfflineDeckOf(*player, remoteDeckCopyTarget);
        if (!deck || !PrepareDeck(player->PeerId(), *deck)) return false;
    }
    return true;
}

// Here the decks come with the players' data, each stored under the peer id beside it. A missing
// list or a player without a deck gives false.
bool LocalUnitLoader::InitOnlineGame(QM::QMDataObject& players) {
    if (!PrepareMatch()) return false;
    const auto list = players.GetQMDataObjectList("players");
    if (!list) return false;
    for (const QM::QMDataObjectPtr& player : *list) {
        const QM::QMDataObjectPtr content = player->GetQMDataObject("deck");
        if (!content) return false;
        DeckData deck;
        deck.OnDeckUpdateReceived(*content);
        if (!PrepareDeck(player->GetInt("peerId"), deck)) return false;
    }
    return true;
}

// The local player gets the forced deck, else the equipped one, else deck "A". A target of 0 or
// more gives the remote players that same choice. With -1 a remote player gets the deck it owns,
// or the bot's deck when it has none.
std::optional<DeckData> LocalUnitLoader::OfflineDeckOf(const Player& player, int remoteDeckCopyTarget) const {
    const GameManager& match = *GameManager::Instance();
    if (player.IsLocalPlayer() || remoteDeckCopyTarget >= 0) {
        if (const DeckData* forced = match.OverrideDeck()) return *forced;
        if (const DeckData* equipped = LocalProfile::Get().EquippedDeck()) return *equipped;
        return LoadDeck("A");
    }
    if (const std::optional<DeckData> own = player.OwnDeck()) return own;
    return match.MatchConfig().m_botInitData.botDeck;
}

bool LocalUnitLoader::PrepareMatch() {
    // Nothing of an earlier match may stay: old units would count as prepared, and an old m_loaded
    // would keep BeginLoadingUnits from making the pools.
    m_units.clear();
    m_decks.clear();
    m_loaded = false;

    const GameManager& match = *GameManager::Instance();
    std::string group = match.GetArenaEnvironmentGroupId();
    // A group "desert" becomes "Desert", so that the path ends in "structureTowerDesert". The cast
    // is needed because toupper is undefined for negative char values, and an empty group has no
    // first letter to change.
    if (!group.empty()) group[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(group[0])));
    const std::string towers = "towers/structureTower";
    m_towers = engine::Resources::Load<TowerContainer>(towers + group);
    // An environment without towers of its own uses the common ones. If those are absent too,
    // preparation still goes on and GetTowerData gives null.
    if (!m_towers) m_towers = engine::Resources::Load<TowerContainer>(towers);

    for (const char* unitId : c_essentialUnits) {
        if (!Prepare(unitId)) return false;
    }
    for (const GameManager::RiftdoorBonusCard& card : match.RiftdoorBonusCards()) {
        if (!Prepare(card.m_unitId)) return false;
    }
    return true;
}

// A deck without a general is refused before it is stored. Empty card slots are allowed and passed
// over.
bool LocalUnitLoader::PrepareDeck(int peerId, const DeckData& deck) {
    if (deck.GeneralUnitId().empty()) return false;
    m_decks[peerId] = deck;
    for (const std::string& unitId : deck.UnitIds()) {
        if (!unitId.empty() && !Prepare(unitId)) return false;
    }
    return Prepare(deck.GeneralUnitId());
}

bool LocalUnitLoader::Prepare(const std::string& unitId) {
    // Besides saving work when decks share a card, this ends the recursion for units that bring in
    // each other.
    if (m_units.contains(unitId)) return true;
    auto* const container = engine::Resources::Load<UnitContainer>("units/" + unitId);
    // A unit is playable only with a container, a template that carries a LockstepEntity, and a
    // definition in the catalogue.
    const auto* const entity = container && container->m_inGameTemplate
                                   ? container->m_inGameTemplate->GetComponent<LockstepEntity>()
                                   : nullptr;
    if (!entity || !GetUnitDefinition(unitId)) {
        engine::Log(engine::LogLevel::Error, "the unit \"" + unitId + "\" has no definition or no template");
        return false;
    }
    // The entry has to be made before the dependents are visited. If X brings in Y and Y brings in
    // X, the second call for X finds it here and returns; entered later, the two would recurse
    // without end.
    m_units[unitId] = {container, &container->UnitStatsDataContainer};
    for (const std::string& dependent : entity->DependentUnitIds()) {
        if (!Prepare(dependent)) return false;
    }
    return true;
}

void LocalUnitLoader::BeginLoadingUnits() {
    // A second call in the same match does nothing, so no pool is set up twice. PrepareMatch opens
    // the way again.
    if (m_loaded) return;
    for (const auto& [unitId, unit] : m_units) {
        const int count = unit.container->m_numToPreAlloc;
        // A count of 10 asks for a pool with 10 and 20; a count of 0 or less asks for none.
        if (count > 0) QM::PoolManager::InitPool(*unit.container->m_inGameTemplate, count, count * 2);
    }
    m_loaded = true;
}

// --- Spawning

void LocalUnitLoader::SpawnStartingUnits(const std::vector<SpawnPoint*>& points) {
    for (const SpawnPoint* point : points) SpawnAt(*point);
}

void LocalUnitLoader::SpawnAt(const SpawnPoint& point) {
    const engine::Transform& place = point.transform();
    // The scene's float direction becomes a fixed-point angle here, as the position does below,
    // before the simulation gets them.
    const Fixed heading = FixedVec3::CreateFromFloat(place.Forward()).ToXZAngle();
    LockstepEntity* const entity =
        Spawn(point.GetUnitIdToSpawn(), point.FindParentEntity(), FixedVec3::CreateFromFloat(place.Position()),
              EntitySpawnType::UnitLoader, point.PlayerIndex(), heading, nullptr, nullptr);
    // The type of the spawned entity decides which extra step follows. If the unit was not
    // prepared, Spawn gives null, the three casts give null as well, and nothing happens.
    if (auto* clock = dynamic_cast<MatchController*>(entity)) GameManager::Instance()->SetMatchController(clock);
    if (auto* bullets = dynamic_cast<BulletManager*>(entity)) GameManager::Instance()->SetBulletManager(bullets);
    if (auto* deck = dynamic_cast<PlayerDeck*>(entity)) FillDeck(*deck);
}

void LocalUnitLoader::FillDeck(PlayerDeck& deck) {
    if (const DeckData* cards = GetDeckData(deck.Player()->PeerId())) {
        for (const std::string& unitId : cards->UnitIds()) {
            // The definition is used unchecked: an init call that succeeded has found one for
            // every card in the stored decks.
            if (!unitId.empty()) deck.AddUnit(unitId, GetUnitDefinition(unitId)->HeroAbilityDef());
        }
    }
    // This follows the adding of the cards, and it also runs for a player without deck data.
    deck.InitHand();
}

LockstepEntity* LocalUnitLoader::SpawnUnit(const std::string& unitId, LockstepEntity* parent, FixedVec3 pos,
                                           EntitySpawnType spawnType, int playerIdx, UnitStatsInfoPtr overrideStats,
                                           const StatsData_Container* parentStatsDataContainer) {
    // No heading is passed, so Spawn leaves the entity's orientation as it is.
    return Spawn(unitId, parent, pos, spawnType, playerIdx, std::nullopt, std::move(overrideStats),
                 parentStatsDataContainer);
}

LockstepEntity* LocalUnitLoader::Spawn(const std::string& unitId, LockstepEntity* parent, FixedVec3 pos,
                                       EntitySpawnType spawnType, int playerIdx, std::optional<Fixed> heading,
                                       UnitStatsInfoPtr overrideStats, const StatsData_Container* parentStats) {
    const auto found = m_units.find(unitId);
    if (found == m_units.end()) return nullptr;
    Unit& unit = found->second;
    // The lent stats replace those in the table, so later spawns of this unit without a parent,
    // and CreateStats, use them too. The table doesn't own them, so the lender must outlive their
    // use.
    if (parentStats) unit.stats = parentStats;

    // Handed to SpawnInternal to set up the new entity. It captures locals by reference, so it
    // must not be kept beyond this call. An entity without an owner becomes neutral if it is
    // capturable; otherwise its faction is left alone.
    const auto prepare = [&](LockstepEntity& entity) {
        const UnitBase* const body = entity.AsUnit();
        if (MatchPlayer* owner = PlayerWithIndex(playerIdx)) {
            entity.SetPlayer(owner);
            entity.SetFaction(owner->Faction(), true, entity.TargetsOwnFaction());
        } else if (body && body->IsCapturable()) {
            entity.SetFaction(EntityFaction::Neutral, false, false);
        }
        if (overrideStats) {
            entity.SetOverrideStats(overrideStats);
            // The cast is unchecked and relies on Stats() being a UnitStats, the type that
            // CreateStats makes.
            static_cast<UnitStats&>(*entity.Stats()).SetUnitStatsData(unit.stats);
        }
        if (heading) entity.Orientation.Init(*heading);
        entity.ApplyUnitDefinition(GetUnitDefinition(unitId));
    };
    return &LockstepManager::Instance()->EntityManager()->SpawnInternal(*unit.container->m_inGameTemplate, parent, pos,
                                                                        spawnType, prepare);
}

// --- What is known of units

std::vector<const UnitContainer*> LocalUnitLoader::PreparedUnits() const {
    std::vector<const UnitContainer*> units;
    for (const auto& [unitId, unit] : m_units) units.push_back(unit.container.Get());
    return units;
}

const DeckData* LocalUnitLoader::GetDeckData(int peerId) const {
    const auto found = m_decks.find(peerId);
    return found == m_decks.end() ? nullptr : &found->second;
}

const UnitDefinition* LocalUnitLoader::GetUnitDefinition(const std::string& unitId) const {
    return m_catalogue.Find(unitId);
}

const engine::SceneObject* LocalUnitLoader::GetUnitTemplate(const std::string& unitId) const {
    const auto found = m_units.find(unitId);
    return found == m_units.end() ? nullptr : found->second.container->m_inGameTemplate.Get();
}

// These are the container's own stats, even when a parent has lent others; CreateStats uses the
// lent ones.
StatsData_Container* LocalUnitLoader::GetUnitContainer(const std::string& unitId) const {
    const auto found = m_units.find(unitId);
    return found == m_units.end() ? nullptr : &found->second.container->UnitStatsDataContainer;
}

// Given stats win; otherwise they are made from the entity and its player. The data comes from the
// table, so a unit that was not prepared gets none here.
std::unique_ptr<EntityStats> LocalUnitLoader::CreateStats(LockstepEntity& entity, UnitStatsInfoPtr given) const {
    auto stats =
        given ? std::make_unique<UnitStats>(std::move(given)) : std::make_unique<UnitStats>(entity, entity.Player());
    const auto found = m_units.find(entity.UnitId());
    if (found != m_units.end()) stats->SetUnitStatsData(found->second.stats);
    return stats;
}

bool LocalUnitLoader::HasUnitInPlayerDeck(int peerId, const std::string& unitId) const {
    const DeckData* const deck = GetDeckData(peerId);
    return deck && deck->GetStatsForUnit(unitId);
}

UnitStatsInfoPtr LocalUnitLoader::GetStatsForUnit(int peerId, const std::string& unitId,
                                                  int notInDeckLevelOverride) const {
    const UnitDefinition* const definition = GetUnitDefinition(unitId);
    if (definition && definition->IsStructure()) {
        const int fixedLevel = GameManager::Instance()->OverrideStructureLevel();
        const MatchPlayer* const owner = MatchHost::Get().GetPlayerByPeerId(peerId);
        // Structures ignore the deck. A fixed level of 5 gives 5; with -1 and an owner of level 9
        // the result is 9; with -1 and no owner it stays -1.
        const int level = fixedLevel >= 0 || !owner ? fixedLevel : owner->Level();
        return std::make_shared<UnitStatsInfo>(UnitStatsInfo{unitId, level});
    }
    // The override level matters only for units that are not in the peer's deck, and the base
    // class deals with those.
    if (const DeckData* deck = GetDeckData(peerId)) {
        if (UnitStatsInfoPtr inDeck = deck->GetStatsForUnit(unitId)) return inDeck;
    }
    return UnitSource::GetStatsForUnit(peerId, unitId, notInDeckLevelOverride);
}

const UnitAIData* LocalUnitLoader::GetAIData(const std::string& unitId) const {
    const auto found = m_units.find(unitId);
    if (found == m_units.end()) return nullptr;
    // Null also when the container has no AI data or data of another type.
    return dynamic_cast<const UnitAIData*>(found->second.container->m_aiData.Get());
}
