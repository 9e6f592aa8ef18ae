#pragma once

#include "engine/types/enum_table.h"
#include "game/platform/social_platform.h"

// For the stored fields of whoever names platforms in content.
inline const engine::EnumTable& EnumTableOf(SocialPlatform) {
    static constexpr engine::EnumMember members[] = {
        {"SELF", 0}, {"NATIVE", 1}, {"FACEBOOK", 2}, {"OCULUS", 3}, {"NONE", 4}};
    static constexpr engine::EnumTable table{"SocialPlatform", members};
    return table;
}
