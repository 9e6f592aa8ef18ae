#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/shown/motion/curve.h"

// Slides a row of equally spaced children on by one, holds, and so on without end: the first child keeps moving to the
// row's end. It takes four children to slide.
class UIInfiniteAutoScroller : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UIInfiniteAutoScroller>& type);

    bool Init();  // false until there are two children that were laid out
    void StartFirstSlideMovement();
    float TotalCycleTime() const { return m_holdTime + m_transitionTime; }

    void OnStarted() override;
    void OnUpdate() override;

private:
    void Step();
    float SlidPart() const;

    engine::Ref<engine::RectTransform> m_slidingRoot;
    engine::Curve m_transitionCurve = engine::Curve::EaseInOut(0, 0, 1, 1);
    float m_transitionTime = 1;
    float m_holdTime = 2;

    bool m_init = false;
    int m_childCount = 0;
    int m_currentIndex = -1;
    float m_internalTimer = 0;
    float m_childSeparation = 100;
    float m_initialOffset = 0;
};
