#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/online/requests/record.h"
#include "services/json.h"

// The theme of a timed event.
struct GenericEventUIConfig {
    void Fields(RecordFields& field) {
        field("textures", textures)("strings", strings)("colors", colors);
        field("gradientColors", gradientColors)("specialEffects", specialEffects);
    }

    std::map<std::string, std::string> textures, strings, colors;
    std::map<std::string, std::vector<services::Json>> gradientColors;  // the keys of each, as they came
    std::map<std::string, bool> specialEffects;
};

struct BannerEventUIConfig {
    void Fields(RecordFields& field) { field("bannerId", bannerId); }

    std::string bannerId;
};

// How a timed event is shown: "uiConfig" in the server's summary of it.
struct UIConfig {
    void Fields(RecordFields& field) {
        field("type", type)("genericConfig", genericConfig)("bannerConfig", bannerConfig);
        field("hideUntilActive", hideUntilActive);
    }

    std::string type;  // "Unknown", "Generic" or "Banner", in any letter case
    std::optional<GenericEventUIConfig> genericConfig;
    std::optional<BannerEventUIConfig> bannerConfig;
    bool hideUntilActive = false;
};
