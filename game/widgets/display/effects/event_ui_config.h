#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/types/gradient.h"
#include "game/online/requests/record.h"

// The theme of a timed event: what its screens show in each of their slots. It comes from the server; what is missing
// or makes no sense is white, or nothing.
struct GenericEventUIConfig {
    struct GradientKeyData {
        void Fields(RecordFields& field) { field("time", time)("color", color); }

        float time = 0;
        std::string color;
    };
    void Fields(RecordFields& field) {
        field("textures", textures)("strings", strings)("colors", colors);
        field("gradientColors", gradientColors)("specialEffects", specialEffects);
    }

    engine::Color GetColor(const std::string& key) const;
    engine::Gradient GetGradientData(const std::string& key) const;
    std::string GetTexturePath(const std::string& key) const;  // empty for a slot without a picture
    std::string GetString(const std::string& key) const;       // in the player's language
    bool IsSpecialEffectEnabled(const std::string& key) const;
    // "#FF8000", "F80" and both with alpha. Anything else is white.
    static engine::Color32 HexToColor(std::string_view hex) { return TryReadColor(hex).value_or(engine::Color32()); }
    static std::optional<engine::Color32> TryReadColor(std::string_view hex);

    std::map<std::string, std::string> textures, strings, colors;
    std::map<std::string, std::vector<GradientKeyData>> gradientColors;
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
