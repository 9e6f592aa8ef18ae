#pragma once

#include <string_view>

#include "engine/content/content.h"
#include "engine/types/enum_table.h"
#include "game/audio/playback/audio_id.h"

// The standard sounds of the interface. A member's name is its sound id.
enum class UIAudioType { UI_Click, UI_Select, UI_Back, UI_Proceed, UI_Error, UI_Dud };

inline const engine::EnumTable& EnumTableOf(UIAudioType) {
    static constexpr engine::EnumMember members[] = {{"UI_Click", 0},   {"UI_Select", 1}, {"UI_Back", 2},
                                                     {"UI_Proceed", 3}, {"UI_Error", 4},  {"UI_Dud", 5}};
    static constexpr engine::EnumTable table{"UIAudioType", members};
    return table;
}

// What a kind of button sounds like when it is clicked.
class UIButtonAudioType : public engine::Asset {
public:
    static constexpr std::string_view c_buttonAudioTypePrefix = "ButtonAudioType_";

    static void Describe(engine::TypeBuilder<UIButtonAudioType>& type) {
        type.Class<engine::Asset>("UIButtonAudioType");
        ENGINE_FIELDS(AudioID_Enabled, AudioID_Disabled);
    }

    AudioID AudioID_Enabled;
    AudioID AudioID_Disabled;
};
