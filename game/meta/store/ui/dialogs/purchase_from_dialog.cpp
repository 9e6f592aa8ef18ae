/*
 * Starts a purchase for a dialog and sums up the outcome in a PurchaseStart. Store items and daily
 * deals go to different providers, but a player who is short ends up in ComeBackAfterTopup either
 * way. A purchase that starts closes the dialog from its completion callback. On Refused the
 * dialog is left open, and the caller decides what becomes of it.
 */
#include "game/meta/store/ui/dialogs/purchase_from_dialog.h"

#include <utility>

#include "game/meta/store/model/deals/deal_purchases.h"
#include "game/meta/store/model/purchases/purchase_provider.h"
#include "game/meta/store/model/purchases/virtual_currency_topup_checker.h"
#include "game/ui/dialogs/dialog_manager.h"

namespace {

PurchaseStart ComeBackAfterTopup(const DialogInstancePtr& dialog) {
    // Queued from the definition before the close, and BehindNext to leave the first place to the
    // top-up.
    UIDialogManager::Instance()->EnqueueDialog_FromDef(*dialog->BaseDefinition(), {}, DialogQueuePosition::BehindNext);
    dialog->CloseNow();
    return PurchaseStart::TopupShown;
}

}  // namespace

PurchaseStart BuyFromDialog(const DialogInstancePtr& dialog, const StoreItem& item, const UICostPtr& cost,
                            const std::string& offerId, std::function<void()> onEnded) {
    // The player may have closed the dialog by then, and look at another one.
    auto onCompleted = [dialog, onEnded = std::move(onEnded)](bool /*succeeded*/) {
        // Runs while the dialog is still open. The check is needed because calling an empty
        // std::function throws.
        if (onEnded) onEnded();
        dialog->CloseNow();
    };
    // Tells two failures apart: if StartPurchase returns false and this is still false, the answer
    // is Refused.
    bool topupShown = false;
    if (PurchaseProvider::Instance()->StartPurchase(item.StoreId(), cost, offerId, std::move(onCompleted), topupShown))
        return PurchaseStart::Started;
    return topupShown ? ComeBackAfterTopup(dialog) : PurchaseStart::Refused;
}

PurchaseStart BuyDealFromDialog(const DialogInstancePtr& dialog, const std::string& unitId, const UICostPtr& cost) {
    if (!cost || !cost->CurrencyAmount()) return PurchaseStart::Refused;
    if (VirtualCurrencyTopupChecker::DisplayTopupIfNeeded(cost->CurrencyType(), *cost->CurrencyAmount(), false))
        return ComeBackAfterTopup(dialog);
    const auto onEnded = [dialog](bool /*succeeded*/) { dialog->CloseNow(); };
    return DailyDealsPurchaseProvider::Instance()->StartPurchase(unitId, cost, onEnded) ? PurchaseStart::Started
                                                                                        : PurchaseStart::Refused;
}
