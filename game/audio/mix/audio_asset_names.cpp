/*
 * Turns asset names into tree paths by cutting fixed lengths off the ends and making slashes of
 * the underscores that remain. The formatters differ only in the length they pass: four cut a
 * suffix, the one for button types a prefix.
 */
#include "game/audio/mix/audio_asset_names.h"

#include <algorithm>

#include "game/audio/playback/ui_audio_type.h"

std::string AudioAssetTreeName(std::string_view name, std::size_t prefixLength, std::size_t suffixLength) {
    // Sizes are unsigned, so the subtraction below would wrap for a shorter name; such a name
    // gives an empty path.
    if (name.size() < prefixLength + suffixLength) return {};
    // "Battle_1_musicStore" has 19 letters and its suffix 11, which leaves the 8 of "Battle_1".
    std::string tree(name.substr(prefixLength, name.size() - prefixLength - suffixLength));
    std::ranges::replace(tree, '_', '/');
    return tree;
}

std::string AudioControllerNameFormatter::Format(std::string_view name) {
    return AudioAssetTreeName(name, 0, c_audioControllerSuffix.size());
}

std::string MusicStoreNameFormatter::Format(std::string_view name) {
    return AudioAssetTreeName(name, 0, c_musicStoreAssetSuffix.size());
}

std::string MusicLayerNameFormatter::Format(std::string_view name) {
    return AudioAssetTreeName(name, 0, std::string_view("_MusicLayer").size());
}

std::string AnimAudioArrayDataNameFormatter::Format(std::string_view name) {
    return AudioAssetTreeName(name, 0, std::string_view("_AnimAudioArrayData").size());
}

std::string UIButtonAudioTypeNameFormatter::Format(std::string_view name) {
    return AudioAssetTreeName(name, UIButtonAudioType::c_buttonAudioTypePrefix.size(), 0);
}
