/*
 * A tweener that drives up to four properties of a panel from one tween value. The type chosen for
 * each property decides its easing, and None leaves that property untouched. Opacity also needs a
 * CanvasGroup, and anchors a RectTransform, on the same object.
 */
#pragma once

#include "engine/canvas/canvas_group.h"
#include "game/ui/tweens/tweener.h"
#include "game/ui/tweens/tweener_util.h"

// Fades, scales, moves and stretches a panel to where it rests: each with an easing of its own, or not at all.
class UIPanelTweener : public Tweener {
public:
    static void Describe(engine::TypeBuilder<UIPanelTweener>& type);

    void SetAnchorPointTweenValues(engine::Vec2 startAnchorMin, engine::Vec2 startAnchorMax,
                                   engine::Vec2 targetAnchorMin, engine::Vec2 targetAnchorMax);

protected:
    void Init() override;
    void ApplyValue() override;

private:
    using TweenType = TweenerUtil::TweenType;

    float Eased(TweenType type) const { return TweenerUtil::EvalTweenPreset(GetTweenValue(), type); }
    void Move(float eased);
    void Stretch(float eased);

    // With None everywhere, the tween still runs but changes nothing.
    TweenType m_alphaTweenType = TweenType::None;
    TweenType m_posTweenType = TweenType::None;
    TweenType m_anchorTweenType = TweenType::None;
    TweenType m_scaleTweenType = TweenType::None;
    // Relative to the resting position, while the start scale is a factor on the resting scale.
    engine::Vec2 m_startPosOffset;
    float m_startScale = 0;
    engine::Vec2 m_startAnchorMin, m_startAnchorMax, m_targetAnchorMin, m_targetAnchorMax;

    engine::Ref<engine::RectTransform> m_rectTransform;
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    // Taken in Init; the values applied later are computed from these two.
    engine::Vec2 m_originalPos;
    engine::Vec3 m_originalScale{1, 1, 1};
};
