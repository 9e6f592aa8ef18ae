#include "game/meta/progression/model/track/claims.h"

#include <memory>

#include "engine/base/log.h"
#include "game/audio/reactions/audio_director.h"
#include "game/meta/progression/model/recovery.h"
#include "game/online/providers/claims/recovery_dialog_definition.h"
#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/rewards/for_claimant.h"

namespace {

struct Player_ClaimRovorodRewardRequest : BaseRequest {
    explicit Player_ClaimRovorodRewardRequest(const std::string& rewardId) : BaseRequest("Player_ClaimRovorodReward") {
        SetEventAttribute("rewardId", rewardId);
        SetEventAttribute("useResponseTracking",
                          TrackedResponsesProvider::Instance()->ResponseTrackingEnabled() ? 1 : 0);
    }
};

struct Seasons_ClaimLeagueRewardRequest : BaseRequest {
    Seasons_ClaimLeagueRewardRequest(const std::string& rewardId, const std::string& rewardSetId, int seasonIndex)
        : BaseRequest("Seasons_ClaimLeagueReward") {
        SetEventAttribute("rewardId", rewardId);
        SetEventAttribute("rewardSetId", rewardSetId);
        SetEventAttribute("seasonIndex", seasonIndex);
    }
};

// Both kinds wait, sound and end alike; `grant` hands a good answer to the player, and gives by what was told.
template <class Flow, class Grant>
bool StartTrackClaim(Flow& flow, const BaseRequest& request, Grant grant,
                     typename Flow::SimpleClaimOrPurchaseHandler callback) {
    const auto onEnded = [grant, callback](bool success, const auto* claim, const std::string& /*rawError*/,
                                           const std::string& trackingId, const ToldHoldings& told) {
        if (success) TrackedResponsesProvider::Instance()->MarkTrackedResponseAsResolved(trackingId);
        if (success && claim) grant(*claim, told);
        if (AudioDirector* const audio = AudioDirector::Instance())
            audio->PlayPurchaseCompleteAudio("no store id", success);
        if (callback) callback(success, claim);
    };
    return flow.StartPurchaseOrClaim(SpinnerAppearance::SlowAndSubtle, Flow::s_defaultStrings, request,
                                     ForClaimant(onEnded), true, true, false, false);
}

// None for a reward of no kind: it must not keep the claim from ending, nor the others from arriving.
std::optional<RewardItem> AsRewardItem(const RovorodRewardItem& reward) {
    try {
        return reward.ToRewardItem();
    } catch (const engine::Error& error) {
        engine::Log(engine::LogLevel::Error, error.what());
        return std::nullopt;
    }
}

void AddRealmRewards(const RealmRewardClaim& claim) {
    for (const RovorodRewardItem& reward : claim.claimedRewards) {
        if (CurrencyHelper::IsShardTypeCurrency(reward.currencyType)) {
            PlayerManager::Player().ApplyCurrencyDelta(reward.currencyType, reward.amountToGive,
                                                       PlayerData::CurrencyUpdateMode::NoSpews);
        } else if (const std::optional<RewardItem> item = AsRewardItem(reward)) {
            RewardHelper::ProcessRewardItem(*item, false);
        }
    }
}

void GrantRealmRewards(const RealmRewardClaim& claim, const ToldHoldings& told) {
    told.Give([&] { AddRealmRewards(claim); });
}

void ShowRecoveredTrackReward(const RewardItem& reward) {
    DialogDefinition_TrackedResponseRecovery(std::make_shared<RewardItem>(reward), "STR_RECOVERED_REWARD_ROVOROD_TITLE")
        .EnqueueNow();
}

}  // namespace

// --- A realm's

void RealmRewardClaim::Fields(RecordFields& field) {
    TrackableScriptData::Fields(field);
    field("playerRovorodProgress", playerRovorodProgress)("claimedRewards", claimedRewards);
}

void TrackRealmRewardClaimProvider::Describe(engine::TypeBuilder<TrackRealmRewardClaimProvider>& type) {
    type.Class<TrackedResponseFlowManager>("TrackRealmRewardClaimProvider");
}

bool TrackRealmRewardClaimProvider::StartClaim(const std::string& rewardId, SimpleClaimOrPurchaseHandler callback) {
    return StartTrackClaim(*this, Player_ClaimRovorodRewardRequest(rewardId), &GrantRealmRewards, std::move(callback));
}

bool TrackRealmRewardClaimProvider::HandleHomescreenTrackedResponseResolution(const RealmRewardClaim& claim) {
    for (const RovorodRewardItem& reward : claim.claimedRewards) {
        if (const std::optional<RewardItem> item = AsRewardItem(reward)) ShowRecoveredTrackReward(*item);
    }
    FetchRanksAgain();
    return !claim.claimedRewards.empty();
}

// --- A league's

void LeagueRewardClaim::Fields(RecordFields& field) {
    TrackableScriptData::Fields(field);
    field("awardedReward", awardedReward);
}

void TrackLeagueRewardClaimProvider::Describe(engine::TypeBuilder<TrackLeagueRewardClaimProvider>& type) {
    type.Class<TrackedResponseFlowManager>("TrackLeagueRewardClaimProvider");
}

bool TrackLeagueRewardClaimProvider::StartClaim(const std::string& rewardId, const std::string& rewardSetId,
                                                int seasonIndex, SimpleClaimOrPurchaseHandler callback) {
    const auto grant = [rewardId, seasonIndex](const LeagueRewardClaim& claim, const ToldHoldings& told) {
        if (claim.awardedReward) told.Give([&] { RewardHelper::ProcessRewardItem(*claim.awardedReward, false); });
        SeasonEntryRecord* const entry = SeasonsProvider::Instance()->CurrentSeasonEntry();
        if (entry && entry->seasonIndex == seasonIndex) entry->MarkLeagueRewardClaimed(rewardId);
    };
    return StartTrackClaim(*this, Seasons_ClaimLeagueRewardRequest(rewardId, rewardSetId, seasonIndex), grant,
                           std::move(callback));
}

bool TrackLeagueRewardClaimProvider::HandleHomescreenTrackedResponseResolution(const LeagueRewardClaim& claim) {
    if (claim.awardedReward) ShowRecoveredTrackReward(*claim.awardedReward);
    FetchRanksAgain();
    return claim.awardedReward.has_value();
}
