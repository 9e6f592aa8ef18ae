#include "game/ui/tweens/driven.h"

#include <algorithm>

#include "game/core/components/auto_component.h"
#include "game/core/utilities/extension_methods.h"
#include "game/ui/tweens/tweener_util.h"

namespace {

// Whoever drives may have divided by a width of 0: what is no number counts as the start.
template <class T>
T DrivenBlend(T start, T end, float value) {
    return TweenerUtil::LerpUnclamped(start, end, value > 0 ? std::min(value, 1.0f) : 0);
}

}  // namespace

void DrivenTweener::Describe(engine::TypeBuilder<DrivenTweener>& type) {
    type.Class<QM::CachedComponent>("DrivenTweener");
    type.Operation("SetBlend", &DrivenTweener::SetBlend);
}

void DrivenTweenAlpha::Describe(engine::TypeBuilder<DrivenTweenAlpha>& type) {
    type.Class<DrivenTweener>("DrivenTweenAlpha");
    type.Field("m_image", &DrivenTweenAlpha::m_image);
    type.Field("m_canvasGroup", &DrivenTweenAlpha::m_canvasGroup);
    type.Field("m_alphaStart", &DrivenTweenAlpha::m_alphaStart);
    type.Field("m_alphaEnd", &DrivenTweenAlpha::m_alphaEnd);
}

void DrivenTweenAlpha::OnEnabled() {
    m_image = GetComponent<engine::Graphic>();
    m_canvasGroup = GetComponent<engine::CanvasGroup>();
    if (m_image && m_image->GetColor().a == 0) m_image->SetEnabled(false);
}

void DrivenTweenAlpha::SetBlend(float normalizedValue) {
    const float alpha = DrivenBlend(m_alphaStart, m_alphaEnd, normalizedValue);
    if (m_canvasGroup) return m_canvasGroup->SetAlpha(alpha);
    if (!m_image) return;
    QM::ExtensionMethods::SetAlpha(*m_image, alpha);
    m_image->SetEnabled(alpha > 0);
}

void DrivenTweenPosition::Describe(engine::TypeBuilder<DrivenTweenPosition>& type) {
    type.Class<DrivenTweener>("DrivenTweenPosition");
    type.Field("m_startPosition", &DrivenTweenPosition::m_startPosition);
    type.Field("m_endPosition", &DrivenTweenPosition::m_endPosition);
}

void DrivenTweenPosition::SetBlend(float normalizedValue) {
    transform().SetLocalPosition(DrivenBlend(m_startPosition, m_endPosition, normalizedValue));
}

void DrivenTweenScale::Describe(engine::TypeBuilder<DrivenTweenScale>& type) {
    type.Class<DrivenTweener>("DrivenTweenScale");
    type.Field("m_scaleStart", &DrivenTweenScale::m_scaleStart);
    type.Field("m_scaleEnd", &DrivenTweenScale::m_scaleEnd);
}

void DrivenTweenScale::SetBlend(float normalizedValue) {
    transform().SetLocalScale(DrivenBlend(m_scaleStart, m_scaleEnd, normalizedValue));
}

void DrivenTweenerGroup::Describe(engine::TypeBuilder<DrivenTweenerGroup>& type) {
    type.Class<engine::Component>("DrivenTweenerGroup");
    type.Wire("m_tweeners", &DrivenTweenerGroup::m_tweeners, engine::SearchDirection::Down, true);
    type.Operation("SetBlend", &DrivenTweenerGroup::SetBlend);
}

void DrivenTweenerGroup::OnCreated() {
    QM::AutoComponent::Setup(*this);
}

void DrivenTweenerGroup::SetBlend(float normalizedValue) {
    for (const auto& tweener : m_tweeners) {
        if (tweener) tweener->SetBlend(normalizedValue);
    }
}
