#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/meta/progression/model/track/rewards.h"
#include "game/online/providers/claims/tracked_response_flow_manager.h"

// What the server grants for a reward of a realm.
struct RealmRewardClaim : TrackableScriptData {
    struct Progress {
        void Fields(RecordFields& field) { field("rovorodRewardProgress", rovorodRewardProgress); }
        std::optional<RovorodRewardsProgressProvider::Progress> rovorodRewardProgress;
    };
    void Fields(RecordFields& field);

    Progress playerRovorodProgress;
    std::vector<RovorodRewardItem> claimedRewards;
};
using Player_ClaimRovorodRewardResponse = TrackableResponse<RealmRewardClaim>;

// And for one of a league.
struct LeagueRewardClaim : TrackableScriptData {
    void Fields(RecordFields& field);

    std::optional<RewardItem> awardedReward;
};
using Seasons_ClaimRewardResponse = TrackableResponse<LeagueRewardClaim>;

// Claims a reward that an account gets once, and hands it to the player.
class TrackRealmRewardClaimProvider
    : public TrackedResponseFlowManager<TrackRealmRewardClaimProvider, Player_ClaimRovorodRewardResponse,
                                        RealmRewardClaim> {
public:
    static void Describe(engine::TypeBuilder<TrackRealmRewardClaimProvider>& type);
    static constexpr const char* c_prefix = "rovorodRewards";

    bool StartClaim(const std::string& rewardId, SimpleClaimOrPurchaseHandler callback);  // false: it never calls back

private:
    std::string TrackedResponsePrefix() const override { return c_prefix; }
    bool HandleHomescreenTrackedResponseResolution(const RealmRewardClaim& claim) override;
};

// The same for a reward that comes again with each season.
class TrackLeagueRewardClaimProvider
    : public TrackedResponseFlowManager<TrackLeagueRewardClaimProvider, Seasons_ClaimRewardResponse,
                                        LeagueRewardClaim> {
public:
    static void Describe(engine::TypeBuilder<TrackLeagueRewardClaimProvider>& type);

    bool StartClaim(const std::string& rewardId, const std::string& rewardSetId, int seasonIndex,
                    SimpleClaimOrPurchaseHandler callback);

private:
    std::string TrackedResponsePrefix() const override { return "seasonRovorodRewards"; }
    bool HandleHomescreenTrackedResponseResolution(const LeagueRewardClaim& claim) override;
};
