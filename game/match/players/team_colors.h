#pragma once

#include <vector>

#include "engine/content/content.h"
#include "engine/shown/materials/material.h"
#include "engine/shown/motion/curve.h"
#include "game/units/attacks/attack_info.h"

enum class HitFXPriority { Low = 1, Medium, High };
const engine::EnumTable& EnumTableOf(HitFXPriority);

// The colours of one side: of its texts, health bars, and of the flash when one of its units is hit.
class TeamColors : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<TeamColors>& type);

    struct HitFlashStyle {
        static void Describe(engine::TypeBuilder<HitFlashStyle>& type);
        HitFXStyle m_hitFxStyle = HitFXStyle::None;
        HitFXPriority m_hitFxPriority = HitFXPriority::Low;
        float m_hitFlashDuration = 0;  // seconds
        engine::Color m_hitFlashColor;
        engine::Curve m_hitFlashCurve;  // how strong, over the flash's time from 0 to 1
    };

    const HitFlashStyle* GetHitFlashStyle(HitFXStyle style) const;  // none when the side has no such flash

    engine::Color m_textColor;
    engine::Color m_healthBarColor;
    engine::Color m_healthBarColor_Alt;
    engine::Color m_healthBarDecayColor;  // of health just lost
    engine::Ref<engine::Asset> m_healthBarFillSprite;
    engine::Ref<engine::Material> m_sharedMaterial;
    std::vector<HitFlashStyle> m_hitFlashStyles;
};
