/*
 * These tweens move, turn, scale and size their object, or change the room it asks of a layout.
 * The smooth kinds compute each step from GetModifiedValue, while the layout element tween shapes
 * GetTweenValue with a preset and clamps it. The kinds that need a rect transform do nothing
 * without one. Those that change anchors or size also mark the layout on each step; a mere change
 * of position does not.
 */
#include "game/ui/tweens/kinds/placement.h"

#include <algorithm>

#include "engine/canvas/canvas_update.h"

void TweenPosition::Describe(engine::TypeBuilder<TweenPosition>& type) {
    type.Class<SmoothTweener>("TweenPosition");
    ENGINE_FIELDS(m_startOffset, m_endPosition, m_movement, m_startPosition);
}

void TweenPosition::Init() {
    // The movement is compared with the marker by distance, since floats may differ slightly. A
    // real movement returns here and keeps its own start position. Once derived, the movement
    // replaces the marker, so a later Init normally leaves both values alone.
    if (engine::Length(m_movement - no_new_value) >= 0.00001f) return;
    // With the offset (-200, 0) and the end (50, 0), the movement is (200, 0) and the start (-150,
    // 0), so the value 1 lands exactly on the end.
    m_movement = -m_startOffset;
    m_startPosition = m_endPosition - m_movement;
}

void TweenPosition::ApplyValue() {
    if (auto* const rect = cachedRectTrans())
        rect->SetAnchoredPosition(m_startPosition + m_movement * GetModifiedValue());
}

void TweenRotation::Describe(engine::TypeBuilder<TweenRotation>& type) {
    type.Class<SmoothTweener>("TweenRotation");
    ENGINE_FIELDS(m_startOffset);
}

// Takes the rotation that the object has at this moment as its reference, so it must run before
// the tween has turned the object.
void TweenRotation::Init() {
    m_endRotation = transform().LocalRotation().EulerAngles();
    // Here the present rotation is the start. With z at 0 and an offset of -45, the end becomes
    // 45, and the value 0 gives 45 - 45 = 0 again.
    if (m_editorBaseState == EditorMode::ShowStart) m_endRotation -= m_startOffset;
}

void TweenRotation::ApplyValue() {
    // The angles are blended as degrees, not as quaternions, so an offset of 360 makes a full turn
    // instead of none.
    transform().SetLocalRotation(engine::Quat::Euler(m_endRotation + m_startOffset * (1 - GetModifiedValue())));
}

void TweenScale::Describe(engine::TypeBuilder<TweenScale>& type) {
    type.Class<SmoothTweener>("TweenScale");
    ENGINE_FIELDS(m_scaleStart, m_scaleEnd);
}

void TweenScale::ApplyValue() {
    transform().SetLocalScale(TweenerUtil::LerpUnclamped(m_scaleStart, m_scaleEnd, GetModifiedValue()));
}

void TweenRectAnchors::Describe(engine::TypeBuilder<TweenRectAnchors>& type) {
    type.Class<SmoothTweener>("TweenRectAnchors");
    type.Field("m_bottomLeftAnchor_start", &TweenRectAnchors::StartBottomLeft);
    type.Field("m_topRightAnchor_start", &TweenRectAnchors::StartTopRight);
    type.Field("m_bottomLeftAnchor_end", &TweenRectAnchors::EndBottomLeft);
    type.Field("m_topRightAnchor_end", &TweenRectAnchors::EndTopRight);
}

void TweenRectAnchors::ApplyValue() {
    engine::RectTransform* const rect = cachedRectTrans();
    if (!rect) return;
    // A rect's size follows its anchors, so the layout is concerned even though no size is set
    // here.
    engine::CanvasUpdate::MarkLayout(sceneObject());
    rect->SetAnchorMin(TweenerUtil::LerpUnclamped(StartBottomLeft, EndBottomLeft, GetModifiedValue()));
    rect->SetAnchorMax(TweenerUtil::LerpUnclamped(StartTopRight, EndTopRight, GetModifiedValue()));
}

void TweenRectSize::Describe(engine::TypeBuilder<TweenRectSize>& type) {
    type.Class<SmoothTweener>("TweenRectSize");
    ENGINE_FIELDS(m_sizeStart, m_sizeEnd);
}

void TweenRectSize::ApplyValue() {
    engine::RectTransform* const rect = cachedRectTrans();
    if (!rect) return;
    rect->SetSizeDelta(TweenerUtil::LerpUnclamped(m_sizeStart, m_sizeEnd, GetModifiedValue()));
    engine::CanvasUpdate::MarkLayout(sceneObject());
}

void TweenSize::Describe(engine::TypeBuilder<TweenSize>& type) {
    type.Class<SmoothTweener>("TweenSize");
    ENGINE_FIELDS(m_horizontal, m_vertical);
    type.Field("m_sizeStart_x", &TweenSize::StartX);
    type.Field("m_sizeEnd_x", &TweenSize::EndX);
    type.Field("m_sizeStart_y", &TweenSize::StartY);
    type.Field("m_sizeEnd_y", &TweenSize::EndY);
}

void TweenSize::ApplyValue() {
    engine::RectTransform* const rect = cachedRectTrans();
    if (!rect) return;
    engine::CanvasUpdate::MarkLayout(sceneObject());
    // Starts from the present size, so that an axis that isn't chosen keeps what others have set.
    engine::Vec2 size = rect->SizeDelta();
    if (m_horizontal) size.x = TweenerUtil::LerpUnclamped(StartX, EndX, GetModifiedValue());
    if (m_vertical) size.y = TweenerUtil::LerpUnclamped(StartY, EndY, GetModifiedValue());
    rect->SetSizeDelta(size);
}

void TweenerUILayoutElement::Describe(engine::TypeBuilder<TweenerUILayoutElement>& type) {
    type.Class<Tweener>("TweenerUILayoutElement");
    ENGINE_FIELDS(m_preferredWidth, m_preferredHeight, m_targetPreferredWidth, m_targetPreferredHeight,
                  m_startPreferredWidth, m_startPreferredHeight);
}

void TweenerUILayoutElement::Init() {
    m_layoutElement = GetComponent<engine::LayoutElement>();
}

void TweenerUILayoutElement::ApplyValue() {
    if (!m_layoutElement) return;
    if (m_preferredWidth != TweenerUtil::TweenType::None) {
        m_layoutElement->SetPreferredWidth(Between(m_startPreferredWidth, m_targetPreferredWidth, m_preferredWidth));
    }
    if (m_preferredHeight != TweenerUtil::TweenType::None) {
        m_layoutElement->SetPreferredHeight(
            Between(m_startPreferredHeight, m_targetPreferredHeight, m_preferredHeight));
    }
}

float TweenerUILayoutElement::Between(float start, float target, TweenerUtil::TweenType type) const {
    if (type == TweenerUtil::TweenType::Curve) type = TweenerUtil::TweenType::Linear;  // it has no curve
    const float shaped = TweenerUtil::EvalTweenPreset(GetTweenValue(), type);
    // The clamp keeps a preset that overshoots from passing the target: between 100 and 300, a
    // shaped value of 1.2 gives 300, not 340.
    return TweenerUtil::LerpUnclamped(start, target, std::clamp(shaped, 0.0f, 1.0f));
}
