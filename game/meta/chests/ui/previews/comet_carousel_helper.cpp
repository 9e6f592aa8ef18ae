#include "game/meta/chests/ui/previews/comet_carousel_helper.h"

std::vector<std::string> CometCarouselHelper::GetOrderedUnitIds(const std::string& /*storeId*/) {
    return {};
}

std::string CometCarouselHelper::GetCarouselDescription(const std::string& /*storeId*/,
                                                        const RarityColors& /*rarityColors*/) {
    return {};
}

std::string CometCarouselHelper::GetCometDropDescription(const std::string& /*storeId*/,
                                                         const RarityColors& /*rarityColors*/) {
    return {};
}
