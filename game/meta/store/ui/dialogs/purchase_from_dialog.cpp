#include "game/meta/store/ui/dialogs/purchase_from_dialog.h"

#include <utility>

#include "game/meta/store/model/purchases/purchase_provider.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/widgets/currency/currency_assets.h"

void ShowPrice(UIButton_Cor_New& button, const UICostPtr& cost) {
    if (!cost) return;
    button.SetStyle(CurrencyAssets::GetAssets(cost->CurrencyType()).ButtonStyle);
    button.SetTextManual(cost->PreferredPrice(), cost->FallbackPrice());
}

PurchaseStart BuyFromDialog(const DialogInstancePtr& dialog, const StoreItem& item, const UICostPtr& cost,
                            const std::string& offerId, std::function<void()> onEnded) {
    // The player may have closed the dialog by then, and look at another one.
    auto onCompleted = [dialog, onEnded = std::move(onEnded)](bool /*succeeded*/) {
        if (onEnded) onEnded();
        dialog->CloseNow();
    };
    bool topupShown = false;
    if (PurchaseProvider::Instance()->StartPurchase(item.StoreId(), cost, offerId, std::move(onCompleted), topupShown))
        return PurchaseStart::Started;
    if (!topupShown) return PurchaseStart::Refused;
    UIDialogManager::Instance()->EnqueueDialog_FromDef(*dialog->BaseDefinition(), {}, DialogQueuePosition::BehindNext);
    dialog->CloseNow();
    return PurchaseStart::TopupShown;
}
