/*
 * Adapts the tooltip's bounce to the direction it grows in, and passes target and delay on to a
 * spotlight. The authored motion is saved on creation and turned afresh at each layout, so
 * repeated showings don't add up.
 */
#include "game/ui/tooltips/layout_variants.h"

#include "game/ui/tweens/kinds/placement.h"

void UIToolTipLayout_Bouncing::Describe(engine::TypeBuilder<UIToolTipLayout_Bouncing>& type) {
    type.Class<UIToolTipLayout>("UIToolTipLayout_Bouncing");
    ENGINE_FIELDS(m_bounceTweenerOrNull);
}

void UIToolTipLayout_Bouncing::OnCreated() {
    if (m_bounceTweenerOrNull) m_initialBounceTweenMotion = m_bounceTweenerOrNull->m_movement;
}

void UIToolTipLayout_Bouncing::SetupAnchorsAndPositions() {
    UIToolTipLayout::SetupAnchorsAndPositions();
    if (!m_bounceTweenerOrNull || m_initialBounceTweenMotion == TweenPosition::no_new_value) return;
    const auto [x, y] = m_initialBounceTweenMotion;
    // Indexed by ExpansionTypes. An authored (0, 10) becomes (-10, 0) for left, (10, 0) for right,
    // stays as it is for up and becomes (0, -10) for down.
    const engine::Vec2 byExpansion[] = {{-y, x}, {y, x}, {x, y}, {x, -y}};
    m_bounceTweenerOrNull->m_movement = byExpansion[static_cast<int>(Expansion())];
}

void UIToolTipLayout_Spotlight::Describe(engine::TypeBuilder<UIToolTipLayout_Spotlight>& type) {
    type.Class<UIToolTipLayout_Bouncing>("UIToolTipLayout_Spotlight");
    ENGINE_FIELDS(m_spotlighter);
}

void UIToolTipLayout_Spotlight::SetTarget(engine::Ref<engine::RectTransform> target) {
    if (m_spotlighter) m_spotlighter->SetTargetRect(target);
}

void UIToolTipLayout_Spotlight::SetTweenDelay(float delay) {
    // The bubble and its spotlight get the same delay, so they start together.
    UIToolTipLayout_Bouncing::SetTweenDelay(delay);
    if (m_spotlighter) m_spotlighter->SetTweenDelay(delay);
}
