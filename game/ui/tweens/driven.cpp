/*
 * Tweens without a clock of their own: the caller passes a progress value to SetBlend, and alpha,
 * position or scale is set from it at once. DrivenBlend limits the value to 0 to 1 for all of
 * them. A DrivenTweenerGroup hands one value on to the tweeners it holds, so a single call moves
 * them together.
 */
#include "game/ui/tweens/driven.h"

#include <algorithm>

#include "game/core/components/auto_component.h"
#include "game/core/utilities/extension_methods.h"
#include "game/ui/tweens/tweener_util.h"

namespace {

// Whoever drives may have divided by a width of 0: what is no number counts as the start.
template <class T>
T DrivenBlend(T start, T end, float value) {
    // The comparison is false for NaN, which therefore gives 0, as -0.2 does; 1.7 gives 1. From
    // 0.2 to 0.6, a value of 0.5 blends to 0.4.
    return TweenerUtil::LerpUnclamped(start, end, value > 0 ? std::min(value, 1.0f) : 0);
}

}  // namespace

void DrivenTweener::Describe(engine::TypeBuilder<DrivenTweener>& type) {
    type.Class<QM::CachedComponent>("DrivenTweener");
    type.Operation("SetBlend", &DrivenTweener::SetBlend);
}

void DrivenTweenAlpha::Describe(engine::TypeBuilder<DrivenTweenAlpha>& type) {
    type.Class<DrivenTweener>("DrivenTweenAlpha");
    ENGINE_FIELDS(m_image, m_canvasGroup, m_alphaStart, m_alphaEnd);
}

void DrivenTweenAlpha::OnEnabled() {
    m_image = GetComponent<engine::Graphic>();
    m_canvasGroup = GetComponent<engine::CanvasGroup>();
    // Agrees with SetBlend, which also keeps an image with an alpha of 0 disabled.
    if (m_image && m_image->GetColor().a == 0) m_image->SetEnabled(false);
}

void DrivenTweenAlpha::SetBlend(float normalizedValue) {
    const float alpha = DrivenBlend(m_alphaStart, m_alphaEnd, normalizedValue);
    // A canvas group takes precedence; the image's own colour and enabled state then stay
    // untouched.
    if (m_canvasGroup) return m_canvasGroup->SetAlpha(alpha);
    if (!m_image) return;
    QM::ExtensionMethods::SetAlpha(*m_image, alpha);
    // A fully transparent image needn't be drawn. It comes back with the first alpha above 0.
    m_image->SetEnabled(alpha > 0);
}

void DrivenTweenPosition::Describe(engine::TypeBuilder<DrivenTweenPosition>& type) {
    type.Class<DrivenTweener>("DrivenTweenPosition");
    ENGINE_FIELDS(m_startPosition, m_endPosition);
}

void DrivenTweenPosition::SetBlend(float normalizedValue) {
    // Relative to the parent, and replaces the whole position, so nothing else can move this
    // object along another axis in the meantime.
    transform().SetLocalPosition(DrivenBlend(m_startPosition, m_endPosition, normalizedValue));
}

void DrivenTweenScale::Describe(engine::TypeBuilder<DrivenTweenScale>& type) {
    type.Class<DrivenTweener>("DrivenTweenScale");
    ENGINE_FIELDS(m_scaleStart, m_scaleEnd);
}

void DrivenTweenScale::SetBlend(float normalizedValue) {
    transform().SetLocalScale(DrivenBlend(m_scaleStart, m_scaleEnd, normalizedValue));
}

void DrivenTweenerGroup::Describe(engine::TypeBuilder<DrivenTweenerGroup>& type) {
    type.Class<engine::Component>("DrivenTweenerGroup");
    // Wired by a search downwards instead of being listed as a field; OnCreated runs the setup.
    type.Wire("m_tweeners", &DrivenTweenerGroup::m_tweeners, engine::SearchDirection::Down, true);
    type.Operation("SetBlend", &DrivenTweenerGroup::SetBlend);
}

void DrivenTweenerGroup::OnCreated() {
    QM::AutoComponent::Setup(*this);
}

void DrivenTweenerGroup::SetBlend(float normalizedValue) {
    for (const auto& tweener : m_tweeners) {
        // An entry may have been destroyed since the setup.
        if (tweener) tweener->SetBlend(normalizedValue);
    }
}
