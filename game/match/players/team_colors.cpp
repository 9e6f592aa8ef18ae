#include "game/match/players/team_colors.h"

#include <algorithm>

const engine::EnumTable& EnumTableOf(HitFXPriority) {
    static constexpr engine::EnumMember members[] = {{"Low", 1}, {"Medium", 2}, {"High", 3}};
    static constexpr engine::EnumTable table{"HitFXPriority", members};
    return table;
}

void TeamColors::HitFlashStyle::Describe(engine::TypeBuilder<HitFlashStyle>& type) {
    type.Record("HitFlashStyle");
    type.Field("m_hitFxStyle", &HitFlashStyle::m_hitFxStyle);
    type.Field("m_hitFxPriority", &HitFlashStyle::m_hitFxPriority);
    type.Field("m_hitFlashDuration", &HitFlashStyle::m_hitFlashDuration);
    type.Field("m_hitFlashColor", &HitFlashStyle::m_hitFlashColor);
    type.Field("m_hitFlashCurve", &HitFlashStyle::m_hitFlashCurve);
}

void TeamColors::Describe(engine::TypeBuilder<TeamColors>& type) {
    type.Class<engine::Asset>("TeamColors");
    type.Field("m_textColor", &TeamColors::m_textColor);
    type.Field("m_healthBarColor", &TeamColors::m_healthBarColor);
    type.Field("m_healthBarColor_Alt", &TeamColors::m_healthBarColor_Alt);
    type.Field("m_healthBarDecayColor", &TeamColors::m_healthBarDecayColor);
    type.Field("m_healthBarFillSprite", &TeamColors::m_healthBarFillSprite);
    type.Field("m_sharedMaterial", &TeamColors::m_sharedMaterial);
    type.Field("m_hitFlashStyles", &TeamColors::m_hitFlashStyles);
}

const TeamColors::HitFlashStyle* TeamColors::GetHitFlashStyle(HitFXStyle style) const {
    const auto found = std::find_if(m_hitFlashStyles.begin(), m_hitFlashStyles.end(),
                                    [=](const HitFlashStyle& flash) { return flash.m_hitFxStyle == style; });
    return found == m_hitFlashStyles.end() ? nullptr : &*found;
}
