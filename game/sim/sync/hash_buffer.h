#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/fixed/lock_step_entity_hash.h"

class LockstepEntityManager;

// What every entity's state hashed to after one frame: compared between clients to find out who diverged.
class LockStepEntityHashBuffer {
public:
    virtual ~LockStepEntityHashBuffer() = default;

    virtual void Reset() = 0;
    virtual void Capture(const LockstepEntityManager& entities, int frame) = 0;
    virtual std::vector<std::uint8_t> Serialise() const = 0;
    virtual bool Deserialise(std::span<const std::uint8_t> bytes) = 0;  // false, and empty, when they are not one
    // The report of how two lists of the same length differ.
    virtual std::string ProcessDesyncedBuffers(const LockStepEntityHashBuffer& remote,
                                               const LockstepEntityManager& entities, int lastSyncedFrame) const = 0;
    virtual int NumEntities() const = 0;
    virtual std::int32_t FrameHash() const = 0;
    virtual int AfterSimulationFrame() const = 0;  // -1: holds nothing
    virtual std::string ProcessMismatchingEntitiesCount(const LockStepEntityHashBuffer& /*remote*/,
                                                        const LockstepEntityManager& /*entities*/,
                                                        int /*lastSyncedFrame*/) const {
        return "unimplemented";
    }
    virtual std::vector<LockStepEntityHash> GetHashes() const { return {}; }
};

// The one in use: a flat list of entity id and hash. On the wire: frame, frame hash, count, then the list, each number
// as 4 bytes, lowest first.
class LockStepEntityHashBufferFast : public LockStepEntityHashBuffer {
public:
    struct Entry {
        std::int32_t entityId;
        std::int32_t hash;
        bool operator==(const Entry&) const = default;
    };

    void Reset() override;
    void Capture(const LockstepEntityManager& entities, int frame) override;
    std::vector<std::uint8_t> Serialise() const override;
    bool Deserialise(std::span<const std::uint8_t> bytes) override;
    std::string ProcessDesyncedBuffers(const LockStepEntityHashBuffer& remote, const LockstepEntityManager& entities,
                                       int lastSyncedFrame) const override;
    int NumEntities() const override { return static_cast<int>(m_hashData.size()); }
    std::int32_t FrameHash() const override { return m_frameHash; }
    int AfterSimulationFrame() const override { return m_afterSimulationFrame; }
    const std::vector<Entry>& Entries() const { return m_hashData; }

private:
    int m_afterSimulationFrame = -1;
    std::int32_t m_frameHash = 0;
    std::vector<Entry> m_hashData;
};

// Keeps one hash object an entity, for builds that label what went into it.
class LockStepEntityHashBufferDetailed : public LockStepEntityHashBuffer {
public:
    void Reset() override;
    void Capture(const LockstepEntityManager& entities, int frame) override;
    std::vector<std::uint8_t> Serialise() const override;
    bool Deserialise(std::span<const std::uint8_t> bytes) override;
    std::string ProcessDesyncedBuffers(const LockStepEntityHashBuffer& remote, const LockstepEntityManager& entities,
                                       int lastSyncedFrame) const override;
    int NumEntities() const override { return m_numEntities; }
    std::int32_t FrameHash() const override { return m_frameHash; }
    int AfterSimulationFrame() const override { return m_afterSimulationFrame; }
    std::string ProcessMismatchingEntitiesCount(const LockStepEntityHashBuffer& remote,
                                                const LockstepEntityManager& entities,
                                                int lastSyncedFrame) const override;
    std::vector<LockStepEntityHash> GetHashes() const override { return m_hashes; }

private:
    int m_afterSimulationFrame = -1;
    std::int32_t m_frameHash = 0;
    int m_numEntities = 0;
    std::vector<LockStepEntityHash> m_hashes;
};

// What remains of a frame once its entities are forgotten.
struct LockStepEntityFrameHash {
    int m_afterSimulationFrame = -1;
    std::int32_t m_frameHash = 0;
    void Reset() { *this = {}; }
};
