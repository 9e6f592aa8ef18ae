/*
 * Captures a hash for each entity after a frame, folds them into one frame hash, and turns the
 * result into bytes and back. A client captures its own buffer, rebuilds the remote one from
 * received bytes, and asks its own to report how the two differ. Both buffer kinds share the
 * header layout and the frame hash formula; they part in what follows the header, as the fast one
 * writes its entries and the detailed one nothing.
 */
#include "game/sim/sync/hash_buffer.h"

#include <algorithm>

#include "game/core/text/text_format.h"
#include "game/sim/entities/entity_manager.h"

namespace {

// Three 4-byte numbers: the frame at offset 0, the frame hash at 4 and the count at 8.
constexpr std::size_t c_headerBytes = 12;
// An entity id and its hash, so two entities take 12 + 2 * 8 = 28 bytes.
constexpr std::size_t c_entryBytes = 8;
constexpr const char* c_inSync =
    "Desync notification was recieved... but frames appear in sync?! - This shouldn't happen!";

// Shifting the unsigned form keeps sign bits out and fixes the byte order whatever the machine:
// 258 becomes 2, 1, 0, 0.
void AppendInt(std::vector<std::uint8_t>& bytes, std::int32_t number) {
    const auto bits = static_cast<std::uint32_t>(number);
    for (int shift = 0; shift < 32; shift += 8) bytes.push_back(static_cast<std::uint8_t>(bits >> shift));
}

// Reads four bytes without a bounds check, so callers must have checked the length first.
std::int32_t IntAt(std::span<const std::uint8_t> bytes, std::size_t offset) {
    std::uint32_t bits = 0;
    for (std::size_t i = 0; i < 4; ++i) bits |= static_cast<std::uint32_t>(bytes[offset + i]) << (8 * i);
    return static_cast<std::int32_t>(bits);
}

// Reserves room for the entries as well, so that appending them afterwards does not reallocate.
std::vector<std::uint8_t> Header(int frame, std::int32_t frameHash, int count) {
    std::vector<std::uint8_t> bytes;
    bytes.reserve(c_headerBytes + c_entryBytes * static_cast<std::size_t>(count));
    AppendInt(bytes, frame);
    AppendInt(bytes, frameHash);
    AppendInt(bytes, count);
    return bytes;
}

// How many entries the bytes hold, when that is what their header says.
std::optional<std::size_t> CountIn(std::span<const std::uint8_t> bytes, std::size_t entryBytes) {
    // The length has to be checked before the count at offset 8 can be read.
    if (bytes.size() < c_headerBytes) return std::nullopt;
    const std::int32_t count = IntAt(bytes, 8);
    // A negative count must be refused before the cast, which would turn it into a huge size. The
    // total must match exactly: 3 entries of 8 bytes need 36 bytes, and 35 or 37 are refused. A
    // count that passes is thus backed by real bytes, which bounds what the caller reserves.
    if (count < 0 || c_headerBytes + entryBytes * static_cast<std::size_t>(count) != bytes.size()) return std::nullopt;
    return static_cast<std::size_t>(count);
}

}  // namespace

// --- Fast

void LockStepEntityHashBufferFast::Reset() {
    *this = {};
}

// The frame hash is the XOR of every id and hash, then of the count, so list order does not affect
// it. Id 5 with hash 9 gives 12, id 6 with hash 3 gives 5; 12 ^ 5 is 9, and with the count of 2
// the result is 11. The entries do keep list order, which the comparison relies on.
void LockStepEntityHashBufferFast::Capture(const LockstepEntityManager& entities, int frame) {
    const auto& active = entities.GetEntities();
    m_afterSimulationFrame = frame;
    m_frameHash = 0;
    m_hashData.clear();
    m_hashData.reserve(active.size());
    LockStepEntityHash hash;
    for (LockstepEntity* entity : active) {
        // One hash object serves all entities; without the reset, each hash would also carry the
        // state of the entities before it.
        hash.Reset();
        entity->CalcHashForSyncCheck(hash);
        m_hashData.push_back({entity->EntityId(), hash.OverallHash()});
        m_frameHash ^= entity->EntityId() ^ hash.OverallHash();
    }
    m_frameHash ^= static_cast<std::int32_t>(active.size());
}

std::vector<std::uint8_t> LockStepEntityHashBufferFast::Serialise() const {
    std::vector<std::uint8_t> bytes = Header(m_afterSimulationFrame, m_frameHash, NumEntities());
    for (const Entry& entry : m_hashData) {
        AppendInt(bytes, entry.entityId);
        AppendInt(bytes, entry.hash);
    }
    return bytes;
}

// Resets first, so refused bytes leave an empty buffer with frame -1 and not the previous content.
// The frame hash is taken from the header and not recomputed from the entries.
bool LockStepEntityHashBufferFast::Deserialise(std::span<const std::uint8_t> bytes) {
    Reset();
    const std::optional<std::size_t> count = CountIn(bytes, c_entryBytes);
    if (!count) return false;
    m_afterSimulationFrame = IntAt(bytes, 0);
    m_frameHash = IntAt(bytes, 4);
    m_hashData.reserve(*count);
    // CountIn has proved that whole entries fill the rest, so stepping by entry size ends exactly
    // at the end.
    for (std::size_t offset = c_headerBytes; offset < bytes.size(); offset += c_entryBytes) {
        m_hashData.push_back({IntAt(bytes, offset), IntAt(bytes, offset + 4)});
    }
    return true;
}

std::string LockStepEntityHashBufferFast::ProcessDesyncedBuffers(const LockStepEntityHashBuffer& remote,
                                                                 const LockstepEntityManager& entities,
                                                                 int lastSyncedFrame) const {
    const auto* other = dynamic_cast<const LockStepEntityHashBufferFast*>(&remote);
    if (!other) return c_inSync;
    std::string differences;
    for (std::size_t i = 0; i < std::min(m_hashData.size(), other->m_hashData.size()); ++i) {
        const Entry& ours = m_hashData[i];
        const Entry& theirs = other->m_hashData[i];
        // Once the ids at one position differ, later positions no longer pair the same entities.
        // The report therefore stops here and drops any hash differences gathered so far.
        if (ours.entityId != theirs.entityId) {
            return QM::Format(
                "DESYNC! - Entity list mismatch between frames {0} and {1}. Entity list entry #{2} is {3} "
                "on local and {4} on remote!",
                lastSyncedFrame, m_afterSimulationFrame, static_cast<int>(i), ours.entityId, theirs.entityId);
        }
        if (ours.hash == theirs.hash) continue;
        const LockstepEntity* entity = entities.GetEntityById(ours.entityId);
        differences += QM::Format(
            "{0} ('{1}', {2}) is {3} on local and {4} on remote!\n", ours.entityId, entity ? entity->Name() : "NULL",
            entity ? std::string(entity->Type().ShortName()) : "despawned?", ours.hash, theirs.hash);
    }
    if (differences.empty()) return c_inSync;
    return QM::Format("Entity Desync! (between sim frames {0} and {1})\n", lastSyncedFrame, m_afterSimulationFrame) +
           differences;
}

// --- Detailed

void LockStepEntityHashBufferDetailed::Reset() {
    *this = {};
}

// Must use the same frame hash formula as the fast buffer. Each entity gets a fresh hash object
// because the whole object is kept.
void LockStepEntityHashBufferDetailed::Capture(const LockstepEntityManager& entities, int frame) {
    m_afterSimulationFrame = frame;
    m_frameHash = 0;
    m_hashes.clear();
    for (LockstepEntity* entity : entities.GetEntities()) {
        LockStepEntityHash hash;
        entity->CalcHashForSyncCheck(hash);
        m_frameHash ^= entity->EntityId() ^ hash.OverallHash();
        m_hashes.push_back(hash);
    }
    m_numEntities = static_cast<int>(m_hashes.size());
    m_frameHash ^= m_numEntities;
}

std::vector<std::uint8_t> LockStepEntityHashBufferDetailed::Serialise() const {
    return Header(m_afterSimulationFrame, m_frameHash, m_numEntities);
}

bool LockStepEntityHashBufferDetailed::Deserialise(std::span<const std::uint8_t> bytes) {
    Reset();
    // Its entries write nothing, so the count is only a number: no more of it is believed than any match can hold.
    constexpr std::int32_t c_mostEntities = 1 << 16;
    // The size test comes first because the reads at offset 8 need the full header. A count of
    // 65536 still passes, 65537 does not.
    if (bytes.size() != c_headerBytes || IntAt(bytes, 8) < 0 || IntAt(bytes, 8) > c_mostEntities) return false;
    m_afterSimulationFrame = IntAt(bytes, 0);
    m_frameHash = IntAt(bytes, 4);
    m_numEntities = IntAt(bytes, 8);
    m_hashes.resize(static_cast<std::size_t>(m_numEntities));
    return true;
}

std::string LockStepEntityHashBufferDetailed::ProcessDesyncedBuffers(const LockStepEntityHashBuffer& remote,
                                                                     const LockstepEntityManager&, int) const {
    const std::vector<LockStepEntityHash> theirs = remote.GetHashes();
    std::string errors;
    for (std::size_t i = 0; i < std::min(m_hashes.size(), theirs.size()); ++i)
        m_hashes[i].CompareWith(theirs[i], errors);
    return c_inSync;
}

// Names the local entities whose ids the remote list lacks. If the remote list is as long or
// longer, the extra ones are to be looked for over there. With local ids 1, 2, 3 and remote ids 1,
// 3, the result is the name of entity 2 followed by ", ". An entity that no longer exists locally
// is skipped.
std::string LockStepEntityHashBufferDetailed::ProcessMismatchingEntitiesCount(const LockStepEntityHashBuffer& remote,
                                                                              const LockstepEntityManager& entities,
                                                                              int) const {
    const std::vector<LockStepEntityHash> theirs = remote.GetHashes();
    if (theirs.size() >= m_hashes.size()) return "Check other device";
    std::string names;
    for (const LockStepEntityHash& ours : m_hashes) {
        const bool known = std::any_of(theirs.begin(), theirs.end(), [&](const LockStepEntityHash& hash) {
            return hash.EntityId() == ours.EntityId();
        });
        const LockstepEntity* entity = known ? nullptr : entities.GetEntityById(ours.EntityId());
        if (entity) names += entity->Name() + ", ";
    }
    return names;
}
