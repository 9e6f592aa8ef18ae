/*
 * Computes a panel's look between a start and its resting state from the tween value. Init records
 * the resting position and scale, and ApplyValue derives opacity, scale, position and anchors from
 * them afresh, each with its own easing. Working from the recorded state and not from the present
 * one keeps repeated plays from drifting.
 */
#include "game/ui/panels/panel_tweener.h"

void UIPanelTweener::Describe(engine::TypeBuilder<UIPanelTweener>& type) {
    type.Class<Tweener>("UIPanelTweener");
    ENGINE_FIELDS(m_alphaTweenType, m_posTweenType, m_anchorTweenType, m_scaleTweenType, m_startPosOffset, m_startScale,
                  m_startAnchorMin, m_startAnchorMax, m_targetAnchorMin, m_targetAnchorMax);
}

void UIPanelTweener::SetAnchorPointTweenValues(engine::Vec2 startAnchorMin, engine::Vec2 startAnchorMax,
                                               engine::Vec2 targetAnchorMin, engine::Vec2 targetAnchorMax) {
    m_startAnchorMin = startAnchorMin;
    m_startAnchorMax = startAnchorMax;
    m_targetAnchorMin = targetAnchorMin;
    m_targetAnchorMax = targetAnchorMax;
}

void UIPanelTweener::Init() {
    m_rectTransform = engine::RectTransform::Of(sceneObject());
    m_canvasGroup = GetComponent<engine::CanvasGroup>();
    const engine::Vec3 local = transform().LocalPosition();
    // Without a RectTransform, the plain local position serves as the resting place, and Move
    // writes back to the same kind of position.
    m_originalPos = m_rectTransform ? m_rectTransform->AnchoredPosition() : engine::Vec2{local.x, local.y};
    m_originalScale = transform().LocalScale();
}

void UIPanelTweener::ApplyValue() {
    if (m_alphaTweenType != TweenType::None && m_canvasGroup) m_canvasGroup->SetAlpha(Eased(m_alphaTweenType));
    if (m_scaleTweenType != TweenType::None) {
        // Goes from m_startScale to 1 as a factor on the resting scale: a start of 0.5, halfway,
        // gives 0.75. The z scale is left alone.
        const float factor = engine::Lerp(m_startScale, 1, Eased(m_scaleTweenType));
        transform().SetLocalScale({m_originalScale.x * factor, m_originalScale.y * factor, m_originalScale.z});
    }
    if (m_posTweenType != TweenType::None) Move(Eased(m_posTweenType));
    if (m_anchorTweenType != TweenType::None && m_rectTransform) Stretch(Eased(m_anchorTweenType));
}

void UIPanelTweener::Move(float eased) {
    // The offset fades out as the eased value rises: with an offset of 100 and 0.25 eased, the
    // panel is 75 away, and at 1 it rests.
    const engine::Vec2 position = m_originalPos + m_startPosOffset * (1 - eased);
    if (m_rectTransform) return m_rectTransform->SetAnchoredPosition(position);
    transform().SetLocalPosition({position.x, position.y, 0});
}

void UIPanelTweener::Stretch(float eased) {
    m_rectTransform->SetAnchorMin(m_startAnchorMin + (m_targetAnchorMin - m_startAnchorMin) * eased);
    m_rectTransform->SetAnchorMax(m_startAnchorMax + (m_targetAnchorMax - m_startAnchorMax) * eased);
    // Zero offsets make the rectangle's edges lie exactly on the anchors, so moving the anchors
    // alone stretches it.
    m_rectTransform->SetOffsetMin({});
    m_rectTransform->SetOffsetMax({});
}
