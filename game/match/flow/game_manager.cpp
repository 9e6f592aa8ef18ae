/*
 * Drives a match from frame to frame and answers questions about it for the simulation, the units
 * and the screens. OnCreated makes the object the host of both match and battle, and ReInit brings
 * it back to Idle. From then on OnUpdate looks at the state once a frame and watches for the end
 * of the intro, a quit, a lost connection or the passing of the closing timers. The getters pass
 * questions on to the arena, the match controller, the score tracker or the configuration. Many of
 * them have a neutral answer for the time when that part doesn't exist yet.
 */
#include "game/match/flow/game_manager.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "game/ar/session/ar_view.h"
#include "game/core/services/core.h"
#include "game/core/services/persist_across_scenes_manager.h"
#include "game/core/services/time_manager.h"
#include "game/core/services/tutorial_sets.h"
#include "game/match/arena/arena.h"
#include "game/match/arena/arena_selector.h"
#include "game/match/arena/layer_helper.h"
#include "game/match/flow/match_controller.h"
#include "game/match/flow/match_messages.h"
#include "game/match/flow/score_tracker.h"
#include "game/match/players/player_input_handler.h"
#include "game/match/surroundings/match_surroundings.h"
#include "game/match/surroundings/match_units.h"
#include "game/sim/host/battle_presentation.h"
#include "game/sim/replay/replay.h"
#include "game/sim/replay/replay_recorder.h"
#include "game/units/animation/unit_effects_manager.h"
#include "game/units/health/status_effects.h"
#include "game/units/kinds/unit_tower.h"
#include "game/units/projectiles/bullet_manager.h"

// This file: the class, its frames, and what others ask it. game_manager_start.cpp leads into a match,
// game_manager_end.cpp out of it.

void GameManager::Describe(engine::TypeBuilder<GameManager>& type) {
    // Registers just the fields that are set in content. What belongs to a running match stays out
    // and is reset in code.
    type.Class<QM::Singleton<GameManager>>("GameManager");
    ENGINE_FIELDS(m_playerInputHandler, m_teamColorsAlly, m_teamColorsEnemy, m_teamColorsNeutral,
                  m_globalUnitEffectsManager, m_matchConfigurationSerializable, m_statusEffectCollection,
                  m_playerObjTemplate, m_playerObjTemplateAi, m_playerObjTemplateScripted, m_arenaSelector,
                  m_startWithFullResources);
}

const engine::EnumTable& EnumTableOf(GameManager::State) {
    // The numbers repeat the order in which State is declared, from Idle as 0 to Results as 9. A
    // new state has to be entered in both places, and its position matters, because checks such as
    // IsInGame() compare states by range.
    static constexpr engine::EnumMember members[] = {
        {"Idle", 0},  {"PrepareGame", 1}, {"LoadGame", 2},  {"InitGame", 3},    {"WaitForReadyToStart", 4},
        {"Intro", 5}, {"Gameplay", 6},    {"Finishing", 7}, {"Invalidated", 8}, {"Results", 9}};
    static constexpr engine::EnumTable table{"GameManager.State", members};
    return table;
}

// Defined here and not in the header, because the unique_ptr members hold types that the header
// only declares, and destroying them needs the full definitions.
GameManager::GameManager() = default;
GameManager::~GameManager() = default;

void GameManager::OnCreated() {
    OnAwake(this);
    // A second instance stops here, so it neither takes over the host roles nor resets anything.
    if (Instance() != this) return;
    MatchHost::Set(this);
    BattleHost::Set(this);
    QM::Core::Init();
    ReInit();
    LayerHelper::Init();
}

void GameManager::OnDestroyed() {
    // Only the instance in charge withdraws as host. A surplus one being destroyed must not leave
    // the running match without its hosts.
    if (Instance() == this) {
        MatchHost::Set(nullptr);
        BattleHost::Set(nullptr);
    }
    Singleton::OnDestroyed();
}

// Clears what one match leaves behind. The developer's arena, the deck copy target and the AI
// switch aren't touched, so they hold over several matches.
void GameManager::ReInit() {
    m_state = State::Idle;
    m_isUnloading = false;
    m_ftuePauseOnFinishingGame = false;
    m_canQuitGame = false;
    m_arena = nullptr;
    m_spawnZones.clear();
    m_riftdoorUnitData = nullptr;  // a replay of the next match tells of its own cards only
    m_riftdoorBonusCards.clear();
    m_deckOverride.reset();  // lessons are told no settings
    m_structureLevelOverride = -1;
    // A definition forced without resetAfterUse survives this and applies to later matches too.
    if (m_resetForcedAIDefinitionAfterUse) m_forcedAiDefinition.clear();
    m_forcedSpMatchIdx = -1;
    m_forcedBotScriptName.clear();
    // Starts at the full 5 seconds and not at 0, since a fresh manager hasn't just come back from
    // a pause.
    m_timeSinceLastResume = c_durationAfterResumeToTreatDisconnectAsResumeRelated;
    if (m_playerInputHandler) m_playerInputHandler->Shutdown();
    if (m_globalUnitEffectsManager) m_globalUnitEffectsManager->Init();
}

// On real time: a frozen match can still be left.
void GameManager::OnUpdate() {
    const float seconds = engine::Clock::UnscaledDeltaTime();
    m_timeSinceLastResume += seconds;
    switch (m_state) {
        case State::PrepareGame:
            return AbortIfDesyncedOrDisconnected();
        // Only raises the flag and leaves the state alone. A quit raises it as well, so that
        // nobody waits for a simulation that may not start.
        case State::WaitForReadyToStart:
            if (LockstepManager::Instance()->HasSimulationStarted() || m_requestQuit != QuitType::None) {
                m_hasSimulationStarted = true;
            }
            return;
        // The intro lasts as long as its cinematic camera. The display hears of the battle's start
        // before BeginGame() is called, and the connection is still checked in the same frame.
        case State::Intro:
            if (!BattleCameras::Get().IsCinematicCameraActive()) {
                MatchView::Get().TriggerIntroPhase(HUDIntroPhase::BattleStart);
                BeginGame();
            }
            return AbortIfDesyncedOrDisconnected();
        // A quit by the player goes before the check for a lost connection, so ExitGame() gets
        // Quit as its reason if both happen in one frame.
        case State::Gameplay:
            return m_requestQuit == QuitType::Quit ? ExitGame(QuitType::Quit) : AbortIfDesyncedOrDisconnected();
        case State::Finishing:
            return UpdateFinishing(seconds);
        case State::Results:
            return UpdateResults(seconds);
        // Idle, LoadGame, InitGame and Invalidated have no work per frame; something other than
        // this update has to lead out of them.
        default:
            return;
    }
}

// --- How far it is

bool GameManager::IsReplayMode() const {
    return LockstepManager::Instance()->IsReplay();
}

// Leaving early is possible in a replay or in an unranked match against the computer, but never in
// a tutorial match, and not before the intro is over.
bool GameManager::EarlyExitAllowed() const {
    const bool nothingAtStake = LockstepManager::Instance()->IsSingleplayer() &&
                                m_matchConfig.m_type == MatchConfiguration::MatchType::Unranked;
    return !m_matchConfig.m_isFtueMatch && (IsReplayMode() || nothingAtStake) && IsInGameplayState();
}

bool GameManager::IsPlayerInteractionBlocked() const {
    return m_blockPlayerInteraction || HasMatchEnded() || MatchDialogs::Get().IsDialogActive();
}

bool GameManager::HasIntroFinished() const {
    return m_matchController && m_matchController->HasIntroFinished();
}

std::string GameManager::FinalGameplayStateCode() const {
    return m_matchController ? m_matchController->FinalGameplayStateCode() : std::string();
}

// The session's id wins whenever there is one, so "abc" becomes "BOT-abc" against the computer and
// "MP-abc" online. Without one, a fixed label tells the kinds of match apart, with the tutorial
// tested before the replay.
std::string GameManager::GetAnalyticsMatchId() const {
    const std::string session = RealTimeSession::Get().MatchId();
    if (!session.empty()) return (LockstepManager::Instance()->IsSingleplayer() ? "BOT-" : "MP-") + session;
    if (m_matchConfig.m_isFtueMatch) return "IsFtueMatch";
    if (IsReplayMode()) return "IsReplay";
    switch (m_matchConfig.m_type) {
        case MatchConfiguration::MatchType::Unranked:
            return "TEST match";
        case MatchConfiguration::MatchType::Event:
            return "Event";
        default:
            return "Unrecognised";
    }
}

// Every type but Unranked counts as judged, so event matches against the computer do too.
std::string GameManager::JudgedBotMatchId() const {
    const bool isJudged =
        !m_matchConfig.m_isFtueMatch && m_matchConfig.m_type != MatchConfiguration::MatchType::Unranked;
    return isJudged && LockstepManager::Instance()->IsSingleplayer() ? m_matchConfig.m_botInitData.botMatchSessionId
                                                                     : std::string();
}

// --- Who and what is in the match

Player* GameManager::GetPlayer(int idx) const {
    // The cast turns -1 into a huge number, so one comparison rejects negative indices as well as
    // those past the end.
    const auto index = static_cast<std::size_t>(idx);
    return index < m_players.size() ? m_players[index] : nullptr;
}

// Colours are relative to the local player: the same faction is ally on one device and enemy on
// the other. While there is no local player, any faction but Neutral gets the enemy's colours.
TeamColors* GameManager::GetTeamColours(EntityFaction faction) const {
    if (m_localPlayer && faction == m_localPlayer->Faction()) return m_teamColorsAlly.Get();
    return (faction == EntityFaction::Neutral ? m_teamColorsNeutral : m_teamColorsEnemy).Get();
}

// A leading faction other than the local player's is taken to be the remote player's, so both
// players must exist once somebody leads.
int GameManager::GetCurrentLeaderIdx() const {
    const std::optional<EntityFaction> leader = m_scoreTracker ? m_scoreTracker->LeadingFaction() : std::nullopt;
    if (!leader) return -1;
    return (*leader == m_localPlayer->Faction() ? m_localPlayer : m_remotePlayer)->PlayerIdx();
}

// Needs the score tracker to exist, unlike GetCurrentLeaderIdx().
int GameManager::GetVictoryPointsForPlayer(const Player& player) const {
    return m_scoreTracker->GetCurrentScoreForFaction(player.Faction());
}

// Sets the score held by the players themselves. GetVictoryPointsForPlayer() reads the score
// tracker and isn't affected.
void GameManager::SetScoreForFaction(EntityFaction faction, int score) {
    for (Player* player : m_players) {
        if (player->Faction() == faction) player->SetScore(score);
    }
}

int GameManager::AllocateUnitGroupIdx() {
    return m_matchController ? m_matchController->AllocateUnitGroupIdx() : 0;
}

void GameManager::OnTowerDestroyed(UnitTower& tower) {
    if (m_matchController) m_matchController->OnTowerDestroyed(tower);
}

// One is the neutral factor, so damage stays as it is while there is no match controller.
Fixed GameManager::GetGlobalDamageMultiplier() const {
    return m_matchController ? m_matchController->GetGlobalDamageMultiplier() : Fixed::One;
}

const TowerContainer* GameManager::TowerModels() const {
    return m_unitLoader ? m_unitLoader->GetTowerData() : nullptr;
}

// --- Configuration

MatchConfiguration GameManager::GetMatchConfigById(const std::string& id) const {
    return m_matchConfigurationSerializable ? m_matchConfigurationSerializable->FindMatchConfigById(id)
                                            : MatchConfiguration();
}

Fixed GameManager::GeneralHealthOverride(bool ofLocalPlayer) const {
    return ofLocalPlayer ? m_matchConfig.m_localGeneralHealthOverride : m_matchConfig.m_remoteGeneralHealthOverride;
}

Fixed GameManager::GeneralDamagePerHitOverride(bool ofLocalPlayer) const {
    return ofLocalPlayer ? m_matchConfig.m_localGeneralDamagePerHitOverride
                         : m_matchConfig.m_remoteGeneralDamagePerHitOverride;
}

Fixed GameManager::LocalGeneralAbilityCooldownOverride() const {
    return m_matchConfig.m_localGeneralAbilityCooldownOverride;
}

Fixed GameManager::SpireHealthOverride(bool localPlayer) const {
    return localPlayer ? m_matchConfig.m_localSpireHealthOverride : m_matchConfig.m_remoteSpireHealthOverride;
}

// --- The arena

TerritoryManager* GameManager::GetTerritoryManager() const {
    return m_arena ? m_arena->GetTerritoryManager() : nullptr;
}

EnvGrid* GameManager::GetEnvGrid() const {
    return m_arena ? m_arena->GetEnvGrid() : nullptr;
}

SpatialHashGrid* GameManager::GetSpatialGrid() const {
    return m_arena ? m_arena->GetSpatialGrid() : nullptr;
}

void GameManager::SimulateTerritories(Fixed timeStep) {
    if (TerritoryManager* territories = GetTerritoryManager()) territories->LockstepSimulate(timeStep);
}

// The first rule that fits decides. Online, a named environment beats the developer's choice, so
// that the match keeps to the one it was given. A replay skips the developer's choice, to stay on
// its own arena. Then comes a special arena, and last the tier: with tier 3 and no override, the
// result is the arena of tier 3.
const ArenaDefinition* GameManager::GetArenaDefinitionForCurrentMatch() const {
    const ArenaDefinitionData& arenas = ArenaDefinitionData::Instance();
    const LockstepManager& session = *LockstepManager::Instance();
    if (session.IsMultiplayer() && !m_arenaEnvOverride.empty()) return arenas.GetArenaDefByName(m_arenaEnvOverride);
    if (m_devMatchArenaOverride && !session.IsReplay()) return m_devMatchArenaOverride;
    if (!m_arenaEnvOverride.empty()) return arenas.GetSpecialArena(m_arenaEnvOverride);
    return m_matchTier == ArenaSelector::c_trainingTier ? nullptr : &arenas.GetTieredArena(m_matchTier);
}

bool GameManager::IsArHost() const {
    return ARView::IsHost();
}

// --- Gameplay space

void GameManager::SetGameplayTransform() {
    m_gameplayViewTransform = m_arena->GameplayViewTransform();
    if (m_gameplayViewTransform) {
        // Keeping local values means that the units' coordinates are now read in the arena's
        // frame, so they turn and move with it.
        m_unitsRoot->SetParent(&m_gameplayViewTransform->sceneObject(), engine::Keep::LocalValues);
    }
    m_gameplaySpaceMirrored = m_arena->IsMirrored();
}

engine::SceneObject* GameManager::GameplayView() const {
    return m_gameplayViewTransform ? &m_gameplayViewTransform->sceneObject() : nullptr;
}

// Without a transform, gameplay space and world space are the same and the point comes back
// unchanged. GameplaySpaceToWorldSpace() does the same, so the two remain inverse to each other.
engine::Vec3 GameManager::WorldSpaceToGameplaySpace(engine::Vec3 point) const {
    return m_gameplayViewTransform ? m_gameplayViewTransform->InverseTransformPoint(point) : point;
}

engine::Vec3 GameManager::GameplaySpaceToWorldSpace(engine::Vec3 point) const {
    return m_gameplayViewTransform ? m_gameplayViewTransform->TransformPoint(point) : point;
}

engine::Matrix4 GameManager::GameplayToWorldMatrix() {
    // Being static, this can be called with no manager at all, so the instance is tested before it
    // is used.
    if (!IsInstanceValid() || !Instance()->m_arena || !Instance()->m_gameplayViewTransform) return {};
    return Instance()->m_gameplayViewTransform->LocalToWorld();
}

engine::Vec3 GameManager::MirrorScale() const {
    return m_arena ? m_arena->GetMirrorScale() : engine::Vec3{1, 1, 1};
}

// --- Replays

void GameManager::SetReplaySpeed(float speed) {
    m_replayPlaybackSpeed = speed;
    LockstepManager::Instance()->SetReplayPlaybackSpeedMultiplier(speed);
}

void GameManager::ResetReplaySpeed() {
    if (!IsInIdleState()) SetReplaySpeed(1);
}

void GameManager::CycleReplaySpeeds() {
    if (IsInIdleState() || !m_replay) return;
    const float doubled = m_replayPlaybackSpeed * 2;
    // Twice 4 is 8, above the maximum, so the speed returns to 1. A paused replay has speed 0,
    // which doubling can't raise, hence the test for 0.
    SetReplaySpeed(doubled <= 0 || doubled > c_maxReplaySpeed ? 1 : doubled);
}

void GameManager::PauseReplayPlayback() {
    if (!IsInIdleState()) SetReplaySpeed(0);
}

// --- For the tutorial, the set-up of computer opponents and the developer tools

void GameManager::FreezeGame(bool frozen) {
    // Repeated calls with the same value end here, so the time scale and the sound are touched
    // only on a real change.
    if (m_isFrozen == frozen) return;
    m_isFrozen = frozen;
    MatchBystanders::Get().ShowDebugText(std::string("GAME FROZEN: ") + (frozen ? "True" : "False"));
    QM::TimeManager::timeScale(frozen ? 0 : 1);
    Present([&](BattleSound& sound) { sound.PauseAudioOnFreezeGame(frozen); });
}

// The flag is kept for whoever asks EnableAI() later; the loop reaches the players already in the
// match.
void GameManager::SetAiEnabled(bool enableAi) {
    m_enableAI = enableAi;
    for (Player* player : m_players) player->SetControllerEnabled(enableAi);
}

// With resetAfterUse the name lasts until the next ReInit(), otherwise until another call replaces
// it.
void GameManager::SetForcedAiDefinition(const std::string& aiDefName, bool resetAfterUse) {
    m_forcedAiDefinition = aiDefName;
    m_resetForcedAIDefinitionAfterUse = resetAfterUse;
}

void GameManager::OverrideRemotePlayerGeneralCurrentHealth(Fixed health) {
    // Has an effect only until the last tutorial set is complete.
    if (!TutorialProgress::Get().IsLastSetComplete() && m_remotePlayer) {
        m_remotePlayer->OverrideGeneralUnitCurrentHealth(health);
    }
}

void GameManager::CycleDeckCopyTarget() {
    // With three decks the target runs -1, 0, 1, 2 and back to -1, which means no copying.
    if (++m_offlineRemoteDeckCopyTarget >= LocalProfile::Get().MaxEquippedDecks()) m_offlineRemoteDeckCopyTarget = -1;
}

void GameManager::DevMenu_CycleMatchTierOverride() {
    m_devMatchArenaOverride = ArenaDefinitionData::Instance().Dev_CycleArenas();
}

void GameManager::Smoke_ChooseRandomOverrideArena() {
    m_devMatchArenaOverride = ArenaSelector::Dev_GetRandomArena();
}

const TieredArenaDefinition* GameManager::DevTieredArena() const {
    const std::vector<TieredArenaDefinition>& arenas = ArenaDefinitionData::Instance().TieredArenas();
    const auto found =
        std::ranges::find_if(arenas, [&](const ArenaDefinition& arena) { return &arena == m_devMatchArenaOverride; });
    return found == arenas.end() ? nullptr : &*found;
}

std::string GameManager::DevMenu_GetOverrideArenaFriendlyName() const {
    if (!m_devMatchArenaOverride) return "No override";
    const std::string& environment = m_devMatchArenaOverride->ArenaEnvironment();
    const TieredArenaDefinition* tiered = DevTieredArena();
    // An arena of tier 3 shows as "T3: " and its environment, one outside the tiers as "SP: ".
    return tiered ? "T" + std::to_string(tiered->m_tierNumber) + ": " + environment : "SP: " + environment;
}

// --- For the application

std::string GameManager::GetSpecialFTUELoadingScreenId() const {
    // In the tutorial the latest battle won decides, so the second is asked about before the
    // first. Before the first is complete, the usual screen is shown.
    if (m_matchConfig.m_isFtueMatch) {
        if (TutorialProgress::Get().IsSetComplete(TutorialSets::c_secondBattle)) return "FTUELoadingScreen_02";
        return TutorialProgress::Get().IsSetComplete(TutorialSets::c_firstBattle) ? "FTUELoadingScreen_01" : "";
    }
    if (m_forcedSpMatchIdx == 1) return "FTUELoadingScreen_03";
    // Above tier 1 the usual screen takes over.
    if (LocalProfile::Get().Tier() > 1) return {};
    static constexpr const char* byMatchesPlayed[] = {"FTUELoadingScreen_03", "FTUELoadingScreen_04",
                                                      "FTUELoadingScreen_01", "FTUELoadingScreen_02"};
    // Takes the four screens in turn: after 0 matches it is screen 03, after 1 screen 04, and
    // after 5, as 5 % 4 is 1, screen 04 again.
    return byMatchesPlayed[static_cast<std::size_t>(LocalProfile::Get().MatchesPlayed()) % std::size(byMatchesPlayed)];
}

bool GameManager::LoadingScreenRequiresTapToContinue() const {
    return !TutorialProgress::Get().IsSetComplete(TutorialSets::c_lastBattle);
}
