/*
 * Buys a daily deal from the server and settles the answer. StartPurchase sends the request; on
 * success the cost and rewards go through ToldHoldings, the purchase is shown, the deal is marked
 * as bought, and last the caller's callback runs. A purchase that is resolved on the home screen
 * takes another path: it is only shown, and the inventory is fetched again instead of being
 * changed here.
 */
#include "game/meta/store/model/deals/deal_purchases.h"

#include "game/audio/reactions/audio_director.h"
#include "game/meta/store/model/deals/daily_deals_provider.h"
#include "game/meta/store/model/dialogs.h"
#include "game/player/model/cards/inventory_provider.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/rewards/for_claimant.h"

namespace {

struct DailyDeals_PurchaseDealRequest : BaseRequest {
    // Without a price the server gets an empty currency code and an amount of 0.
    DailyDeals_PurchaseDealRequest(const std::string& unitId, const UICostPtr& price)
        : BaseRequest("DailyDeals_PurchaseDeal") {
        SetEventAttribute("unitId", unitId);
        SetEventAttribute("currencyCode",
                          price ? CurrencyHelper::GetStringFromCurrencyType(price->CurrencyType()) : std::string());
        SetEventAttribute("currencyAmount", price ? price->CurrencyAmount().value_or(0) : std::int64_t{0});
    }
};

void Apply(const DealPurchase& purchase) {
    if (purchase.costPaid)
        PlayerManager::Player().ApplyCurrencyDelta(purchase.costPaid->CurrencyName(), -purchase.costPaid->Amount());
    RewardHelper::ProcessRewardItems(purchase.rewards, false);
}

// One without cards has no dialog: the player sees his balance change.
void Show(const DealPurchase& purchase, const std::string& trackingId) {
    // The first reward alone decides, and it is the one the dialog shows. With no dialog to close,
    // the tracked response has to be closed here.
    if (purchase.rewards.empty() || purchase.rewards.front().UnitId().empty())
        return OnClosePurchaseSuccessDialog(trackingId);
    DialogDefinition_PurchaseSuccess_DailyDeal(purchase.rewards.front(), trackingId).EnqueueNow();
}

}  // namespace

void DailyDealsPurchaseProvider::Describe(engine::TypeBuilder<DailyDealsPurchaseProvider>& type) {
    type.Class<TrackedResponseFlowManager>("DailyDealsPurchaseProvider");
}

bool DailyDealsPurchaseProvider::StartPurchase(const std::string& unitId, const UICostPtr& priceToPay,
                                               std::function<void(bool success)> callback) {
    // Captures by copy, because the answer comes after StartPurchase has returned.
    const auto onEnded = [=](bool success, const DealPurchase* purchase, const std::string& /*rawError*/,
                             const std::string& trackingId, const ToldHoldings& told) {
        if (success && purchase) {
            told.Give([&] { Apply(*purchase); });
            Show(*purchase, trackingId);
        }
        // Needs no purchase data, so a success without it still marks the deal.
        if (success && DailyDealsProvider::HasInstance()) DailyDealsProvider::Instance()->MarkDealAsPurchased(unitId);
        if (told.IsPlayerThere()) AudioDirector::Instance()->PlayPurchaseCompleteAudio("no store id", success);
        if (callback) callback(success);
    };
    return StartPurchaseOrClaim(SpinnerAppearance::Imposing, s_defaultStrings,
                                DailyDeals_PurchaseDealRequest(unitId, priceToPay), ForClaimant(onEnded), true, true,
                                false, false);
}

bool DailyDealsPurchaseProvider::HandleHomescreenTrackedResponseResolution(const DealPurchase& purchase) {
    // The empty id makes OnClosePurchaseSuccessDialog do nothing when the dialog closes.
    Show(purchase, {});
    PlayerInventoryProvider::FetchAgain();
    return true;
}
