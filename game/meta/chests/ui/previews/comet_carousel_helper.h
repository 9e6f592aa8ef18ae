#pragma once

#include <string>
#include <vector>

#include "game/meta/store/model/catalogue/store_item.h"
#include "game/widgets/display/rarity/rarity_colors.h"

// What a chest that the store sells shows of itself: the best cards it can give, and a line about the best drop. All of
// it is empty for an unknown item.
class CometCarouselHelper {
public:
    static constexpr int c_maxCarouselLength = 6;

    static std::vector<std::string> GetOrderedUnitIds(const std::string& storeId);  // or names of UnitStackType
    static std::string GetCarouselDescription(const std::string& storeId, const RarityColors& rarityColors);
    static std::string GetCometDropDescription(const std::string& storeId, const RarityColors& rarityColors);

    // Of an item that the caller has.
    static std::vector<std::string> GetOrderedUnitIds(const StoreItem& item);
    static std::string GetCarouselDescription(const StoreItem& item, const RarityColors& rarityColors);
    static std::string GetCometDropDescription(const StoreItem& item);
};
