/*
 * Holds the names of bundles and atlases that code uses, and the helpers that derive one form of a
 * name from another. Each constant of BundleNames is called what BundleNameToVaraibleName makes of
 * its value, and it carries no variant, so it agrees with the entry in All() when the content has
 * that bundle.
 */
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>

// The bundles that code asks for by name.
struct BundleNames {
    static constexpr const char* UIGenericUI = "ui/generic_ui";
    static constexpr const char* UIRovorod = "ui/rovorod";
    static constexpr const char* UIGachaBoxes = "ui/gacha_boxes";
    static constexpr const char* CometScreen = "comet_screen";
    static constexpr const char* UnitsCards = "units/cards";
    static constexpr const char* UnitsMiniCards = "units/mini_cards";
    static constexpr const char* UnitsFtueBattle1Cards = "units/ftue_battle_1_cards";
    static constexpr const char* UnitsStatsContainers = "units/stats_containers";
    static constexpr const char* UnitsMetadata = "units/metadata";
    static constexpr const char* UnitsEmotes = "units/emotes";
    static constexpr const char* ShopGeneric = "shop/generic";
    static constexpr const char* ArenaTrainingLevel = "arena/training_level";
    static constexpr const char* ArenaTrainingLevelLoadingScreens = "arena/training_level_loading_screens";

    // Every bundle of the content, without its variant, by its variable name.
    static std::map<std::string, std::string> All();
};

struct BundleNameUtilities {
    static std::string BundleNameToVaraibleName(std::string_view bundleName);  // "ui/generic_ui.hd": "UIGenericUI"
    // Cuts at the first dot. Without one, find() gives npos and substr() keeps the whole name.
    static std::string WithoutVariant(std::string_view name) { return std::string(name.substr(0, name.find('.'))); }
    // The result has the form of a key in All(), not of a bundle's own name: tier 3 gives
    // "ShopTier3". The number isn't checked.
    static std::string GetShopBundleNameByPlayerTier(int tier_1based) {
        return "ShopTier" + std::to_string(tier_1based);
    }
    static bool FilesAreEqual_Hash(const std::filesystem::path& first, const std::filesystem::path& second);

    // Returned by value, so adding or removing entries in the result leaves the argument as it
    // was.
    template <class Map>
    static Map Clone(const Map& dictionary) {
        return dictionary;
    }
    // Uses the container's own comparison: both must hold equal keys with equal values.
    template <class Map>
    static bool IsSameAs(const Map& first, const Map& second) {
        return first == second;
    }
};

struct SpriteAtlasNames {
    static constexpr const char* AchivementIcons = "sa_achievement_icons";
    static constexpr const char* DeeplinkIcons = "sa_deeplink_icons";
};

struct SpriteAtlasUtilities {
    static std::string AtlasNameToVaraibleName(std::string atlasName);  // "sa_deeplink_icons": "DeeplinkIcons"
};
