#include "game/meta/progression/model/victory/claims.h"

#include <algorithm>

#include "game/core/messages/messaging.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/chests/model/opening/comet_screen_payload.h"
#include "game/meta/progression/model/messages.h"
#include "game/meta/progression/model/recovery.h"
#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/rewards/for_claimant.h"
#include "game/ui/standard_dialogs/ask.h"
#include "game/ui/ui_surroundings.h"
#include "game/widgets/dialogs/store_dialogs.h"

namespace {

struct VictoryRewards_ClaimAttachedRewardRequest : BaseRequest {
    VictoryRewards_ClaimAttachedRewardRequest(int slotIndex, bool vip)
        : BaseRequest("VictoryRewards_ClaimAttachedReward") {
        SetEventAttribute("slotIndex", slotIndex);
        SetEventAttribute("vip", vip ? 1 : 0);
    }
};

void AddContents(const GachaAwarded& contents) {
    for (const auto& [currency, amount] : contents.currencies) {
        PlayerManager::Player().ApplyCurrencyDelta(currency, amount, PlayerData::CurrencyUpdateMode::Immediate);
    }
    for (const auto& unit : contents.units) RewardHelper::AwardUnit(unit.unitId, unit.count);
}

// False for a kind that the client doesn't know, and where nobody would see it: its contents are given without a show.
bool OpenVictoryChest(const RewardItem& chest, const std::optional<ToldHoldings>& toldBefore) {
    const GachaDefinition* const kind = GachaManager::GetDefinitionByType(chest.InstantGachaBoxId());
    const std::optional<GachaAwarded>& contents = chest.GachaAwarded();
    if (kind && contents && FrontEndPresence::Get().IsActive()) {
        CometScreenPayload payload(chest.InstantGachaBoxId(), kind->GetVisualDisplayId(), *contents, {}, !toldBefore);
        payload.ToldBefore = toldBefore;
        CometScreenPayload::ShowWithScreenManager(payload);
        return true;
    }
    if (contents && toldBefore) toldBefore->Give([&] { AddContents(*contents); });
    return false;
}

void ShowVictoryReward(const RewardItem& reward, const std::string& trackedResponseId) {
    DialogDefinition_RewardSuccess("STR_VICTORY_REWARDS_CLAIMED_DIALOG_TITLE",
                                   "STR_VICTORY_REWARDS_CLAIMED_DIALOG_SUBTITLE", {}, "STR_OK",
                                   std::make_shared<RewardItem>(reward), trackedResponseId)
        .EnqueueNow();
}

}  // namespace

int VictoryRewardsHelper::GetCountOfCompletedRewardsSlots() {
    const std::vector<VictoryRewardsSlot>& slots = PlayerManager::Player().VictoryRewardsSlots();
    return static_cast<int>(std::ranges::find_if_not(slots, &VictoryRewardsSlot::ProgressIsFull) - slots.begin());
}

bool VictoryRewardsHelper::PerformClientSideAttachedRewardClaim(const VictoryRewardClaim& claim,
                                                                const std::optional<ToldHoldings>& toldBefore) {
    bool opensChest = false;
    if (!claim.rewards.empty()) {
        const RewardItem& reward = claim.rewards.front();
        if (reward.InstantGachaBoxId().empty()) {
            ShowVictoryReward(reward, claim.trackedResponseId);
        } else {
            opensChest = OpenVictoryChest(reward, toldBefore);
        }
    }
    if (!toldBefore) return opensChest;
    toldBefore->Give([&] { RewardHelper::ProcessRewardItems(claim.rewards, true); });
    Messaging::Dispatch(Messages::OnVictoryChestResponseReceived);
    return opensChest;
}

void VictoryRewardsClaimAttachedRewardProvider::Describe(
    engine::TypeBuilder<VictoryRewardsClaimAttachedRewardProvider>& type) {
    type.Class<TrackedResponseFlowManager>("VictoryRewardsClaimAttachedRewardProvider");
}

bool VictoryRewardsClaimAttachedRewardProvider::Send(int slotIndex, bool vip, ClaimHandler callback) {
    const auto onEnded = [callback = std::move(callback)](bool success, const VictoryRewardClaim* claim,
                                                          const std::string& /*rawError*/,
                                                          const std::string& trackingId, const ToldHoldings& told) {
        if (success) TrackedResponsesProvider::Instance()->MarkTrackedResponseAsResolved(trackingId);
        bool opensChest = false;
        if (success && claim) {
            PlayerManager::Player().UpdateVictoryRewardsSlots(claim->slots);
            opensChest = VictoryRewardsHelper::PerformClientSideAttachedRewardClaim(*claim, told);
        }
        if (callback) callback(success, opensChest);
    };
    return StartPurchaseOrClaim(SpinnerAppearance::Imposing, s_defaultStrings,
                                VictoryRewards_ClaimAttachedRewardRequest(slotIndex, vip), ForClaimant(onEnded), true,
                                true, false, false);
}

bool VictoryRewardsClaimAttachedRewardProvider::HandleHomescreenTrackedResponseResolution(
    const VictoryRewardClaim& claim) {
    Ask({.title = "STR_GACHACLAIM_DELAYED_TITLE",
         .body = "STR_GACHACLAIM_DELAYED_BODY",
         .buttons = {Yes("STR_CONTINUE")}},
        [claim](bool) { VictoryRewardsHelper::PerformClientSideAttachedRewardClaim(claim, std::nullopt); });
    FetchRanksAgain();
    return true;
}
