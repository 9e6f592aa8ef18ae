#pragma once

#include <chrono>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/device/awake_screen.h"
#include "game/core/messages/listening.h"
#include "game/core/services/singleton.h"
#include "game/match/flow/loading_progress.h"
#include "game/match/flow/match_configuration.h"
#include "game/match/flow/match_result.h"
#include "game/match/flow/quit_type.h"
#include "game/match/flow/results_panel.h"
#include "game/match/flow/riftdoor_bonus_card.h"
#include "game/match/players/player.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/match_host.h"
#include "game/units/spawning/battle_host.h"
#include "services/backend/messages.h"

class Arena;
class ArenaSelector;
struct ArenaDefinition;
struct TieredArenaDefinition;
class BulletManager;
class GameReplayRecorder;
class MatchController;
class MatchUnits;
class NetMessageLockstepCommand;
class NetMessageServerGameInit;
class PlayerInputHandler;
class ScoreTracker;
class StatusEffectCollection;
class TerritoryManager;
class UnitEffectsManager;

// Runs one match at a time, from its preparation to its exit, and knows everything in it: the players, the arena, the
// clock, the score, the configuration. Made once, and used again for every match.
class GameManager : public QM::Singleton<GameManager>, public MatchHost, public BattleHost {
public:
    static void Describe(engine::TypeBuilder<GameManager>& type);

    enum class State {
        Idle,
        PrepareGame,  // online: until the server has told who plays
        LoadGame,
        InitGame,  // the arena is there
        WaitForReadyToStart,
        Intro,
        Gameplay,
        Finishing,    // the winner is known
        Invalidated,  // the backend rejected the result
        Results,
    };
    using QuitType = ::QuitType;
    using LoadingProgress = ::LoadingProgress;
    using RiftdoorBonusCard = ::RiftdoorBonusCard;
    using ResultsPanel = ::ResultsPanel;

    // What the application's state machine does while a match leads it.
    class State_PrepareGame;
    class State_WaitForPlayers;
    class State_InGame;
    class State_DisconnectedMessage;
    class State_ExitingGame;

    static constexpr float c_maxReplaySpeed = 4;
    static constexpr float c_singlePlayerFocusLossTolerance = 30;  // seconds, like those below
    static constexpr float c_preResultsTimerDuration = 4;
    static constexpr float c_matchResultsMaxWaitTime = 3;
    static constexpr float c_fakeKickDuration = 15;
    static constexpr float c_durationAfterResumeToTreatDisconnectAsResumeRelated = 5;

    // --- Into a match, in this order
    void ApplyGameSettingsFromServer(QM::QMDataObject& gameSettings, bool isOnline);  // offline: before PrepareGame
    void SetReplay(std::shared_ptr<GameReplay> replay);                               // before PrepareGame for a replay
    // Without a seed the clock gives one; a tutorial match always has the same.
    void PrepareGame(LockstepManager::Mode mode, const MatchConfiguration& config,
                     const std::string& eventInstanceId = {}, std::optional<int> seed = std::nullopt);
    void BeginLoadingUnits();
    bool AreUnitsLoaded() const;
    void SetLoadingProgress(LoadingProgress progress);
    void InitGame(Arena& arena);  // by the arena, once its scene has started

    // --- Out of it
    void QuitGame();                     // asked for by the player
    void ExitGame(QuitType quitType);    // once a match, whoever comes first
    void FinishGame(int winningPeerId);  // -1: a draw
    void UnloadGame();
    void SetFinishHeldByTutorial(bool held) { m_ftuePauseOnFinishingGame = held; }
    void BackEndServerMessageListener(const std::string& extCode, const std::string& json);

    // --- How far it is
    State GetState() const { return m_state; }
    bool IsInIdleState() const { return m_state == State::Idle; }
    bool IsInLoadState() const { return m_state == State::LoadGame; }
    bool IsInGameIntroState() const { return m_state == State::Intro; }
    bool IsInGameplayState() const { return m_state == State::Gameplay; }
    bool IsInGame() const { return m_state >= State::Intro && m_state <= State::Invalidated; }
    bool IsInGameFinishedState() const override { return m_state == State::Finishing || m_state == State::Results; }
    bool IsInResultsState() const { return m_state == State::Results; }
    bool IsGameStatePreparingOrActive() const { return m_state >= State::PrepareGame && m_state <= State::Gameplay; }
    bool IsReplayMode() const;
    bool HasMatchEnded() const { return LockstepManager::MatchHasEnded(); }
    bool AwaitsResult() const { return HasMatchEnded() && IsInGameplayState() && m_requestQuit == QuitType::None; }
    bool HasSimulationStarted() const { return m_hasSimulationStarted; }
    bool IntroFinished() const { return m_introFinished; }  // what is shown of it
    bool EarlyExitAllowed() const;
    int WinnerPeerId() const override { return m_winnerPeerId; }
    const std::optional<MatchResult>& MatchResults() const { return m_matchResults; }
    void ClearMatchResults() { m_matchResults.reset(); }
    std::string GetAnalyticsMatchId() const;
    std::string JudgedBotMatchId() const;  // "" unless the backend judges a match against the computer

    // --- Who and what is in the match
    Player* GetPlayer(int idx) const;  // none for any other index than 0 and 1
    const std::vector<Player*>& GetPlayers() const { return m_players; }
    Player* GetLocalPlayer() const { return m_localPlayer; }
    Player* GetRemotePlayer() const { return m_remotePlayer; }
    PlayerInputHandler* GetPlayerInputHandler() const { return m_playerInputHandler.Get(); }
    MatchController* GetMatchController() const { return m_matchController; }
    void SetMatchController(MatchController* controller) { m_matchController = controller; }  // when it spawns
    BulletManager* GetBulletManager() const { return m_bulletManager; }
    void SetBulletManager(BulletManager* bulletManager) { m_bulletManager = bulletManager; }
    MatchUnits* GetUnitLoader() const { return m_unitLoader.get(); }
    TeamColors* GetTeamColours(EntityFaction faction) const;
    UnitEffectsManager* GlobalUnitEffectsManager() const { return m_globalUnitEffectsManager.Get(); }
    const std::vector<RiftdoorBonusCard>& RiftdoorBonusCards() const { return m_riftdoorBonusCards; }
    const QM::QMDataObjectPtr& RiftdoorUnitData() const { return m_riftdoorUnitData; }
    ResultsPanel* GetResultsPanel() const { return m_resultsPanel; }
    void SetResultsPanel(ResultsPanel* panel) { m_resultsPanel = panel; }
    template <class Entity>
    int GetNumEntitiesAlive(int playerIdx, std::string_view nameFilter = {}) const;

    // --- Victory points
    int GetCurrentLeaderIdx() const;  // -1: nobody
    int GetVictoryPointsForPlayer(const Player& player) const;
    void SetScoreForFaction(EntityFaction faction, int score);

    // --- Configuration
    const MatchConfiguration& MatchConfig() const { return m_matchConfig; }
    void SetMatchConfig(MatchConfiguration config) { m_matchConfig = std::move(config); }
    MatchConfiguration GetMatchConfigById(const std::string& id) const;
    void SetMatchConfigById(const std::string& id) { m_matchConfig = GetMatchConfigById(id); }
    const std::string& EventInstanceId() const { return m_eventInstanceId; }
    const DeckData* OverrideDeck() const { return m_deckOverride ? &*m_deckOverride : nullptr; }
    int OverrideStructureLevel() const { return m_structureLevelOverride; }  // -1: none

    // --- The arena
    Arena* GetArena() const { return m_arena.Get(); }
    TerritoryManager* GetTerritoryManager() const;  // of the arena; none without one
    int MatchTier() const { return m_matchTier; }
    const std::string& ArenaEnvironmentOverrideId() const { return m_arenaEnvOverride; }  // "": none
    const std::string& GetArenaLayoutId() const { return m_arenaLayoutId; }
    const std::string& GetArenaEnvironmentId() const { return m_arenaEnvironmentId; }
    const std::string& GetArenaEnvironmentGroupId() const { return m_arenaEnvironmentGroupId; }
    const ArenaSelector* CurrentArenaSelector() const { return m_arenaSelector.Get(); }
    // None for the training tier and for a special arena that doesn't exist; raises an error for a tier without an
    // arena.
    const ArenaDefinition* GetArenaDefinitionForCurrentMatch() const;

    // --- Gameplay space: the simulation's coordinates, which the arena may turn or mirror
    void SetGameplayTransform();  // again after the arena was turned
    engine::Transform* GameplayViewTransform() const { return m_gameplayViewTransform.Get(); }
    engine::Vec3 WorldSpaceToGameplaySpace(engine::Vec3 point) const;
    engine::Vec3 GameplaySpaceToWorldSpace(engine::Vec3 point) const;
    static engine::Matrix4 GameplayToWorldMatrix();  // the identity without an arena
    engine::Vec3 MirrorScale() const;

    // --- Replays: speed 1, 2, 4, 1; a paused one goes on at 1
    float ReplaySpeed() const { return m_replayPlaybackSpeed; }
    void ResetReplaySpeed();
    void CycleReplaySpeeds();
    void PauseReplayPlayback();

    // --- For the tutorial, the set-up of computer opponents and the developer tools
    void FreezeGame(bool frozen);
    void BlockPlayerInteraction(bool blocked) { m_blockPlayerInteraction = blocked; }
    bool IsPlayerInteractionBlocked() const;
    void SetAiEnabled(bool enableAi);
    bool EnableAI() const { return m_enableAI; }
    bool StartWithFullResources() const { return m_startWithFullResources; }
    void SetForcedAiDefinition(const std::string& aiDefName, bool resetAfterUse);
    const std::string& ForcedAiDefinition() const { return m_forcedAiDefinition; }
    void SetForcedBotScript(const std::string& botScriptName) { m_forcedBotScriptName = botScriptName; }
    const std::string& ForcedBotScript() const { return m_forcedBotScriptName; }
    void SetForcedSpMatchIdx(int idx) { m_forcedSpMatchIdx = idx; }
    void SetPlacementConstraintPosition(std::optional<engine::Vec2> position) { m_placementConstraint = position; }
    const std::optional<engine::Vec2>& CurrentPlacementConstraintPosition() const { return m_placementConstraint; }
    void OverrideRemotePlayerGeneralCurrentHealth(Fixed health);
    int OfflineRemoteDeckCopyTarget() const { return m_offlineRemoteDeckCopyTarget; }
    void CycleDeckCopyTarget();
    const ArenaDefinition* Dev_OverrideArena() const { return m_devMatchArenaOverride; }
    void SetDev_OverrideArena(const ArenaDefinition* arena) { m_devMatchArenaOverride = arena; }
    void DevMenu_CycleMatchTierOverride();
    void Smoke_ChooseRandomOverrideArena();
    std::string DevMenu_GetOverrideArenaFriendlyName() const;

    // --- For the application
    std::string GetSpecialFTUELoadingScreenId() const;  // "": the usual one
    bool LoadingScreenRequiresTapToContinue() const;
    bool ReloadSignaled() const { return m_reloadSignaled; }  // a reload waits for the match to be left
    void SetReloadSignaled(bool signaled) { m_reloadSignaled = signaled; }

    // --- MatchHost
    const std::vector<MatchPlayer*>& Players() const override { return m_participants; }
    EnvGrid* GetEnvGrid() const override;
    SpatialHashGrid* GetSpatialGrid() const override;
    void SimulateTerritories(Fixed timeStep) override;
    bool IsFrozen() const override { return m_isFrozen; }
    bool HasIntroFinished() const override;  // in the simulation
    bool ResourceGainEnabled() const override { return m_matchConfig.ResourceGainEnabled(); }
    Fixed LocalGeneralAbilityDamageOverride() const override { return m_matchConfig.m_localGeneralAbilityDamage; }
    bool GeneralAbilityEnabled() const override { return m_matchConfig.m_generalAbilityEnabled; }
    std::string FinalGameplayStateCode() const override;
    const std::vector<ArenaSpawnZone*>& SpawnZones() const override { return m_spawnZones; }
    int AllocateUnitGroupIdx() override;
    Fixed GeneralHealthOverride(bool ofLocalPlayer) const override;
    Fixed GeneralDamagePerHitOverride(bool ofLocalPlayer) const override;
    Fixed LocalGeneralAbilityCooldownOverride() const override;
    bool GeneralAbilityTimersEnabled() const override { return m_matchConfig.m_generalAbilityTimersEnabled; }
    bool GameplaySpaceMirrored() const override { return m_gameplaySpaceMirrored; }
    bool IsBluetoothArMatch() const override { return m_matchConfig.m_isBluetoothArMatch; }
    bool IsArHost() const override;
    GameReplay* GetReplay() const override { return m_replay.get(); }
    void EndReplay() override;
    GameReplayRecorder* GetReplayRecorder() const override { return m_replayRecorder.get(); }

    // --- BattleHost
    bool BlockRiftdoorPath() const override { return m_matchConfig.m_blockRiftdoorPath; }
    Fixed SpireHealthOverride(bool localPlayer) const override;
    Fixed GetGlobalDamageMultiplier() const override;
    StatusEffectCollection* GetStatusEffectCollection() const override { return m_statusEffectCollection.Get(); }
    const TowerContainer* TowerModels() const override;
    engine::SceneObject* GameplayView() const override;
    void OnTowerDestroyed(UnitTower& tower) override;

    GameManager();
    ~GameManager() override;
    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override;

private:
    void ReInit();

    // --- Preparation
    void InitPlayers(LockstepManager::Mode mode);
    Player& CreatePlayer(int idx, std::optional<int> peerId, TeamColors* teamColors, bool isLocalPlayer);
    bool PrepareUnits(LockstepManager::Mode mode);
    void AskServerForMatch();
    void StartRecording();
    void OnServerGameInitMessage(const NetMessageServerGameInit& message);
    bool ApplyGameInit(const NetMessageServerGameInit& message);
    void ReadArenaSettings(const QM::QMDataObject& gameSettings);
    void ReadRiftdoorUnits(QM::QMDataObject& gameSettings);
    void ChooseEnvironment();
    const TieredArenaDefinition* DevTieredArena() const;  // the developer's override, when it belongs to a tier
    void LoadIntoGame();
    void AbandonPreparation();

    // --- Start
    void LateInitGame();
    void ReadyToStart();
    void BeginIntro();
    void SendLoadedSuccessfullyMessage();
    void BeginGame();

    // --- End
    void OnMatchEnded(Player* winner);
    void PlayOutro(Player* winner);
    void AskBackendToConfirm();
    void OnEndBotMatchResponseReceived(const services::BackendAnswer& answer);
    void OnServerConfirmedWinner(int winningPeerId) { FinishGame(winningPeerId); }
    void AnnounceWinOrLoss(MatchResult::Outcome outcome, int matchSeconds);
    MatchResult::Outcome OutcomeFor(int winningPeerId) const;
    int MatchLengthInSeconds() const;
    void UpdateFinishing(float seconds);
    void UpdateResults(float seconds);
    void AbortIfDesyncedOrDisconnected();
    void OnApplicationFocusChangedWithTime(bool gotFocus, float secondsAway);
    void FTUE_OnSetPauseOnFinishingGame(std::string payload);
    void HideHUDAfterFirstFTUEBattle(std::string eventId);
    void DestroyPlayers();
    void HaltLockstepSimulation();
    void SetReplaySpeed(float speed);

    // --- Set in content
    engine::Ref<PlayerInputHandler> m_playerInputHandler;  // may be absent: nobody touches then
    engine::Ref<TeamColors> m_teamColorsAlly;
    engine::Ref<TeamColors> m_teamColorsEnemy;
    engine::Ref<TeamColors> m_teamColorsNeutral;
    engine::Ref<UnitEffectsManager> m_globalUnitEffectsManager;  // may be absent
    engine::Ref<MatchConfigurationSerializable> m_matchConfigurationSerializable;
    engine::Ref<StatusEffectCollection> m_statusEffectCollection;
    engine::Ref<engine::SceneObject> m_playerObjTemplate;
    engine::Ref<engine::SceneObject> m_playerObjTemplateAi;
    engine::Ref<engine::SceneObject> m_playerObjTemplateScripted;
    engine::Ref<ArenaSelector> m_arenaSelector;
    bool m_startWithFullResources = false;  // for development: nobody waits for the first card

    // --- The match
    State m_state = State::Idle;
    int m_matchNumber = 0;  // tells a late answer from one for the present match
    MatchConfiguration m_matchConfig;
    std::string m_eventInstanceId;
    std::vector<Player*> m_players;            // index 0 first
    std::vector<MatchPlayer*> m_participants;  // the same, as the simulation knows them
    Player* m_localPlayer = nullptr;
    Player* m_remotePlayer = nullptr;
    engine::Ref<engine::SceneObject> m_unitsRoot;  // every spawned entity lies below it
    std::unique_ptr<MatchUnits> m_unitLoader;
    std::unique_ptr<ScoreTracker> m_scoreTracker;
    MatchController* m_matchController = nullptr;
    BulletManager* m_bulletManager = nullptr;
    std::shared_ptr<GameReplay> m_replay;
    std::unique_ptr<GameReplayRecorder> m_replayRecorder;
    float m_replayPlaybackSpeed = 1;
    SessionHandlers m_handlers;
    QM::Listening m_listening;

    // --- Its settings and its arena
    int m_matchTier = 0;             // -1: the training level
    std::string m_arenaEnvOverride;  // "": none
    std::optional<DeckData> m_deckOverride;
    int m_structureLevelOverride = -1;
    QM::QMDataObjectPtr m_riftdoorUnitData;
    std::vector<RiftdoorBonusCard> m_riftdoorBonusCards;
    std::string m_arenaLayoutId;
    std::string m_arenaEnvironmentId;
    std::string m_arenaEnvironmentGroupId;
    std::string m_introEnvironmentId;  // by which both clients time the intro
    engine::Ref<Arena> m_arena;
    std::vector<ArenaSpawnZone*> m_spawnZones;
    engine::Ref<engine::Transform> m_gameplayViewTransform;
    bool m_gameplaySpaceMirrored = false;

    // --- How far it is
    bool m_preparationFailed = false;
    bool m_hasSimulationStarted = false;  // or a quit cut the wait short
    bool m_introFinished = false;
    bool m_canQuitGame = false;               // the application shows the battle
    engine::AwakeScreen::Held m_awakeScreen;  // from its preparation to its exit
    bool m_isUnloading = false;
    bool m_isFrozen = false;
    bool m_blockPlayerInteraction = false;
    bool m_ftuePauseOnFinishingGame = false;
    QuitType m_requestQuit = QuitType::None;
    int m_winnerPeerId = -1;
    int m_unansweredReports = 0;  // of this match's end
    std::optional<MatchResult> m_matchResults;
    std::optional<std::int64_t> m_matchStartTime;  // the server's, in milliseconds
    float m_endGameTimer = 0;
    float m_timeSinceLastResume = c_durationAfterResumeToTreatDisconnectAsResumeRelated;
    bool m_reloadSignaled = false;
    ResultsPanel* m_resultsPanel = nullptr;

    // --- Forced on the next match
    bool m_enableAI = true;
    std::string m_forcedAiDefinition;
    bool m_resetForcedAIDefinitionAfterUse = false;
    std::string m_forcedBotScriptName;
    int m_forcedSpMatchIdx = -1;
    int m_offlineRemoteDeckCopyTarget = -1;  // which of the local player's decks the opponent copies; -1: none
    const ArenaDefinition* m_devMatchArenaOverride = nullptr;
    std::optional<engine::Vec2> m_placementConstraint;
};
const engine::EnumTable& EnumTableOf(GameManager::State);

template <class Entity>
int GameManager::GetNumEntitiesAlive(int playerIdx, std::string_view nameFilter) const {
    const LockstepEntityManager* entities = LockstepManager::CurrentEntityManager();
    if (!entities) return 0;
    int count = 0;
    for (const LockstepEntity* entity : entities->GetEntities()) {
        if (!dynamic_cast<const Entity*>(entity) || entity->MarkedForDestroy()) continue;
        if (!entity->Player() || entity->Player()->PlayerIdx() != playerIdx) continue;
        if (entity->Name().find(nameFilter) != std::string::npos) ++count;
    }
    return count;
}
