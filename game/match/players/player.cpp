#include "game/match/players/player.h"

#include <algorithm>

#include "engine/text/one_line.h"
#include "game/match/flow/game_manager.h"
#include "game/match/placement/hud.h"
#include "game/match/players/player_deck.h"
#include "game/match/territory/player_territory.h"
#include "game/match/territory/territory_manager.h"
#include "game/units/kinds/general_unit.h"
#include "game/units/spawning/arena_spawn_zone.h"

namespace {

const std::vector<EmoteData>& EveryEmote() {
    static const std::vector<EmoteData> emotes = {
        {"happy", EmoteType::Icon},   {"angry", EmoteType::Icon},      {"sad", EmoteType::Icon},
        {"shocked", EmoteType::Icon}, {"yes", EmoteType::Phrase},      {"no", EmoteType::Phrase},
        {"oops", EmoteType::Phrase},  {"goodGame", EmoteType::Phrase}, {"wellPlayed", EmoteType::Phrase},
        {"taunt", EmoteType::Phrase}, {"hello", EmoteType::Phrase},    {"grawlix", EmoteType::Phrase}};
    return emotes;
}

}  // namespace

void Player::Describe(engine::TypeBuilder<Player>& type) {
    type.Class<engine::Component>("Player");
}

Player::Player() : m_emotes(EveryEmote()) {
    m_playerIdx = -1;
    m_peerId = -1;
}

void Player::Init(int playerIdx, std::optional<int> participantPeerId, EntityFaction faction, TeamColors* teamColors,
                  bool isLocalPlayer) {
    m_playerIdx = playerIdx;
    m_peerId = participantPeerId.value_or(playerIdx + 1);
    m_teamColors = teamColors;
    m_isLocalPlayer = isLocalPlayer;
    m_deck = nullptr;
    m_generalUnit.Clear();
    m_loadingProgress = 0;
    m_triggersGeneralAbilityCameras = isLocalPlayer && !LockstepManager::Instance()->IsReplay();
    if (isLocalPlayer) {
        const LocalProfile& profile = LocalProfile::Get();
        InitMetaData(profile.DisplayName(), profile.GuildName(), profile.GuildEmblem(), profile.RankPoints(),
                     profile.Level(), profile.Tier() - profile.PendingTierChange());
    }
    m_lockstepState = {};
    m_faction = faction;
}

void Player::InitMetaData(std::string displayName, std::string guildName, std::string guildEmblem, int rankPoints,
                          int level, int tier) {
    m_displayName = std::move(displayName);
    m_guildName = std::move(guildName);
    m_guildEmblem = std::move(guildEmblem);
    m_rankPoints = rankPoints;
    m_level = level;
    m_tier = tier;
    m_metaDataInitialised = true;
}

void Player::OnGameInitMessage(const QM::QMDataObject& player) {
    const auto name = [&](const char* key) { return engine::OneLine(player.GetString(key, "MISSING!")); };
    InitMetaData(name("displayName"), name("guildName"), player.GetString("guildEmblem", ""),
                 player.GetInt("rankPoints", -1), player.GetInt("level", -1), player.GetInt("tier", -1));
}

void Player::LateInit() {
    m_unitSpawnPos = m_deck->Position.Current();
    TerritoryManager* territories = GameManager::Instance()->GetTerritoryManager();
    m_territory = territories ? territories->GetPlayerTerritory(m_playerIdx) : nullptr;
}

std::optional<EmoteData> Player::LookupEmoteData(const std::string& emoteId) const {
    const auto found = std::find_if(m_emotes.begin(), m_emotes.end(),
                                    [&](const EmoteData& emote) { return emote.emoteId == emoteId; });
    if (found == m_emotes.end()) return std::nullopt;
    return *found;
}

std::vector<Player*> Player::GetOpponentPlayers() const {
    std::vector<Player*> opponents;
    if (!GameManager::IsInstanceValid()) return opponents;
    for (Player* player : GameManager::Instance()->GetPlayers()) {
        if (player->Faction() != Faction()) opponents.push_back(player);
    }
    return opponents;
}

// --- Its units

LockstepEntity* Player::DeckEntity() const {
    return m_deck;
}

CardHand* Player::Hand() const {
    return m_deck;
}

float Player::AverageCardPlacementLatency() const {
    return m_deck ? m_deck->GetAverageCardPlacementLatency() : 0;
}

void Player::LockHeroAbilityCard(LockstepEntity& hero, bool locked) {
    PlayerDeck::CardSlot* slot = m_deck ? m_deck->GetCardSlotHeroAbilityForHero(hero) : nullptr;
    if (!slot) return;
    slot->IsLockedByStatusEffect = locked;
    if (locked) slot->Select(false);
}

void Player::SetGeneralUnit(GeneralUnit* general) {
    m_generalUnit = general;
}

GeneralUnit* Player::GetGeneralUnit() const {
    return static_cast<GeneralUnit*>(m_generalUnit.Get());
}

bool Player::IsGeneralAlive() const {
    const LockstepEntity* general = m_generalUnit.Get();
    return general && general->IsAlive();
}

void Player::OverrideGeneralUnitCurrentHealth(Fixed health) {
    if (GeneralUnit* general = GetGeneralUnit()) general->OverrideGeneralCurrentHealth(health);
}

void Player::SetHero(HeroUnit* hero) {
    m_hero = hero;
}

HeroUnit* Player::GetHero() const {
    return static_cast<HeroUnit*>(m_hero.Get());
}

// --- Its ground

int Player::GetNumCapturePointsControlled() const {
    int controlled = 0;
    for (const ArenaSpawnZone* zone : MatchHost::Get().SpawnZones()) {
        if (zone->GetCapturePoint() && zone->CurrentOwnerIdx() == m_playerIdx) ++controlled;
    }
    return controlled;
}

void Player::AdvanceTerritory() {
    if (!m_territory || !m_territory->AdvanceToNextTerritoryRegion()) return;
    if (m_isLocalPlayer && !GameManager::Instance()->IsReplayMode()) {
        engine::Guarded(this, "territory growth", [] {
            if (const engine::Ref<PlacementHUD> hud = PlacementHUD::Instance()) hud->ShowTerritoryGrowth();
        });
    }
}

void Player::SetTerritory(int index) {
    if (m_territory) m_territory->TrySetToTerritoryRegion(index);
}

void Player::SetFTUEPlacementTerritory(int index) {
    ClearFTUEPlacementTerritory();
    TerritoryManager* territories = GameManager::Instance()->GetTerritoryManager();
    if (!m_territory || !territories) return;
    m_ftuePlacementTerritory = engine::Instantiate(*m_territory);
    m_ftuePlacementTerritory->Init(*territories);
    m_ftuePlacementTerritory->TrySetToTerritoryRegion(index);
}

void Player::ClearFTUEPlacementTerritory() {
    if (m_ftuePlacementTerritory) engine::Destroy(&m_ftuePlacementTerritory->sceneObject());
    m_ftuePlacementTerritory = nullptr;
}
