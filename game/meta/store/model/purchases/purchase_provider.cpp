#include "game/meta/store/model/purchases/purchase_provider.h"

void PurchaseProvider::Describe(engine::TypeBuilder<PurchaseProvider>& type) {
    type.Class<Provider>("PurchaseProvider");
}

void PurchaseProvider::OnCreated() {
    Provider::OnCreated();
    Purchases::Set(this);
}

void PurchaseProvider::OnDestroyed() {
    if (&Purchases::Get() == this) Purchases::Set(nullptr);
    Provider::OnDestroyed();
}

bool PurchaseProvider::StartPurchase(const std::string& /*storeId*/, const UICostPtr& /*cost*/,
                                     const std::string& /*offerId*/, PurchaseCallback /*onPurchaseComplete*/,
                                     bool& topupShown) {
    topupShown = false;
    return false;
}
bool PurchaseProvider::ReplayPurchaseResultAfterReboot(const BuyVirtualGoodResponseIntercepted& /*response*/) {
    return false;
}
void PurchaseProvider::StartResolutionProcess() {}

void PurchaseProvider::AddOrUpdateVirtualGoods(const Catalogue& /*catalogue*/) {}
bool PurchaseProvider::IsAGachaTypeResult(const services::Json& /*result*/) const {
    return false;
}
bool PurchaseProvider::ReplayPurchaseResultAfterReboot(const services::Json& /*response*/) {
    return false;
}
