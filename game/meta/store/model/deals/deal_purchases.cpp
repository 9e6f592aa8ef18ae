#include "game/meta/store/model/deals/deal_purchases.h"

void DailyDealsPurchaseProvider::Describe(engine::TypeBuilder<DailyDealsPurchaseProvider>& type) {
    type.Class<TrackedResponseFlowManager>("DailyDealsPurchaseProvider");
}

bool DailyDealsPurchaseProvider::StartPurchase(const std::string& /*unitId*/, const UICostPtr& /*priceToPay*/,
                                               std::function<void(bool success)> /*callback*/) {
    return false;
}

bool DailyDealsPurchaseProvider::HandleHomescreenTrackedResponseResolution(const DealPurchase& /*purchase*/) {
    return false;
}
