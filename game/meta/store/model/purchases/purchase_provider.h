#pragma once

#include <functional>
#include <string>

#include "game/core/services/provider.h"
#include "game/meta/store/model/purchases/bought_good.h"
#include "game/online/providers/online_surroundings.h"
#include "game/widgets/currency/cost.h"

// Buys what the store sells, one thing at a time, and shows what came of it.
class PurchaseProvider : public QM::Provider<PurchaseProvider>, public Purchases {
public:
    static void Describe(engine::TypeBuilder<PurchaseProvider>& type);
    using PurchaseCallback = std::function<void(bool success)>;

    // True: the request was sent, and the callback runs once, later. False: refused, and it never runs; `topupShown`
    // tells that the player was short, and was shown where to get more. Without a cost it is the item's own.
    bool StartPurchase(const std::string& storeId, const UICostPtr& cost, const std::string& offerId,
                       PurchaseCallback onPurchaseComplete, bool& topupShown);
    bool StartPurchase(const std::string& storeId, const UICostPtr& cost, const std::string& offerId,
                       PurchaseCallback onPurchaseComplete) {
        bool topupShown = false;
        return StartPurchase(storeId, cost, offerId, std::move(onPurchaseComplete), topupShown);
    }
    bool StartPurchase(const std::string& storeId, PurchaseCallback onPurchaseComplete) {
        return StartPurchase(storeId, nullptr, {}, std::move(onPurchaseComplete));
    }

    bool IsPurchaseInProgress() const override { return !m_storeIdBeingPurchased.empty(); }
    bool ReplayPurchaseResultAfterReboot(const BuyVirtualGoodResponseIntercepted& response);
    void StartResolutionProcess();  // asks the server what became of a purchase whose answer was lost

    // --- For those below the store, who keep its records as they came
    void AddOrUpdateVirtualGoods(const Catalogue& catalogue) override;
    bool IsAGachaTypeResult(const services::Json& result) const override;
    bool ReplayPurchaseResultAfterReboot(const services::Json& response) override;

    bool ShouldRun() const override { return true; }
    void BeginPerformOperation() override {}
    void PerformOperation() override {}
    void EndPerformOperation() override {}
    void OnCreated() override;
    void OnDestroyed() override;

private:
    std::string m_storeIdBeingPurchased;
};
