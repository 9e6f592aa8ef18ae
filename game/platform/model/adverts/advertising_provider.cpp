#include "game/platform/model/adverts/advertising_provider.h"

void AdvertisingProvider::Describe(engine::TypeBuilder<AdvertisingProvider>& type) {
    type.Class<Provider>("AdvertisingProvider");
}

bool AdvertisingProvider::IsAdReady(const std::string& /*placementId*/) const {
    return false;
}
bool AdvertisingProvider::ShowAdvert(const std::string& /*placementId*/, std::function<void(ShowResult)> /*callback*/) {
    return false;
}
