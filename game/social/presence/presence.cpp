#include "game/social/presence/presence.h"

#include <algorithm>
#include <vector>

#include "engine/base/process_state.h"

namespace {

struct OwnPresence {
    std::string text;
    std::vector<engine::Ref<engine::Object>> inviteLocks;
};

}  // namespace

const std::string& SocialPlayerProvider::PresenceString() {
    return engine::ProcessState<OwnPresence>().text;
}

void SocialPlayerProvider::SetCurrentPresenceString(std::string presence) {
    engine::ProcessState<OwnPresence>().text = std::move(presence);
}

void PrivateUnrankedMatchInvitePrompt::SetLock(engine::Object& owner) {
    RemoveLock(owner);
    engine::ProcessState<OwnPresence>().inviteLocks.emplace_back(&owner);
}

void PrivateUnrankedMatchInvitePrompt::RemoveLock(engine::Object& owner) {
    std::erase_if(engine::ProcessState<OwnPresence>().inviteLocks,
                  [&](const auto& lock) { return !lock || lock.Get() == &owner; });
}

bool PrivateUnrankedMatchInvitePrompt::IsLocked() {
    return std::ranges::any_of(engine::ProcessState<OwnPresence>().inviteLocks,
                               [](const auto& lock) { return static_cast<bool>(lock); });
}
