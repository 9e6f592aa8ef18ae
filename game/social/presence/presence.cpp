/*
 * Keeps one presence code and one list of invite locks in state reached by type through
 * engine::ProcessState, so no object has to be passed around. A lock is a reference to its owner
 * and counts as held for as long as that reference still resolves.
 */
#include "game/social/presence/presence.h"

#include <algorithm>
#include <vector>

#include "engine/base/process_state.h"

namespace {

struct PresenceAndLocks {
    std::string code;
    std::vector<engine::Ref<engine::Object>> inviteLocks;
};

}  // namespace

const std::string& OwnPresence::Code() {
    return engine::ProcessState<PresenceAndLocks>().code;
}

void OwnPresence::Set(std::string code) {
    engine::ProcessState<PresenceAndLocks>().code = std::move(code);
}

void MatchInviteLocks::Add(engine::Object& owner) {
    // Removing first leaves one entry per owner, so a single Remove releases it however often Add
    // ran.
    Remove(owner);
    engine::ProcessState<PresenceAndLocks>().inviteLocks.emplace_back(&owner);
}

void MatchInviteLocks::Remove(engine::Object& owner) {
    // Entries whose owner is gone are swept out along the way.
    std::erase_if(engine::ProcessState<PresenceAndLocks>().inviteLocks,
                  [&](const auto& lock) { return !lock || lock.Get() == &owner; });
}

bool MatchInviteLocks::AnyIsHeld() {
    return std::ranges::any_of(engine::ProcessState<PresenceAndLocks>().inviteLocks,
                               [](const auto& lock) { return static_cast<bool>(lock); });
}
