#include "game/online/providers/claims/tracked_response_types.h"

#include <algorithm>

#include "engine/base/process_state.h"
#include "game/online/providers/online_surroundings.h"

namespace {

std::any KeepPayload(const services::Json& payload) {
    return payload.IsObject() ? std::any(payload) : std::any();
}

std::any ReadChestPayload(const services::Json& payload) {
    return payload.IsObject() ? std::any(ReadRecord<ClaimedGacha>(payload)) : std::any();
}

std::any ReadRewardPayload(const services::Json& payload) {
    const std::shared_ptr<RewardItem> reward = RecoveredRewards::Get().ReadReward(payload);
    return reward ? std::any(reward) : std::any();
}

}  // namespace

TrackedResponseTypes::Kinds& TrackedResponseTypes::Registered() {
    return engine::ProcessState<Kinds>();
}

const TrackedResponseTypes::Kind* TrackedResponseTypes::GetKindByPrefix(std::string_view prefix) {
    static const Kind kept{KeepPayload, {}};
    static const Kind reward{ReadRewardPayload, {}};
    static const Kind chest{ReadChestPayload, {}};
    if (const auto found = Registered().find(prefix); found != Registered().end()) return &found->second;
    if (prefix == Gacha_ClaimBoxContentsResponse::TrackedResponsePrefix) return &chest;
    if (prefix == DailyLoginRewards_ClaimRewardResponse::TrackedResponsePrefix) return &reward;
    return std::ranges::count(c_builtInPrefixes, prefix) > 0 ? &kept : nullptr;
}

std::string TrackedResponseTypes::PrefixOf(std::string_view trackedResponseId) {
    const std::size_t bar = trackedResponseId.find('|');
    return bar == std::string_view::npos ? std::string() : std::string(trackedResponseId.substr(0, bar));
}
