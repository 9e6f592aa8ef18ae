#include "game/match/players/team_colors.h"

#include <algorithm>

const engine::EnumTable& EnumTableOf(HitFXPriority) {
    static constexpr engine::EnumMember members[] = {{"Low", 1}, {"Medium", 2}, {"High", 3}};
    static constexpr engine::EnumTable table{"HitFXPriority", members};
    return table;
}

void TeamColors::HitFlashStyle::Describe(engine::TypeBuilder<HitFlashStyle>& type) {
    type.Record("HitFlashStyle");
    ENGINE_FIELDS(m_hitFxStyle, m_hitFxPriority, m_hitFlashDuration, m_hitFlashColor, m_hitFlashCurve);
}

void TeamColors::Describe(engine::TypeBuilder<TeamColors>& type) {
    type.Class<engine::Asset>("TeamColors");
    ENGINE_FIELDS(m_textColor, m_healthBarColor, m_healthBarColor_Alt, m_healthBarDecayColor, m_healthBarFillSprite,
                  m_sharedMaterial, m_hitFlashStyles);
}

const TeamColors::HitFlashStyle* TeamColors::GetHitFlashStyle(HitFXStyle style) const {
    const auto found = std::find_if(m_hitFlashStyles.begin(), m_hitFlashStyles.end(),
                                    [=](const HitFlashStyle& flash) { return flash.m_hitFxStyle == style; });
    return found == m_hitFlashStyles.end() ? nullptr : &*found;
}
