/*
 * Holds the units of a match, from the choice of what is needed, through loading, to spawning.
 * InitOfflineGame or InitOnlineGame empties the loader and enters the common units and each
 * player's deck in m_preparedUnits. UpdateLoadingProcess must then be called until it returns
 * false, because a unit names the units it depends on only once it is loaded. The spawn methods
 * and the queries look units up in that same map and decks by peer id. A refused unit stops the
 * loading for good, so LoadingFailure has to be asked along the way.
 */
#include "game/appflow/units/unit_loader.h"

#include <algorithm>

#include "engine/base/log.h"
#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/appflow/bundles/rules/bundle_names.h"
#include "game/audio/mix/audio_controller_assistant.h"
#include "game/audio/reactions/audio_director.h"
#include "game/core/services/persist_across_scenes_manager.h"
#include "game/match/arena/spawn_point.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_controller.h"
#include "game/match/players/battle_cheat.h"
#include "game/match/players/player_deck.h"
#include "game/match/players/unit_ai_data.h"
#include "game/online/requests/log_requests.h"
#include "game/online/requests/properties/unit_upgrade_settings.h"
#include "game/online/requests/request_tracker.h"
#include "game/player/catalogue/unit_meta_data_index.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/units/projectiles/bullet_manager.h"
#include "game/units/stats/tower_container.h"
#include "game/units/stats/unit_stats.h"

namespace {

// Before the bundle contents exist this finds nothing, and any unit asked for is refused.
const BundleContents::BundledUnit* InGameEntryOf(const std::string& unitId) {
    return BundleContents::Instance() ? BundleContents::Instance()->FindBundleForUnitInGame(unitId) : nullptr;
}

// The local player gets the override deck if there is one, else the equipped deck. A
// remoteDeckCopyTarget of 2 gives every other player the local profile's deck at index 2; with -1
// each brings his own deck, or takes the bot's if he has none.
std::optional<DeckData> OfflineDeckOf(const Player& player, int remoteDeckCopyTarget) {
    const GameManager& match = *GameManager::Instance();
    const DeckData* deck = nullptr;
    if (player.IsLocalPlayer()) {
        deck = match.OverrideDeck() ? match.OverrideDeck() : LocalProfile::Get().EquippedDeck();
    } else if (remoteDeckCopyTarget >= 0) {
        deck = LocalProfile::Get().DeckAtIndex(remoteDeckCopyTarget);
    } else {
        const std::optional<DeckData> own = player.OwnDeck();
        return own ? own : match.MatchConfig().m_botInitData.botDeck;
    }
    return deck ? std::optional(*deck) : std::nullopt;
}

const UnitMetaDataIndex::UnitMetaData* ArtOf(const std::string& unitId) {
    UnitMetaDataIndex* const index = UnitMetaDataIndex::Instance();
    return index ? index->GetUnitMetaData(unitId) : nullptr;
}

services::Json DeckAsJson(const DeckData& deck) {
    // Text that can't be parsed becomes a JSON null, so the rest of the report still goes out.
    return services::Json::Parse(deck.ToQMDataObject()->CachedRawJson()).value_or(nullptr);
}

}  // namespace

UnitLoader::UnitLoader()
    : m_catalogue(UnitCatalogue::CurrentOrLocal()), m_root(engine::SceneObject::New("[UnitLoader]")) {
    // The category roots and the templates hang beneath this object. It stays inactive, as they
    // are there only to be copied.
    m_root->SetActive(false);
    QM::PersistAcrossScenesManager::PersistAcrossScenes(*m_root, true);
    UnitSource::Set(this);
    UnitUpgradeSettings::UseLocalUnlessKnown();
    AssetBundles::AssetBundleManager::OpenPackagedManifest(AssetBundles::AssetBundleManager::BundledFiles::AllOpen);
}

UnitLoader::~UnitLoader() {
    // The units destroy their own templates and give back their bundles here, before the root
    // above those templates goes.
    Flush();
    if (m_root) engine::Destroy(m_root.Get());
    // Another loader may have registered itself since, and its entry must stay.
    if (&UnitSource::Get() == this) UnitSource::Set(nullptr);
}

// Brings the loader back to empty, the refusal included, so that a new match can start from it.
// Pointers handed out by GetUnitData, GetDeckData or GetTowerData end here. The exchange empties
// the map first, so no lookup finds a unit that is being unloaded.
void UnitLoader::Flush() {
    for (auto& [unitId, unit] : std::exchange(m_preparedUnits, {})) unit.OnUnload();
    if (m_towerData) m_towerData->Release();
    if (AudioControllerAssistant::IsInstanceValid()) {
        // The groups are flushed after the units have given back their own sounds.
        AudioControllerAssistant::Instance()->Flush(c_generalEntranceVOAudioControllerGroup);
        AudioControllerAssistant::Instance()->Flush(LoadedUnit::c_audioControllerGroup);
    }
    m_towerData.reset();
    m_playerDeckData.clear();
    m_generals.clear();
    // With this unset, AreEntrancesLoading asks for the entrances of the next match.
    m_generalEntranceVOLoaders.reset();
    m_refusal.clear();
}

// --- What the match needs

bool UnitLoader::InitOfflineGame(int remoteDeckCopyTarget) {
    // What the last match left goes first. A failure further down leaves the units entered so far
    // in place until the next flush.
    Flush();
    if (!AddWhatEveryMatchNeeds()) return false;
    int playerIdx = 0;
    for (const Player* player : GameManager::Instance()->GetPlayers()) {
        const std::optional<DeckData> deck = OfflineDeckOf(*player, remoteDeckCopyTarget);
        // No refusal is recorded for this, so LoadingFailure stays empty; the log and the false
        // result are what tells of it.
        if (!deck) engine::Log(engine::LogLevel::Error, "a player has no deck");
        // The index follows the order of the players and has nothing to do with the peer id: the
        // first gets 0, the second 1, and a third makes AddDeck fail.
        if (!deck || !AddDeck(player->PeerId(), playerIdx++, *deck)) return false;
    }
    return true;
}

// Takes the decks from the data received instead of from the profile. The order of the list gives
// the player indices, and a missing list or a player without a deck ends it with false.
bool UnitLoader::InitOnlineGame(QM::QMDataObject& players) {
    Flush();
    const auto list = players.GetQMDataObjectList("players");
    if (!list || !AddWhatEveryMatchNeeds()) return false;
    int playerIdx = 0;
    for (const QM::QMDataObjectPtr& player : *list) {
        const QM::QMDataObjectPtr content = player->GetQMDataObject("deck");
        if (!content) return false;
        DeckData deck;
        deck.OnDeckUpdateReceived(*content);
        if (!AddDeck(player->GetInt("peerId"), playerIdx++, deck)) return false;
    }
    // This comes last because it reads the decks that AddDeck has stored. Its finding doesn't
    // change the result.
    CheckLocalDeck(*list);
    return true;
}

// Reports that the deck received for the local player isn't the one he has equipped. The match
// goes on either way.
void UnitLoader::CheckLocalDeck(const std::vector<QM::QMDataObjectPtr>& players) const {
    if (LockstepManager::Instance()->IsReplay()) return;  // it was fought with the deck of that day
    const GameManager& match = *GameManager::Instance();
    const Player* const local = match.GetLocalPlayer();
    const DeckData* const equipped = LocalProfile::Get().EquippedDeck();
    const DeckData* const received = local ? GetDeckData(local->PeerId()) : nullptr;
    // An override deck is meant to differ from the equipped one. Past this line the local player
    // is known to exist, since without him nothing counts as received.
    if (match.OverrideDeck() || !equipped || !received || equipped->MatchesOtherDeck(*received, true)) return;

    services::Json decks = services::Json::Object();
    for (const QM::QMDataObjectPtr& player : players) {
        const int peerId = player->GetInt("peerId");
        const char* const side = peerId == local->PeerId() ? "localPlayer" : "remotePlayer";
        // The report has room for one player on each side. Two remote players, for example, would
        // overwrite each other, so then nothing is sent.
        if (decks.Has(side)) return;
        // InitOnlineGame has stored a deck for each peer in this list before the call, so there is
        // one to dereference.
        decks[side] = services::Json::Object({{"playerId", player->GetString("playerId", "Not Found")},
                                              {"serverDeck", DeckAsJson(*GetDeckData(peerId))}});
        if (peerId == local->PeerId()) decks[side]["localDeck"] = DeckAsJson(*equipped);
    }
    GSRequestTracker::Send(GenericLogRequest("DeckLogging", "Player deck does not match recieved deck", decks));
}

bool UnitLoader::AddWhatEveryMatchNeeds() {
    const GameManager& match = *GameManager::Instance();
    // These go through AddUnit rather than AddCard, so they need a bundle but no definition in the
    // catalogue.
    for (const char* unitId : {"playerDeck", "logicMatchController", "logicBulletManager", "structureTower"}) {
        if (!AddUnit(unitId, c_allPlayersBitfield)) return false;
    }
    // The front end has brought these already, but a new player comes to his first battle without it.
    for (const char* bundle : {BundleNames::UnitsCards, BundleNames::UnitsMiniCards, BundleNames::UnitsEmotes}) {
        if (!AssetBundles::AssetBundleManager::IsAssetBundleLoaded(bundle))
            AssetBundles::AssetBundleManager::LoadAssetBundle(bundle);
    }
    for (const GameManager::RiftdoorBonusCard& card : match.RiftdoorBonusCards()) {
        if (!AddCard(card.m_unitId, c_allPlayersBitfield)) return false;
    }
    const std::string group = match.GetArenaEnvironmentGroupId();
    if (group.empty()) return true;  // without an arena the towers need no looks
    // The towers' looks depend on the arena's environment group. They load as a container of their
    // own, beside the prepared units.
    const std::string towerId = SpawnPointEnvUnit::UnitOfGroup("structureTower", group);
    const auto* const towers = InGameEntryOf(towerId);
    if (!towers) return Refuse(towerId);
    // This only names the load; the first poll in UpdateLoadingProcess begins it.
    m_towerData.emplace(towers->m_bundleName, towers->m_unitId, engine::TypeInfo::Of<TowerContainer>());
    // The front end takes a count off, as for a unit. Were it the container's, whose release may be put off, that
    // release would take the towers from the next match.
    AssetBundles::AssetBundleManager::LoadAssetBundle(towers->m_bundleName);
    return true;
}

bool UnitLoader::AddDeck(int peerId, int playerIdx, const DeckData& deck) {
    // There are two places, 0 and 1. A deck without a general is turned down as well, and neither
    // case records a refusal.
    if (deck.GeneralUnitId().empty() || playerIdx > 1) return false;
    m_playerDeckData[peerId] = deck;
    for (const std::string& unitId : deck.UnitIds()) {
        // An empty slot is skipped. Player 0 has the bit 1 and player 1 the bit 2, so a card in
        // both decks ends up with 3.
        if (!unitId.empty() && !AddCard(unitId, 1 << playerIdx)) return false;
    }
    const Player* const local = GameManager::Instance()->GetLocalPlayer();
    // The local player's general is put at the front whatever the order of the players: a remote
    // "A" followed by a local "B" gives B, A.
    m_generals.insert(local && local->PeerId() == peerId ? m_generals.begin() : m_generals.end(), deck.GeneralUnitId());
    return AddCard(deck.GeneralUnitId(), 1 << playerIdx);
}

// A card needs a definition as well as a bundle; AddUnit alone would accept it without the first.
bool UnitLoader::AddCard(const std::string& unitId, int playersBitfield) {
    return GetUnitDefinition(unitId) ? AddUnit(unitId, playersBitfield) : Refuse(unitId);
}

bool UnitLoader::AddUnit(const std::string& unitId, int playersBitfield) {
    // A unit that is already prepared only gains the players' bits, so its container and its
    // bundle are asked for once.
    if (!UnitIdIsValid(unitId)) {
        const UnitDefinition* const definition = GetUnitDefinition(unitId);
        const auto* const entry = InGameEntryOf(unitId);
        if (!entry) return Refuse(unitId);
        // Only the entry is made here. The load itself begins when UpdateLoadingProcess first
        // polls the unit.
        m_preparedUnits.try_emplace(unitId, unitId, definition, entry->m_bundleName,
                                    GetUnitCategoryRoot(definition ? definition->Category() : ""));
        // This count keeps it from one match to the next, until the front end takes it off.
        AssetBundles::AssetBundleManager::LoadAssetBundle(entry->m_bundleName);
    }
    m_preparedUnits.at(unitId).AddPlayers(playersBitfield);
    return true;
}

// Returns false in each case, so that callers can pass it straight on. The text stays until the
// next flush, and a later refusal replaces it.
bool UnitLoader::Refuse(const std::string& unitId) {
    m_refusal = "the unit \"" + unitId + "\" has no definition or no bundle";
    engine::Log(engine::LogLevel::Error, m_refusal);
    return false;
}

engine::SceneObject& UnitLoader::GetUnitCategoryRoot(const std::string& category) {
    // A category "X" gets the object "[X]", and units without a category share "[uncategorised]".
    // An object that already has the name is used again.
    const std::string name = "[" + (category.empty() ? "uncategorised" : category) + "]";
    engine::SceneObject* const known = m_root->FindChild(name);
    return known ? *known : engine::SceneObject::New(name, m_root.Get());
}

// --- Loading

bool UnitLoader::UpdateLoadingProcess() {
    // After a refusal the loading never counts as finished. A caller that waits only for false
    // would wait forever, and must ask LoadingFailure too.
    if (!m_refusal.empty()) return true;
    bool goesOn = AreEntrancesLoading();
    // Dependents are collected here and added after the loop, so that the map doesn't grow while
    // it is being walked. If two units name the same one, their bits join: 1 and 2 give 3.
    std::map<std::string, int> dependents;
    for (auto& [unitId, unit] : m_preparedUnits) {
        // The call stands to the left of the "or" on purpose of its effect: the other way round,
        // units behind the first unfinished one wouldn't be polled, and they would load one after
        // the other.
        goesOn = unit.UpdateLoading() || goesOn;
        for (const std::string& dependent : unit.GetDependentUnitIds()) {
            if (!UnitIdIsValid(dependent)) dependents[dependent] |= unit.UsedByPlayers();
        }
    }
    for (const auto& [unitId, players] : dependents) AddUnit(unitId, players);
    if (m_towerData && !m_towerData->Poll()) goesOn = true;
    // Units added just now haven't been polled, so another round is due. If A arrives and names B,
    // this call returns true and the next one begins to load B.
    return goesOn || !dependents.empty();
}

bool UnitLoader::AreEntrancesLoading() {
    if (!AudioDirector_QM::IsInstanceValid()) return false;
    // The entrances are asked for once in a match; later calls only look at how far they are.
    if (!m_generalEntranceVOLoaders) {
        m_generalEntranceVOLoaders =
            AudioDirector::Instance()->LoadGeneralEntranceVO(m_generals, c_generalEntranceVOAudioControllerGroup);
    }
    // A missing loader or a failed one counts as finished, so a silent entrance doesn't keep the
    // match waiting.
    return std::ranges::any_of(*m_generalEntranceVOLoaders, [](const AudioControllerLoaderPtr& loader) {
        return loader && loader->CurrentState == AudioControllerLoader::State::Loading;
    });
}

std::string UnitLoader::LoadingFailure() const {
    // A refusal goes before any failed load, since it alone can't be cured by waiting. Sounds are
    // not looked at, because a match can do without them.
    if (!m_refusal.empty()) return m_refusal;
    for (const auto& [unitId, unit] : m_preparedUnits) {
        if (std::string failure = unit.Failure(); !failure.empty()) return failure;
    }
    return m_towerData ? m_towerData->Failure() : "";
}

// --- Spawning

void UnitLoader::SpawnStartingUnits(const std::vector<SpawnPoint*>& points) {
    // No unit id is passed, so each point decides for itself what it spawns.
    for (const SpawnPoint* point : points) SpawnUnitAtSpawnPoint(*point, point->FindParentEntity());
}

LockstepEntity* UnitLoader::SpawnUnitAtSpawnPoint(const SpawnPoint& point, LockstepEntity* parent,
                                                  const std::string& unitId) {
    const engine::Transform& place = point.transform();
    // The scene's floating-point position and direction become fixed-point numbers here, before
    // they reach the entity.
    LockstepEntity* const entity = SpawnUnitWithOrientation(
        unitId.empty() ? point.GetUnitIdToSpawn() : unitId, parent, FixedVec3::CreateFromFloat(place.Position()),
        FixedVec3::CreateFromFloat(place.Forward()).ToXZAngle(), EntitySpawnType::UnitLoader, point.PlayerIndex());
    // The match learns of its controller and its bullet manager by their type, not by their id. If
    // nothing was spawned, the three casts give null and nothing is set.
    if (auto* clock = dynamic_cast<MatchController*>(entity)) GameManager::Instance()->SetMatchController(clock);
    if (auto* bullets = dynamic_cast<BulletManager*>(entity)) GameManager::Instance()->SetBulletManager(bullets);
    if (auto* deck = dynamic_cast<PlayerDeck*>(entity)) FillDeck(*deck);
    return entity;
}

void UnitLoader::FillDeck(PlayerDeck& deck) {
    // The deck must have an owner by now. Spawn sets him from the player index of the spawn point.
    if (const DeckData* cards = GetDeckData(deck.Player()->PeerId())) {
        std::vector<std::string> order;
        if (GameManager::Instance()->MatchConfig().m_isFtueMatch) order = TutorialProgress::Get().TakeCustomDeckOrder();
        // Without an order of its own, a tutorial match uses the order of the deck, like any
        // other.
        if (order.empty()) order = cards->UnitIds();
        for (const std::string& unitId : order) {
            const UnitData* const unit = GetUnitData(unitId);
            const UnitDefinition* const definition = unit ? unit->Definition() : nullptr;
            // Empty slots are left out. A card whose unit isn't prepared still goes in, but
            // without a hero ability.
            if (!unitId.empty()) deck.AddUnit(unitId, definition ? definition->HeroAbilityDef() : nullptr);
        }
    }
    // The hand comes after the cards, because it is drawn from what was added above.
    deck.InitHand();
    if (!LockstepManager::Instance()->IsMultiplayer()) LockstepAction_BattleCheat::AddAll(deck);
}

LockstepEntity* UnitLoader::SpawnUnitWithOrientation(const std::string& unitId, LockstepEntity* parent, FixedVec3 pos,
                                                     Fixed orient, EntitySpawnType spawnType, int playerIdx) {
    const auto found = m_preparedUnits.find(unitId);
    if (found == m_preparedUnits.end()) return nullptr;
    LoadedUnit& unit = found->second;
    // Only a parent that is itself a unit, and a prepared one, has stat data to lend.
    const UnitData* const ofParent = parent && parent->AsUnit() ? GetUnitData(parent->UnitId()) : nullptr;
    // A unit with an empty list of its own takes its parent's data, and keeps it for later spawns.
    // Once the borrowed list has entries this condition no longer holds, so another parent doesn't
    // replace it here.
    if (ofParent && unit.StatData() && unit.StatData()->StatsDataList.empty())
        unit.BorrowStatData(ofParent->StatData());
    return unit.Spawn(parent, pos, spawnType, playerIdx, orient, nullptr);
}

// Leaves the orientation open, and lets the caller bring the stats. Both spawn methods return none
// for a unit that wasn't prepared; nothing is loaded at this point.
LockstepEntity* UnitLoader::SpawnUnit(const std::string& unitId, LockstepEntity* parent, FixedVec3 pos,
                                      EntitySpawnType spawnType, int playerIdx, UnitStatsInfoPtr overrideStats,
                                      const StatsData_Container* parentStatsDataContainer) {
    const auto found = m_preparedUnits.find(unitId);
    if (found == m_preparedUnits.end()) return nullptr;
    // Unlike the method above, this replaces the unit's stat data even if it has its own, and does
    // so for later spawns too.
    found->second.BorrowStatData(parentStatsDataContainer);
    return found->second.Spawn(parent, pos, spawnType, playerIdx, std::nullopt, std::move(overrideStats));
}

// --- What is known of units

const LoadedUnit* UnitLoader::GetUnitData(const std::string& unitId) const {
    const auto found = m_preparedUnits.find(unitId);
    return found == m_preparedUnits.end() ? nullptr : &found->second;
}

const DeckData* UnitLoader::GetDeckData(int peerId) const {
    const auto found = m_playerDeckData.find(peerId);
    return found == m_playerDeckData.end() ? nullptr : &found->second;
}

const TowerContainer* UnitLoader::GetTowerData() const {
    // None in a match without an arena, and none until the container has arrived.
    return m_towerData ? dynamic_cast<const TowerContainer*>(m_towerData->Asset()) : nullptr;
}

const engine::SceneObject* UnitLoader::GetUnitTemplate(const std::string& unitId) const {
    const UnitData* const unit = GetUnitData(unitId);
    return unit ? unit->Template() : nullptr;
}

StatsData_Container* UnitLoader::GetUnitContainer(const std::string& unitId) const {
    const UnitData* const unit = GetUnitData(unitId);
    // This is the unit's own data, even while StatData points to what it has borrowed.
    return unit && unit->Container() ? &unit->Container()->UnitStatsDataContainer : nullptr;
}

const UnitAIData* UnitLoader::GetAIData(const std::string& unitId) const {
    const UnitData* const unit = GetUnitData(unitId);
    return unit && unit->Container() ? dynamic_cast<const UnitAIData*>(unit->Container()->m_aiData.Get()) : nullptr;
}

std::string UnitLoader::CardSprite(const std::string& unitId) const {
    const auto* const art = ArtOf(unitId);
    return art ? art->m_cardSpriteName : "";
}

std::string UnitLoader::HeroAbilityCardSprite(const std::string& unitId) const {
    const auto* const art = ArtOf(unitId);
    return art ? art->m_abilityCardSpriteName : "";
}

// Builds on the given stats if there are any, and otherwise on the entity and its player. The data
// attached is what the unit uses at present, borrowed or not; an entity whose unit isn't prepared
// gets none.
std::unique_ptr<EntityStats> UnitLoader::CreateStats(LockstepEntity& entity, UnitStatsInfoPtr given) const {
    auto stats =
        given ? std::make_unique<UnitStats>(std::move(given)) : std::make_unique<UnitStats>(entity, entity.Player());
    if (const UnitData* const unit = GetUnitData(entity.UnitId())) stats->SetUnitStatsData(unit->StatData());
    return stats;
}

bool UnitLoader::HasUnitInPlayerDeck(int peerId, const std::string& unitId) const {
    const DeckData* const deck = GetDeckData(peerId);
    return deck && deck->GetStatsForUnit(unitId);
}

// Structures are settled first, so a deck has no say in their level. Other units take their stats
// from the peer's deck, and the level override counts only for those that aren't in it.
UnitStatsInfoPtr UnitLoader::GetStatsForUnit(int peerId, const std::string& unitId, int notInDeckLevelOverride) const {
    const UnitDefinition* const definition = GetUnitDefinition(unitId);
    if (definition && definition->IsStructure()) {
        const int fixedLevel = GameManager::Instance()->OverrideStructureLevel();
        const MatchPlayer* const owner = MatchHost::Get().GetPlayerByPeerId(peerId);
        // A fixed level of 5 is used as it is. With -1 an owner of level 7 gives 7, and without an
        // owner the -1 is passed on.
        const int level = fixedLevel >= 0 || !owner ? fixedLevel : owner->Level();
        return std::make_shared<UnitStatsInfo>(UnitStatsInfo{unitId, level});
    }
    if (const DeckData* deck = GetDeckData(peerId)) {
        if (UnitStatsInfoPtr inDeck = deck->GetStatsForUnit(unitId)) return inDeck;
    }
    return UnitSource::GetStatsForUnit(peerId, unitId, notInDeckLevelOverride);
}
