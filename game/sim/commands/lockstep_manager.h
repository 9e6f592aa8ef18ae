#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/fixed/random.h"
#include "engine/types/event.h"
#include "game/core/services/singleton.h"
#include "game/sim/sync/lockstep_messages.h"
#include "game/sim/sync/session_handlers.h"

class GameReplay;
class LockstepCommandManager;
class LockstepEntityManager;
class LockstepInterpolationManager;
class LockstepSyncCheckManager;

// Runs the simulation of one match at 30 frames a second: turns the time of rendered frames into whole simulated ones,
// never beyond the stop frame. Online the relay server's ticks move that frame, otherwise it stays 8 ahead.
class LockstepManager : public QM::Singleton<LockstepManager> {
public:
    static void Describe(engine::TypeBuilder<LockstepManager>& type);
    LockstepManager();
    ~LockstepManager() override;

    enum class Mode { Multiplayer, Singleplayer, Replay };

    static constexpr int c_fps = 30;
    static constexpr float c_frameTime = 0.033333335f;
    static constexpr int c_maxSimFramesPerRenderFrame = 15;
    static constexpr float c_stateUpdateInterval = 0.25f;
    static constexpr float c_fServerTickTime = 0.1f;
    static constexpr float c_fExtraLatency = 0.15f;
    static constexpr float c_delayBeforeDisplayingStallMessage = 1.5f;
    static constexpr float k_loadingTimeOut = 20.0f;

    // --- One match: set up, ready, running, ended, stopped, shut down
    void Init(Mode mode, std::optional<int> overrideRngSeed = std::nullopt);
    void ReadyToStart();
    void StartSimulation() { m_started = true; }
    void EndOfflineMatch() { m_matchEnded = true; }
    void EndOnlineMatch(int winningPlayerIdx);  // sends the result once
    void StopSimulation();
    void Shutdown();

    void SetGameRNGSeed(int seed);
    void SetNonSyncedRNGSeed(int seed);
    float ServerGameSpeedMultiplier() const { return m_serverGameSpeedMultiplier; }
    void SetServerGameSpeedMultiplier(float multiplier);
    void SetReplayPlaybackSpeedMultiplier(float multiplier);  // 0 pauses; nothing outside a replay
    // A lesson's slow motion slows an offline match, too. Otherwise its frames keep to real time.
    void SetFollowsTimeScale(bool follows) { m_followsTimeScale = follows; }
    void SetFastForwardDuration(float seconds) { m_fastForwardAmount = seconds; }
    void KickLocalOfflinePlayer() { m_playerKickedOut = true; }
    void DisplayAndLogDesync(const std::string& message);

    // --- Loading an online match
    void SendLoadingProgressUpdate(int progress);
    bool HasLoadingTimedOut() const;

    // Every command up to this index has arrived.
    void UpdateLastCommandIndex(int idx);

    // --- State
    int CurrentFrame() const { return m_currentFrame; }
    int InteractionFrame() const { return m_interactionFrame; }
    int StopFrame() const { return m_stopFrame; }
    int CommandDelayInFrames() const { return m_commandDelayFrames; }
    Fixed TimeStep() const { return m_frameTimeAsFixedPoint; }
    int FramesPerSecond() const { return c_fps; }
    Mode LockstepMode() const { return m_mode; }
    bool IsSingleplayer() const { return m_mode == Mode::Singleplayer; }
    bool IsMultiplayer() const { return m_mode == Mode::Multiplayer; }
    bool IsReplay() const { return m_mode == Mode::Replay; }
    bool MistrustsCommands() const;  // a peer may have made them up; a replay refuses what its match refused
    LockstepEntityManager* EntityManager() const { return m_entityManager.get(); }
    LockstepCommandManager* CommandManager() const { return m_commandManager.get(); }
    LockstepSyncCheckManager* SyncCheckManager() const { return m_syncCheckManager.get(); }
    GameReplay* ActiveReplay() const { return m_activeReplay; }
    QM::Random& GameRNG() { return m_gameRNG; }            // of the simulation; every draw counts
    QM::Random& NonSyncedRNG() { return m_nonSyncedRNG; }  // for what is only shown
    int GameRNGSeed() const { return m_gameRNGSeed; }
    bool HasSimulationStarted() const { return m_started; }
    bool HasMatchEnded() const { return m_matchEnded; }
    bool HasDesyncOccurred() const;
    bool IsFastForwarding() const { return m_isFastForwarding; }
    bool PlayerKickedOut() const { return m_playerKickedOut; }
    float TimeStalled() const { return m_secondsStalled; }
    int PeerIdCausingStall() const { return m_stalledByPeerId; }  // below 1: the server
    float DelayBeforeDisplayingStallMessage() const { return c_delayBeforeDisplayingStallMessage; }
    float LastFrameSimulationTime() const { return m_lastFrameSimulationTime; }
    float LastStepsPerFrame() const { return m_lastStepsPerFrame; }

    engine::Event<> OnFrameSimulated;

    // Without making the manager: none, or false, while no match is set up.
    static LockstepEntityManager* CurrentEntityManager();
    static bool MatchHasEnded();

    void OnCreated() override;
    void OnUpdate() override;

private:
    void SimulateOneFrame();
    void BeginFastForward();
    void EndFastForward();
    void Stall(bool isAgain);
    void RefreshTimeScale();
    void SendStateUpdateToServer();
    void ProcessServerTicks();
    void ApplyServerTick(const NetMessageLockstepServerTick& tick);
    void RegisterHandlers();
    void OnAllPlayersReadyToStartMessage(const NetMessageLockstepAllPlayersReady& message);
    void OnPlayerKickedMessage(const NetMessageLockstepPlayerKicked& message);
    void OnLoadingProgressMessage(const NetMessageLockstepLoadingProgress& message);

    const Fixed m_frameTimeAsFixedPoint;
    Mode m_mode = Mode::Multiplayer;
    int m_currentFrame = 0;
    int m_interactionFrame = 0;
    int m_stopFrame = 0;
    bool m_started = false;
    bool m_matchEnded = false;
    bool m_stopped = false;
    bool m_stalled = false;
    float m_secondsStalled = 0;
    int m_stalledByPeerId = -1;
    int m_commandDelayFrames = 8;
    int m_lastCommandIndex = 0;
    float m_accumulatedDeltaTime = 0;
    float m_catchupFactor = 1;
    float m_fastForwardAmount = 0;
    bool m_isFastForwarding = false;
    bool m_followsTimeScale = false;
    float m_timeToNextStateUpdate = 0;
    float m_pingJitter = 0.1f;
    float m_gameSpeedMultiplier = 1;
    bool m_gameSpeedMultiplierChanged = true;
    float m_serverGameSpeedMultiplier = 1;
    std::unique_ptr<LockstepCommandManager> m_commandManager;
    std::unique_ptr<LockstepEntityManager> m_entityManager;
    std::unique_ptr<LockstepInterpolationManager> m_interpolationManager;
    std::unique_ptr<LockstepSyncCheckManager> m_syncCheckManager;
    GameReplay* m_activeReplay = nullptr;
    QM::Random m_gameRNG{1};
    int m_gameRNGSeed = -1;
    QM::Random m_nonSyncedRNG{1};
    float m_lastFrameSimulationTime = 0;
    float m_lastStepsPerFrame = 0;
    double m_lastLoadingProgressTime = 0;
    bool m_playerKickedOut = false;
    std::vector<std::shared_ptr<NetMessageLockstepServerTick>> m_serverTickMsgBuffer;
    SessionHandlers m_handlers;
};
