/*
 * Checks the price, then either offers a top-up or starts the purchase and holds the spinner until
 * it ends. An early return never calls onComplete.
 */
#include "game/meta/store/ui/tiles/instant_purchase.h"

#include "game/audio/reactions/audio_director.h"
#include "game/meta/store/model/purchases/purchase_provider.h"
#include "game/meta/store/model/purchases/virtual_currency_topup_checker.h"
#include "game/online/session/blocking_spinner.h"

void StartInstantPurchase(const StoreItem& item, const UICostPtr& cost, const std::string& offerInstanceId,
                          std::function<void(bool success)> onComplete) {
    if (!cost || !cost->CurrencyAmount()) return;
    if (!cost->PlayerCanAffordThis())
        return void(
            VirtualCurrencyTopupChecker::DisplayTopupIfNeeded(cost->CurrencyType(), *cost->CurrencyAmount(), false));

    // Shared, because the callback needs the spinner after this function has returned. For the
    // same reason the callback captures copies, the store id among them.
    const auto waiting = std::make_shared<BlockingSpinner>();
    const auto end = [=, storeId = item.StoreId()](bool success) {
        if (AudioDirector* const audio = AudioDirector::Instance()) audio->PlayPurchaseCompleteAudio(storeId, success);
        waiting->Clear();
        if (onComplete) onComplete(success);
    };
    // The spinner shows only if the purchase really started.
    if (PurchaseProvider::Instance()->StartPurchase(item.StoreId(), cost, offerInstanceId, end))
        waiting->Show("STR_STORE_PURCHASE_INPROGRESS_TITLE");
}
