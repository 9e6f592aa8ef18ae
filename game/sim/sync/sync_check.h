#pragma once

#include <array>
#include <functional>
#include <string>

#include "game/sim/sync/hash_buffer.h"
#include "game/sim/sync/lockstep_messages.h"
#include "game/sim/sync/session_handlers.h"

class LockstepManager;

// Proves that all clients compute the same match: hashes every entity each 15 frames, and once the server (or a replay)
// reports a difference, finds out which entities differ. A desync is final.
class LockstepSyncCheckManager {
public:
    static constexpr int k_numHashBuffers = 8;
    static constexpr int k_syncCheckEveryNFrames = 15;
    static constexpr int k_syncCheckOfflineReplaysEveryNFrames = 300;
    static constexpr bool k_extremeSyncCheck = false;

    explicit LockstepSyncCheckManager(LockstepManager& lockstepManager);

    void OnFrameSimulated();
    void UpdateLastSyncedFrame(int frame);
    void DisplayAndLogDesync(const std::string& message);
    void Finalise() {}

    bool IsDesynced() const { return m_desynced; }
    int LastSyncedFrame() const { return m_lastSyncedFrame; }
    bool ExtremeSyncCheck() const { return k_extremeSyncCheck; }
    // The newest capture; for tests and tools that compare whole runs.
    const LockStepEntityHashBufferFast& LastCapture() const;

    // Where reports go besides the log: the soak test of development builds.
    static void SetDesyncReport(std::function<void(const std::string&)> report);

private:
    LockStepEntityHashBufferFast& CaptureNext();
    void DoSyncCheck();
    void DoReplaySyncCheck();
    void OnDesyncMessage(const NetMessageLockstepDesync& message);
    void OnIncomingDesyncSyncInfo(std::span<const std::uint8_t> bytes);
    void SendDesyncedHashBuffer(const LockStepEntityHashBufferFast& buffer);
    void ProcessDesyncedHashBuffers(const LockStepEntityHashBufferFast& local,
                                    const LockStepEntityHashBufferFast& remote);

    LockstepManager& m_lockstepManager;
    std::array<LockStepEntityHashBufferFast, k_numHashBuffers> m_hashBuffers;
    LockStepEntityHashBufferFast m_incomingDesyncedHashBuffer;
    int m_iNextHashBuffer = 0;
    int m_lastSyncedFrame = 0;
    int m_desyncFrame = -1;
    bool m_desynced = false;
    bool m_hasSentDesyncInfo = false;
    SessionHandlers m_handlers;
};
