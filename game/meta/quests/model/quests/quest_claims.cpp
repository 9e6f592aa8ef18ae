/*
 * Carries out two dealings with the backend: claiming a completed quest and swapping an unfinished
 * one. A claim goes from StartClaim through the tracked flow of the base class to
 * OnPurchaseRequestCompleted and ApplyRewards, while a claim recovered on the home screen arrives
 * at HandleHomescreenTrackedResponseResolution instead. A reroll goes from SendFor to Apply. A
 * direct claim and a reroll both hand their new quests to QuestsProvider, and do so before the
 * caller's callback runs.
 */
#include "game/meta/quests/model/quests/quest_claims.h"

#include "game/audio/reactions/audio_director.h"
#include "game/meta/quests/model/quests/quests_provider.h"
#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/player/model/cards/inventory_provider.h"
#include "game/player/model/for_asker.h"
#include "game/player/model/player_messages.h"
#include "game/player/model/rewards/for_claimant.h"

void QuestClaimProvider::Describe(engine::TypeBuilder<QuestClaimProvider>& type) {
    type.Class<TrackedResponseFlowManager>("QuestClaimProvider");
}

Quests_ClaimCompletedQuestRequest::Quests_ClaimCompletedQuestRequest(const std::string& questId,
                                                                     const std::string& slot, int rewardId,
                                                                     bool claimAllRewards)
    : BaseRequest("Quests_ClaimCompletedQuest") {
    SetEventAttribute("questId", questId);
    SetEventAttribute("slot", slot);
    SetEventAttribute("rewardId", rewardId);
    SetEventAttribute("claimAllRewards", claimAllRewards);
}

bool QuestClaimProvider::StartClaim(const std::string& questId, const std::string& slot, int specficRewardBeingClaimed,
                                    bool claimAllRewards, bool isFixedQuest,
                                    std::function<void(bool success)> callback) {
    // Holds the flag and the callback by value and calls only a static method, so the answer can
    // come after StartClaim has returned without relying on its arguments. Rewards and quests are
    // in place before the callback runs, so the caller may read the new state from it.
    const auto onFinished = [isFixedQuest, callback = std::move(callback)](
                                bool success, const QuestClaim* claim, const std::string& /*rawError*/,
                                const std::string& trackingId, const ToldHoldings& told) {
        OnPurchaseRequestCompleted(success, claim, trackingId, told, isFixedQuest);
        if (callback) callback(success);
    };
    return StartPurchaseOrClaim(
        SpinnerAppearance::Imposing, s_defaultStrings,
        Quests_ClaimCompletedQuestRequest(questId, slot, specficRewardBeingClaimed, claimAllRewards),
        ForClaimant(onFinished),
        /*messageErrorsToPlayer=*/true, /*showBlockingSpinner=*/true,
        /*resendRequestIfPresumedMissedServer=*/false, /*blockAllInputWhilePending=*/false);
}

void QuestClaimProvider::OnPurchaseRequestCompleted(bool success, const QuestClaim* claim,
                                                    const std::string& trackingId, const ToldHoldings& told,
                                                    bool isFixedQuest) {
    // A success that brings no claim changes nothing here, yet the sound and the callback still
    // report success.
    if (success && claim) ApplyRewards(*claim, isFixedQuest, trackingId, told);
    AudioDirector::Instance()->PlayPurchaseCompleteAudio("no store id", success);
}

void QuestClaimProvider::ApplyRewards(const QuestClaim& claim, bool isFixedQuest, const std::string& purchaseTrackingId,
                                      const ToldHoldings& told) {
    // Resolved by its tracking id even when the claim holds neither rewards nor quests.
    TrackedResponsesProvider::Instance()->MarkTrackedResponseAsResolved(purchaseTrackingId);
    // The lambda refers to the claim without copying it, so it must run while the claim is alive.
    if (claim.claimedRewards) told.Give([&] { RewardHelper::ProcessRewardItems(*claim.claimedRewards, false); });
    // No list leaves the known quests alone, whereas an empty list is passed on as the new set.
    if (claim.quests) QuestsProvider::Instance()->SetUpdatedQuests(*claim.quests, isFixedQuest);
}

bool QuestClaimProvider::HandleHomescreenTrackedResponseResolution(const QuestClaim& claim) {
    // The quests are fetched afresh here, and the set inside the recovered claim is not used.
    QuestsProvider::Instance()->ForceRequestDailyQuests();
    if (claim.claimedRewards) ShowRecoveredRewards(*claim.claimedRewards, "STR_RECOVERED_REWARD_QUEST_TITLE");
    // True whenever a reward list came, even an empty one.
    return claim.claimedRewards.has_value();
}

// --- Another quest

const engine::EnumTable& EnumTableOf(Quests_RerollRequest::RerollRequestType) {
    // The request sends these names rather than the numbers, so renaming one changes what the
    // backend receives. The numbers must match the enum in the header.
    static constexpr engine::EnumMember members[] = {{"Advert", 1}, {"HardCurrency", 2}};
    static constexpr engine::EnumTable table{"Quests_RerollRequest.RerollRequestType", members};
    return table;
}

Quests_RerollRequest::Quests_RerollRequest(const std::string& questId, const std::string& slot,
                                           RerollRequestType rerollRequestType)
    : BaseRequest("Quests_Reroll") {
    SetEventAttribute("questId", questId);
    SetEventAttribute("slot", slot);
    SetEventAttribute("rerollRequestType", std::string(engine::EnumName(rerollRequestType)));
}

void Quests_RerollRequest::SendFor(const Quest& quest, RerollRequestType rerollRequestType,
                                   std::function<void(bool success)> callback) {
    const auto answered = [callback = std::move(callback)](const PlayerDataPtr& asker,
                                                           const services::BackendAnswer& answer) {
        // Without an asker the answer is neither read nor applied, nothing is fetched, and the
        // callback gets false even if the backend carried out the reroll.
        const std::optional<ReceivedReroll> reroll = asker ? ScriptDataOf<ReceivedReroll>(answer) : std::nullopt;
        if (reroll) {
            Apply(*reroll);
        } else if (asker) {
            PlayerInventoryProvider::FetchAgain();  // it may have been carried out
        }
        if (callback) callback(reroll.has_value());
    };
    GSRequestTracker::Send(Quests_RerollRequest(quest.questId, quest.slot, rerollRequestType), ForAsker(answered));
}

void Quests_RerollRequest::Apply(const ReceivedReroll& reroll) {
    const auto quests = QuestsProvider::Instance();
    // An empty list is taken as no news, so the current quests stay instead of being wiped. The
    // count of rerolls is set either way.
    if (!reroll.quests.empty()) quests->SetUpdatedQuests(reroll.quests, false);
    quests->SetRerolls(reroll.rerolls);
    if (!reroll.currencies) return;
    // The balances go in before the message, so that listeners who read them on the refresh see
    // the new ones. An answer without balances sends no message.
    PlayerManager::Player().UpdateCurrencies(*reroll.currencies);
    Messaging::Dispatch(Messages::OnPlayerDataRefreshed);
}
