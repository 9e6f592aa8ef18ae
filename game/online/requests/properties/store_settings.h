/*
 * Holds settings for the currency popups, promo codes and adverts. The records nest: soft and hard
 * share one popup type, and adverts keep their limits in a map by placement. Apart from the
 * multiplier lookup there is no logic, so limits and flags take effect only where other code
 * applies them.
 */
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "game/online/requests/record.h"

struct CurrencyPopup {
    void Fields(RecordFields& field) {
        field("titleLocId", titleLocId);
        field("descLocId", descLocId);
        field("storeIds", storeIds);
        field("filterableStoreIds", filterableStoreIds);
    }

    std::string titleLocId;
    std::string descLocId;
    std::vector<std::string> storeIds;
    std::vector<std::string> filterableStoreIds;
};

struct CurrencyPopupContents {
    void Fields(RecordFields& field) {
        field("soft", soft);
        field("hard", hard);
    }

    CurrencyPopup soft;
    CurrencyPopup hard;
};

// Takes in nothing of its section, so a change of the section's content has no effect here.
struct Store {
    void Fields(RecordFields& /*field*/) {}
};

struct PromoCodes {
    void Fields(RecordFields& field) {
        field("showButtonInUI", showButtonInUI);
        field("forceAlphaNumeric", forceAlphaNumeric);
        field("forceNumeric", forceNumeric);
        field("characterLimit", characterLimit);
    }

    bool showButtonInUI = false;
    // The two flags are independent here; nothing stops both from being set.
    bool forceAlphaNumeric = false;
    bool forceNumeric = false;
    int characterLimit = 100;
};

struct AdvertSettings {
    struct PlacementSettings {
        void Fields(RecordFields& field) {
            field("cappingLimit", cappingLimit);
            field("isCappingDaily", isCappingDaily);
            field("cappingSecondsTimeInterval", cappingSecondsTimeInterval);
            field("pacingLimit", pacingLimit);
            field("pacingSecondsTimeInterval", pacingSecondsTimeInterval);
        }

        int cappingLimit = 0;
        bool isCappingDaily = false;
        int cappingSecondsTimeInterval = 0;
        int pacingLimit = 0;
        // 64 bits, unlike the capping interval, which RecordFields refuses above 2147483647.
        std::int64_t pacingSecondsTimeInterval = 0;
    };
    void Fields(RecordFields& field) {
        field("placementSettings", placementSettings);
        field("periodicMultiplierSettings", periodicMultiplierSettings);
    }
    // Of the reward with that key; -1 for one that adverts don't multiply.
    int GetMultiplierAmount(const std::string& key) const {
        // find adds no entry, which the [] of a map would do, and works on a const object.
        const auto found = periodicMultiplierSettings.find(key);
        return found != periodicMultiplierSettings.end() ? found->second : -1;
    }

    std::map<std::string, PlacementSettings> placementSettings;
    std::map<std::string, int> periodicMultiplierSettings;
};
