#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "game/meta/quests/model/quests/quest.h"
#include "game/online/providers/claims/tracked_response_flow_manager.h"
#include "game/player/model/currencies.h"
#include "game/player/model/rewards/told_holdings.h"

// What the server grants for a quest.
struct QuestClaim : TrackableScriptData {
    void Fields(RecordFields& field) {
        TrackableScriptData::Fields(field);
        field("quests", quests)("claimedRewards", claimedRewards);
    }

    std::optional<std::vector<Quest>> quests;  // the new set
    std::optional<std::vector<RewardItem>> claimedRewards;
};
using Quests_ClaimCompletedQuestResponse = TrackableResponse<QuestClaim>;

// Every caller claims all rewards, and so names -1.
struct Quests_ClaimCompletedQuestRequest : BaseRequest {
    Quests_ClaimCompletedQuestRequest(const std::string& questId, const std::string& slot, int rewardId,
                                      bool claimAllRewards);
};

// Claims a completed quest, and hands its rewards and the new set of quests to the player.
class QuestClaimProvider
    : public TrackedResponseFlowManager<QuestClaimProvider, Quests_ClaimCompletedQuestResponse, QuestClaim> {
public:
    static void Describe(engine::TypeBuilder<QuestClaimProvider>& type);

    // False: refused, the player was told, and the callback never runs. A fixed quest is one of the first-time quests:
    // its new set is announced.
    bool StartClaim(const std::string& questId, const std::string& slot, int specficRewardBeingClaimed,
                    bool claimAllRewards, bool isFixedQuest, std::function<void(bool success)> callback);

private:
    static void OnPurchaseRequestCompleted(bool success, const QuestClaim* claim, const std::string& trackingId,
                                           const ToldHoldings& told, bool isFixedQuest);
    static void ApplyRewards(const QuestClaim& claim, bool isFixedQuest, const std::string& purchaseTrackingId,
                             const ToldHoldings& told);

    std::string TrackedResponsePrefix() const override { return "claim_quest"; }
    bool HandleHomescreenTrackedResponseResolution(const QuestClaim& claim) override;
};

struct ReceivedReroll {
    void Fields(RecordFields& field) { field("quests", quests)("rerolls", rerolls)("currencies", currencies); }

    std::vector<Quest> quests;  // the new set
    int rerolls = 0;
    std::optional<Currencies> currencies;  // the balances
};
using Quests_RerollResponse = ResponseOf<ReceivedReroll>;

// Puts another quest into the slot of an unfinished one.
struct Quests_RerollRequest : BaseRequest {
    enum class RerollRequestType { Advert = 1, HardCurrency };  // how it is paid
    friend const engine::EnumTable& EnumTableOf(RerollRequestType);

    Quests_RerollRequest(const std::string& questId, const std::string& slot, RerollRequestType rerollRequestType);

    // Sends it, and hands the new quests, the rerolls left and the balances to the player, also when whoever asked has
    // gone. A request that failed may have been carried out: all that is fetched then. The callback runs once.
    static void SendFor(const Quest& quest, RerollRequestType rerollRequestType,
                        std::function<void(bool success)> callback);

private:
    static void Apply(const ReceivedReroll& reroll);
};
