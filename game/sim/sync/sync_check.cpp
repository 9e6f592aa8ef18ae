/*
 * Hashes the simulated entities at intervals into a ring of buffers and compares the results, to
 * tell whether and where matches diverge. OnFrameSimulated drives it: a live match captures, sends
 * and records hashes, while a replay is checked against the hashes it holds. When the server names
 * a diverged frame, the buffer of that frame goes to the peers and is compared with theirs, by
 * whichever of the two paths has both lists first. The paths share m_desynced, which is set here
 * but never cleared.
 */
#include "game/sim/sync/sync_check.h"

#include <algorithm>

#include "engine/base/reset.h"
#include "game/core/services/module_log.h"
#include "game/core/text/text_format.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/match_host.h"
#include "game/sim/replay/replay.h"
#include "game/sim/replay/replay_recorder.h"

namespace {

std::function<void(const std::string&)> s_desyncReport;

}  // namespace

LockstepSyncCheckManager::LockstepSyncCheckManager(LockstepManager& lockstepManager)
    : m_lockstepManager(lockstepManager) {
    // These handlers capture this. m_handlers is the last member declared and so the first
    // destroyed, which unregisters them while the buffers they use still exist.
    m_handlers.OnAnyMessage<NetMessageLockstepSyncCheck>([this](const auto&) {
        // Only reports: m_desynced stays as it was.
        DisplayAndLogDesync(
            "If this happens, something's gone wrong on the server! - players shouldn't recieve this message any more");
    });
    m_handlers.OnServerMessage<NetMessageLockstepDesync>([this](const auto& message) { OnDesyncMessage(*message); });
    m_handlers.OnBinary(static_cast<int>(LockstepNetMessageOpCodes::LockstepDesyncInfo),
                        [this](int, std::span<const std::uint8_t> bytes) { OnIncomingDesyncSyncInfo(bytes); });
}

void LockstepSyncCheckManager::OnFrameSimulated() {
    const int frame = m_lockstepManager.CurrentFrame();
    if (m_lockstepManager.IsReplay()) {
        // A replay decides by its own stored hashes which frames are checked, not by the 15-frame
        // interval.
        DoReplaySyncCheck();
    } else if (frame % k_syncCheckEveryNFrames == 0) {
        DoSyncCheck();
    }
    // Once a frame after the one in question has been simulated, the match counts as desynced,
    // even if no lists were compared.
    if (m_desyncFrame >= 0 && frame > m_desyncFrame) m_desynced = true;
}

void LockstepSyncCheckManager::UpdateLastSyncedFrame(int frame) {
    // Moves forward only: with 315 stored, a late 300 changes nothing. OnDesyncMessage sets the
    // field directly and can lower it.
    m_lastSyncedFrame = std::max(m_lastSyncedFrame, frame);
}

const LockStepEntityHashBufferFast& LockstepSyncCheckManager::LastCapture() const {
    // The index points at the next buffer to fill, so the newest is one behind. Adding 8 first
    // keeps the result from going negative: for index 0, (0 + 8 - 1) % 8 = 7.
    return m_hashBuffers[static_cast<std::size_t>((m_iNextHashBuffer + k_numHashBuffers - 1) % k_numHashBuffers)];
}

LockStepEntityHashBufferFast& LockstepSyncCheckManager::CaptureNext() {
    // Overwrites the oldest capture. At one each 15 frames, frames 15 to 120 are all held until
    // frame 135 takes the place of 15. A returned reference therefore shows another frame after
    // eight more captures.
    LockStepEntityHashBufferFast& buffer = m_hashBuffers[static_cast<std::size_t>(m_iNextHashBuffer)];
    m_iNextHashBuffer = (m_iNextHashBuffer + 1) % k_numHashBuffers;
    buffer.Capture(*m_lockstepManager.EntityManager(), m_lockstepManager.CurrentFrame());
    return buffer;
}

void LockstepSyncCheckManager::DoSyncCheck() {
    // Once our list has been sent, a live match captures no more, so the ring keeps its frames,
    // and no further hashes are sent or recorded.
    if (m_hasSentDesyncInfo) return;
    const LockStepEntityHashBufferFast& captured = CaptureNext();
    if (m_lockstepManager.IsMultiplayer()) {
        NetMessageLockstepSyncCheck check;
        check.m_afterSimulationFrame = captured.AfterSimulationFrame();
        check.m_frameHash = captured.FrameHash();
        // Not sent reliably: if one is lost, the next check follows 15 frames later.
        RealTimeSession::Get().SendNetMessage(check, RealTimeSession::Get().AllRemotePeerIds(), false);
    }
    // 300 is a multiple of 15, so every 20th check is recorded. An interval of 100 would also
    // record only each 300 frames, since both conditions must hold. Offline matches get here too.
    if (captured.AfterSimulationFrame() % k_syncCheckOfflineReplaysEveryNFrames != 0) return;
    if (GameReplayRecorder* recorder = MatchHost::Get().GetReplayRecorder()) {
        recorder->RecordLockstepSyncCheck(captured.AfterSimulationFrame(), captured.FrameHash());
    }
}

void LockstepSyncCheckManager::DoReplaySyncCheck() {
    GameReplay* replay = m_lockstepManager.ActiveReplay();
    const int frame = m_lockstepManager.CurrentFrame();
    // Checked before CaptureNext, so that frames without a stored hash use up no buffer.
    if (!replay || !replay->HasFrameHash(frame)) return;
    if (replay->CheckFrameHash(frame, CaptureNext().FrameHash())) {
        m_lastSyncedFrame = frame;
    } else if (!m_desynced) {
        m_desynced = true;
        DisplayAndLogDesync(QM::Format("Replay desynced between frames {0} and {1}!", m_lastSyncedFrame, frame));
    }
}

// --- Finding out who diverged: both clients send their list of that frame, and whoever holds both compares them.

void LockstepSyncCheckManager::OnDesyncMessage(const NetMessageLockstepDesync& message) {
    m_desyncFrame = message.m_afterSimulationFrame;
    m_lastSyncedFrame = message.m_lastSyncedFrame;
    for (const LockStepEntityHashBufferFast& buffer : m_hashBuffers) {
        // A negative frame matches no buffer, so the match is marked as desynced at once below.
        if (m_desyncFrame < 0 || buffer.AfterSimulationFrame() != m_desyncFrame) continue;
        SendDesyncedHashBuffer(buffer);
        m_hasSentDesyncInfo = true;
    }
    if (!m_hasSentDesyncInfo) m_desynced = true;  // too long ago to compare
}

void LockstepSyncCheckManager::SendDesyncedHashBuffer(const LockStepEntityHashBufferFast& buffer) {
    RealTimeSession& session = RealTimeSession::Get();
    // Sent reliably, unlike the regular hashes, because this list isn't repeated.
    session.SendBinaryMessage(static_cast<int>(LockstepNetMessageOpCodes::LockstepDesyncInfo), buffer.Serialise(),
                              session.AllRemotePeerIds(), true);
    // The peer's list may have come first and been kept. If not, OnIncomingDesyncSyncInfo compares
    // when it arrives.
    if (m_incomingDesyncedHashBuffer.AfterSimulationFrame() == buffer.AfterSimulationFrame()) {
        ProcessDesyncedHashBuffers(buffer, m_incomingDesyncedHashBuffer);
    }
}

void LockstepSyncCheckManager::OnIncomingDesyncSyncInfo(std::span<const std::uint8_t> bytes) {
    // Frames begin at 1: an unused buffer must not look like the one that is meant.
    if (!m_incomingDesyncedHashBuffer.Deserialise(bytes) || m_incomingDesyncedHashBuffer.AfterSimulationFrame() < 1) {
        // The member outlives this call and SendDesyncedHashBuffer reads it later, so a rejected
        // list must not stay in it.
        return m_incomingDesyncedHashBuffer.Reset();
    }
    const int frame = m_incomingDesyncedHashBuffer.AfterSimulationFrame();
    const auto ours = std::find_if(m_hashBuffers.begin(), m_hashBuffers.end(),
                                   [frame](const auto& buffer) { return buffer.AfterSimulationFrame() == frame; });
    // Without a capture of that frame the list just stays in the member.
    if (ours != m_hashBuffers.end()) ProcessDesyncedHashBuffers(*ours, m_incomingDesyncedHashBuffer);
}

void LockstepSyncCheckManager::ProcessDesyncedHashBuffers(const LockStepEntityHashBufferFast& local,
                                                          const LockStepEntityHashBufferFast& remote) {
    // A desync is reported once: when it is already marked, a comparison that comes later is
    // dropped.
    if (m_desynced) return;
    m_desynced = true;
    const LockstepEntityManager& entities = *m_lockstepManager.EntityManager();
    // With equal counts the lists are compared for differing entities; otherwise the report names
    // the extra ones.
    if (local.NumEntities() == remote.NumEntities()) {
        return DisplayAndLogDesync(local.ProcessDesyncedBuffers(remote, entities, m_lastSyncedFrame));
    }
    DisplayAndLogDesync(
        QM::Format("DESYNC! - Entity count mismatch between frames {0} and {1}. Local has {2} entities, Remote has {3} "
                   "entities! extra entities: {4}",
                   m_lastSyncedFrame, local.AfterSimulationFrame(), local.NumEntities(), remote.NumEntities(),
                   local.ProcessMismatchingEntitiesCount(remote, entities, m_lastSyncedFrame)));
}

void LockstepSyncCheckManager::DisplayAndLogDesync(const std::string& message) {
    QM::ModuleLog::Get("LockstepSyncCheckManager").Error(message);
    if (s_desyncReport) s_desyncReport(message);
}

void LockstepSyncCheckManager::SetDesyncReport(std::function<void(const std::string&)> report) {
    // The static runs this on the first call only, so replacing the report doesn't add another
    // reset hook. The comma expression gives it a value to hold.
    [[maybe_unused]] static const bool forgottenOnReset = (engine::OnReset([] { s_desyncReport = nullptr; }), true);
    s_desyncReport = std::move(report);
}
