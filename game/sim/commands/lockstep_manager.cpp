#include "game/sim/commands/lockstep_manager.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "engine/time/clock.h"
#include "game/core/messages/messaging.h"
#include "game/core/services/module_log.h"
#include "game/core/services/time_manager.h"
#include "game/sim/commands/command_manager.h"
#include "game/sim/commands/sim_messages.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/battle_presentation.h"
#include "game/sim/host/match_host.h"
#include "game/sim/replay/replay.h"
#include "game/sim/sync/sync_check.h"

namespace {

// From the device's clock: its second and millisecond.
int SeedFromClock() {
    const auto sinceEpoch = engine::Clock::UtcNow().time_since_epoch();
    return static_cast<int>(std::chrono::duration_cast<std::chrono::milliseconds>(sinceEpoch).count() % 60000);
}

// Banker's rounding: halves to the even neighbour.
int RoundHalfToEven(float value) {
    return static_cast<int>(std::nearbyint(value));
}

}  // namespace

void LockstepManager::Describe(engine::TypeBuilder<LockstepManager>& type) {
    type.Class<QM::Singleton<LockstepManager>>("LockstepManager");
}

LockstepManager::LockstepManager() : m_frameTimeAsFixedPoint(Fixed::One / Fixed::CreateFromInt(c_fps)) {}

LockstepManager::~LockstepManager() = default;

void LockstepManager::OnCreated() {
    OnAwake(this);
    SetEnabled(false);
}

LockstepEntityManager* LockstepManager::CurrentEntityManager() {
    return IsInstanceCreated() ? Instance()->EntityManager() : nullptr;
}

bool LockstepManager::MatchHasEnded() {
    return IsInstanceCreated() && Instance()->HasMatchEnded();
}

// --- One match

void LockstepManager::Init(Mode mode, std::optional<int> overrideRngSeed) {
    EndFastForward();
    m_fastForwardAmount = 0;
    m_mode = mode;
    m_secondsStalled = 0;
    m_stalledByPeerId = -1;
    m_commandDelayFrames = 8;
    m_lastCommandIndex = 0;
    m_accumulatedDeltaTime = 0;
    m_catchupFactor = 1;
    m_playerKickedOut = false;
    m_followsTimeScale = false;
    m_serverGameSpeedMultiplier = 1;
    m_pingJitter = 0.1f;
    m_gameSpeedMultiplier = 1;
    m_gameSpeedMultiplierChanged = true;
    m_currentFrame = 0;
    m_interactionFrame = 8;
    m_stopFrame = 0;
    m_started = m_matchEnded = m_stopped = m_stalled = false;
    m_serverTickMsgBuffer.clear();
    LockstepPosition::ClearBounds();

    SetGameRNGSeed(overrideRngSeed.value_or(SeedFromClock()));
    SetNonSyncedRNGSeed(SeedFromClock());
    // The old ones first: each takes its handlers with it, and would take those of its successor.
    m_commandManager = nullptr;
    m_syncCheckManager = nullptr;
    m_commandManager = std::make_unique<LockstepCommandManager>(*this);
    m_entityManager = std::make_unique<LockstepEntityManager>();
    m_interpolationManager = std::make_unique<LockstepInterpolationManager>();
    m_syncCheckManager = std::make_unique<LockstepSyncCheckManager>(*this);
    RegisterHandlers();

    m_activeReplay = IsReplay() ? MatchHost::Get().GetReplay() : nullptr;
    m_lastLoadingProgressTime = engine::Clock::SinceStartUnscaled();
}

void LockstepManager::ReadyToStart() {
    SetEnabled(true);
    if (IsMultiplayer()) {
        RealTimeSession::Get().SendNetMessage(NetMessageLockstepReadyToStart(), RealTimeSession::Get().ServerPeerId(),
                                              true);
    } else {
        m_started = true;
    }
}

bool LockstepManager::MistrustsCommands() const {
    return IsMultiplayer() || (m_activeReplay && m_activeReplay->IsOfOnlineMatch());
}

void LockstepManager::StopSimulation() {
    m_matchEnded = m_stopped = true;
}

void LockstepManager::Shutdown() {
    EndFastForward();
    m_fastForwardAmount = 0;
    SetEnabled(false);
    m_started = false;
    m_handlers.Clear();
    m_activeReplay = nullptr;
    m_commandManager = nullptr;
    m_entityManager = nullptr;
    m_interpolationManager = nullptr;
    m_syncCheckManager = nullptr;
}

void LockstepManager::SetGameRNGSeed(int seed) {
    m_gameRNGSeed = seed;
    m_gameRNG.Seed(static_cast<std::uint32_t>(seed));
}

void LockstepManager::SetNonSyncedRNGSeed(int seed) {
    m_nonSyncedRNG.Seed(static_cast<std::uint32_t>(seed));
}

void LockstepManager::SetServerGameSpeedMultiplier(float multiplier) {
    // Anybody can make a replay: it must not ask for frames that never end, or never come.
    m_serverGameSpeedMultiplier = multiplier > 0 ? std::clamp(multiplier, 0.1f, 10.0f) : 1;
    m_gameSpeedMultiplierChanged = true;
}

void LockstepManager::SetReplayPlaybackSpeedMultiplier(float multiplier) {
    if (!IsReplay()) return;
    m_gameSpeedMultiplier = multiplier;
    m_gameSpeedMultiplierChanged = true;
    if (multiplier <= 0) QM::TimeManager::timeScale(0);
}

void LockstepManager::DisplayAndLogDesync(const std::string& message) {
    if (m_syncCheckManager) m_syncCheckManager->DisplayAndLogDesync(message);
}

bool LockstepManager::HasDesyncOccurred() const {
    return m_syncCheckManager && m_syncCheckManager->IsDesynced();
}

// --- The frame loop

void LockstepManager::OnUpdate() {
    if (!m_started) return;

    const bool wasStalled = m_stalled;
    float dt = engine::Clock::UnscaledDeltaTime();
    if (IsSingleplayer()) dt *= QM::TimeManager::Instance()->DebugSpeedMultiplier();
    // After a stall time stands still until the next simulated frame.
    if (IsSingleplayer() && m_followsTimeScale && !m_stalled) dt = engine::Clock::DeltaTime();
    if (!MatchHost::Get().IsFrozen()) m_accumulatedDeltaTime += dt * m_catchupFactor * m_gameSpeedMultiplier;
    if (m_fastForwardAmount > 0) BeginFastForward();

    const float period = c_frameTime / m_serverGameSpeedMultiplier;
    m_lastStepsPerFrame = 0;
    while (m_accumulatedDeltaTime > period) {
        if (m_matchEnded) {
            m_catchupFactor = 1;
            m_stopFrame = m_currentFrame + 1;
        }
        if (m_currentFrame < m_stopFrame) {
            m_accumulatedDeltaTime -= period;
            SimulateOneFrame();
            RefreshTimeScale();
        } else {
            m_accumulatedDeltaTime = 0;
            if (!m_activeReplay && !m_stalled) Stall(wasStalled);
        }
        if (m_lastStepsPerFrame >= c_maxSimFramesPerRenderFrame) break;
    }
    if (m_isFastForwarding && (m_accumulatedDeltaTime <= c_frameTime || m_currentFrame == m_stopFrame))
        EndFastForward();
    if (m_stalled) m_secondsStalled += dt;

    if (MatchPlayer* local = MatchHost::Get().LocalPlayer()) {
        local->LockstepState().m_currentFrame = m_currentFrame;
        local->LockstepState().m_serverFrame = m_stopFrame;
    }
    if (IsMultiplayer()) {
        m_timeToNextStateUpdate -= engine::Clock::UnscaledDeltaTime();
        if (m_timeToNextStateUpdate <= 0) SendStateUpdateToServer();
    } else {
        m_stopFrame = std::max(m_stopFrame, m_currentFrame + m_commandDelayFrames);
        m_interactionFrame = m_currentFrame + m_commandDelayFrames;
    }
    const float fraction = m_stalled || m_stopped ? 1.0f : std::clamp(m_accumulatedDeltaTime / period, 0.0f, 1.0f);
    m_interpolationManager->OnLockstepUpdate(Fixed::CreateFromFloat(fraction));
}

void LockstepManager::SimulateOneFrame() {
    const auto begin = std::chrono::steady_clock::now();
    ++m_currentFrame;
    m_interpolationManager->SetCurrentFrame(m_currentFrame);
    m_interactionFrame = std::max(m_interactionFrame, m_currentFrame + m_commandDelayFrames);

    if (!m_matchEnded && m_activeReplay) m_activeReplay->Simulate(*this, m_currentFrame);
    m_commandManager->Simulate(m_currentFrame);
    if (!m_stopped) {
        m_entityManager->Simulate(m_currentFrame, m_frameTimeAsFixedPoint);
        MatchHost::Get().SimulateTerritories(m_frameTimeAsFixedPoint);
        if (!m_matchEnded) m_syncCheckManager->OnFrameSimulated();
        if (!m_matchEnded && m_activeReplay && m_activeReplay->IsOverAfter(m_currentFrame)) {
            MatchHost::Get().EndReplay();
        }
    }
    m_lastFrameSimulationTime = std::chrono::duration<float>(std::chrono::steady_clock::now() - begin).count();
    ++m_lastStepsPerFrame;
    OnFrameSimulated.Raise();
}

// After a simulated frame: the engine's time stands still, goes on after a stall, or follows a new speed.
void LockstepManager::RefreshTimeScale() {
    if (m_stopped) return QM::TimeManager::timeScale(0);
    if (!m_stalled && !m_gameSpeedMultiplierChanged) return;
    if (m_stalled) {
        m_secondsStalled = 0;
        m_stalled = false;
    } else {
        m_gameSpeedMultiplierChanged = false;
    }
    QM::TimeManager::timeScale(m_gameSpeedMultiplier * m_serverGameSpeedMultiplier);
}

void LockstepManager::Stall(bool isAgain) {
    if (MatchPlayer* local = MatchHost::Get().LocalPlayer()) ++local->LockstepState().m_stalls;
    m_stalled = true;
    // Offline nobody is waited for, and a machine that stalls in each frame would never see the intro's end.
    if (IsMultiplayer() || !isAgain) QM::TimeManager::timeScale(0);
}

void LockstepManager::BeginFastForward() {
    m_accumulatedDeltaTime += m_fastForwardAmount;
    if (!IsMultiplayer()) m_stopFrame += RoundHalfToEven(m_fastForwardAmount / c_frameTime);
    m_fastForwardAmount = 0;
    m_isFastForwarding = true;
    Present([](BattleSound& sound) { sound.SetAudioOn(false); });
}

void LockstepManager::EndFastForward() {
    if (!m_isFastForwarding) return;
    m_isFastForwarding = false;
    Present([](BattleSound& sound) { sound.SetAudioOn(true); });
}

// --- Online: the relay server is the clock

void LockstepManager::RegisterHandlers() {
    m_handlers.Clear();
    m_handlers.OnServerMessage<NetMessageLockstepAllPlayersReady>(
        [this](const auto& message) { OnAllPlayersReadyToStartMessage(*message); });
    m_handlers.OnServerMessage<NetMessageLockstepServerTick>([this](const auto& tick) {
        if (!m_started || !IsMultiplayer()) return;  // an offline match is its own clock
        m_stalledByPeerId = tick->m_stalledByPeerId;
        m_serverTickMsgBuffer.push_back(tick);
        ProcessServerTicks();
    });
    m_handlers.OnServerMessage<NetMessageLockstepPlayerKicked>(
        [this](const auto& message) { OnPlayerKickedMessage(*message); });
    m_handlers.OnServerMessage<NetMessageLockstepFinishGame>([](const auto& message) {
        QM::Messaging::Dispatch(Messages::OnServerConfirmedWinner, message->m_winningPlayerIdx);
    });
    m_handlers.OnAnyMessage<NetMessageLockstepLoadingProgress>(
        [this](const auto& message) { OnLoadingProgressMessage(*message); });
}

void LockstepManager::UpdateLastCommandIndex(int idx) {
    m_lastCommandIndex = std::max(m_lastCommandIndex, idx);
    ProcessServerTicks();
}

// From the newest: once it is applied, older ones that are ready change nothing. A tick waits for the commands it
// covers.
void LockstepManager::ProcessServerTicks() {
    for (std::size_t i = m_serverTickMsgBuffer.size(); i-- > 0;) {
        const auto tick = m_serverTickMsgBuffer[i];
        if (tick->m_commandIdx <= m_lastCommandIndex) {
            ApplyServerTick(*tick);
            m_serverTickMsgBuffer.erase(m_serverTickMsgBuffer.begin() + static_cast<std::ptrdiff_t>(i));
        }
        m_syncCheckManager->UpdateLastSyncedFrame(tick->m_lastSyncedFrame);
    }
}

void LockstepManager::ApplyServerTick(const NetMessageLockstepServerTick& tick) {
    if (m_stopFrame >= tick.m_simulationFrame) return;
    m_catchupFactor = 1;
    m_stopFrame = tick.m_simulationFrame;
    const float allowance = c_fServerTickTime + c_fExtraLatency;
    const float period = c_frameTime / m_serverGameSpeedMultiplier;
    const float backlog =
        static_cast<float>(tick.m_simulationFrame - m_currentFrame) * period - allowance - m_pingJitter;
    if (backlog > 1.0f && m_accumulatedDeltaTime < 0.75f) {
        // This frame's own time is still to be added: it isn't caught up twice.
        m_fastForwardAmount = std::max(backlog - allowance - engine::Clock::UnscaledDeltaTime(), c_frameTime);
        return;
    }
    // A little faster when behind the server, a little slower when about to stall.
    struct Pace {
        float backlogAbove;
        float factor;
    };
    static constexpr Pace behind[] = {{0.25f, 1.15f}, {0.15f, 1.10f}, {0.10f, 1.05f}, {0.05f, 1.01f}};
    for (const Pace& pace : behind) {
        if (backlog > pace.backlogAbove) {
            m_catchupFactor = pace.factor;
            return;
        }
    }
    if (backlog < -0.10f) {
        m_catchupFactor = 0.95f;
    } else if (backlog < -0.05f) {
        m_catchupFactor = 0.99f;
    }
}

void LockstepManager::SendStateUpdateToServer() {
    m_timeToNextStateUpdate = c_stateUpdateInterval;
    m_pingJitter = RealTimeSession::Get().LocalPingJitterInSeconds();
    NetMessageLockstepClientState state;
    state.m_currentFrame = m_currentFrame;
    state.m_stopFrame = m_stopFrame;
    if (MatchPlayer* local = MatchHost::Get().LocalPlayer()) state.m_stalls = local->LockstepState().m_stalls;
    RealTimeSession::Get().SendNetMessage(state, RealTimeSession::Get().ServerPeerId(), true);
}

void LockstepManager::OnAllPlayersReadyToStartMessage(const NetMessageLockstepAllPlayersReady& message) {
    if (m_started) return;
    switch (message.m_errorCode) {
        case 0:
            break;
        case 1:
            RealTimeSession::Get().Disconnect("BuildVersionMismatch");
            break;
        case 2:
            RealTimeSession::Get().Disconnect("UnitDefsVersionMismatch");
            break;
        default:
            RealTimeSession::Get().Disconnect("UnexpectedServerError");
            break;
    }
    m_started = true;
}

void LockstepManager::OnPlayerKickedMessage(const NetMessageLockstepPlayerKicked& message) {
    if (!m_started) return;
    RealTimeSession::Get().SetParticipantConnected(message.m_peerIdKicked, false);
    const MatchPlayer* local = MatchHost::Get().LocalPlayer();
    if (!local || local->PeerId() != message.m_peerIdKicked) return;
    m_playerKickedOut = true;
    // After the end of the match the kick is no failure: nothing is logged.
    RealTimeSession::Get().Disconnect(m_matchEnded ? "" : "ServerKickedPlayer");
}

void LockstepManager::EndOnlineMatch(int winningPlayerIdx) {
    if (m_matchEnded) return;
    m_matchEnded = true;
    NetMessageLockstepFinishGame finish;
    finish.m_winningPlayerIdx = winningPlayerIdx;
    finish.m_finishframe = m_currentFrame;
    finish.m_myFinalState = MatchHost::Get().FinalGameplayStateCode();
    if (const MatchPlayer* local = MatchHost::Get().LocalPlayer()) {
        finish.m_myScore = local->Score();
        finish.m_meanCardPlacementLag = local->AverageCardPlacementLatency();
    }
    if (const MatchPlayer* remote = MatchHost::Get().RemotePlayer()) finish.m_theirScore = remote->Score();
    RealTimeSession::Get().SendNetMessage(finish, RealTimeSession::Get().ServerPeerId(), true);
}

void LockstepManager::SendLoadingProgressUpdate(int progress) {
    if (!IsMultiplayer()) return;
    NetMessageLockstepLoadingProgress message;
    message.m_progress = progress;
    RealTimeSession::Get().SendNetMessage(message, RealTimeSession::Get().AllRemotePeerIds(), true);
    m_lastLoadingProgressTime = engine::Clock::SinceStartUnscaled();
}

bool LockstepManager::HasLoadingTimedOut() const {
    return engine::Clock::SinceStartUnscaled() - m_lastLoadingProgressTime > k_loadingTimeOut;
}

void LockstepManager::OnLoadingProgressMessage(const NetMessageLockstepLoadingProgress& message) {
    MatchPlayer* player = MatchHost::Get().GetPlayerByPeerId(message.SenderPeerId());
    if (!player || player->LoadingProgress() == message.m_progress) return;
    player->SetLoadingProgress(message.m_progress);
    m_lastLoadingProgressTime = engine::Clock::SinceStartUnscaled();
}
