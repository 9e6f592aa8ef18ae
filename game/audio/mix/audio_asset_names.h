#pragma once

#include <string>
#include <string_view>

// How audio assets are named, and how tools list them as a tree: "Battle_1_musicStore" is "Battle/1".
inline constexpr std::string_view c_audioControllerSuffix = "_audioController";
inline constexpr std::string_view c_musicStoreAssetSuffix = "_musicStore";

// Cuts that many letters off both ends, whatever they are.
std::string AudioAssetTreeName(std::string_view name, std::size_t prefixLength, std::size_t suffixLength);

struct AudioControllerNameFormatter {
    static std::string Format(std::string_view name);
};
struct MusicStoreNameFormatter {
    static std::string Format(std::string_view name);
};
struct MusicLayerNameFormatter {
    static std::string Format(std::string_view name);
};
struct AnimAudioArrayDataNameFormatter {
    static std::string Format(std::string_view name);
};
struct UIButtonAudioTypeNameFormatter {
    static std::string Format(std::string_view name);
};
