#include "game/ui/scrolling/infinite_auto_scroller.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"

void UIInfiniteAutoScroller::Describe(engine::TypeBuilder<UIInfiniteAutoScroller>& type) {
    type.Class<engine::Component>("UIInfiniteAutoScroller");
    ENGINE_FIELDS(m_slidingRoot, m_transitionCurve, m_transitionTime, m_holdTime);
}

bool UIInfiniteAutoScroller::Init() {
    m_init = false;
    m_childCount = m_slidingRoot ? m_slidingRoot->sceneObject().ChildCount() : 0;
    if (m_childCount < 2) return false;
    const engine::RectTransform* const first = engine::RectTransform::Of(m_slidingRoot->sceneObject().Child(0));
    const engine::RectTransform* const second = engine::RectTransform::Of(m_slidingRoot->sceneObject().Child(1));
    if (!first || !second || first->GetRect().width == 0) return false;
    m_childSeparation = second->AnchoredPosition().x - first->AnchoredPosition().x;
    m_init = m_childSeparation != 0;  // else their row has not placed them yet
    return m_init;
}

void UIInfiniteAutoScroller::StartFirstSlideMovement() {
    m_internalTimer = 0;
    Step();
}

void UIInfiniteAutoScroller::OnStarted() {
    if (m_slidingRoot) m_initialOffset = m_slidingRoot->AnchoredPosition().x;
    if (Init()) StartFirstSlideMovement();
}

void UIInfiniteAutoScroller::OnUpdate() {
    if (!m_init) {
        if (!Init()) return;
        StartFirstSlideMovement();
    }
    if (!m_slidingRoot || TotalCycleTime() <= 0) return;
    m_internalTimer += std::clamp(engine::Clock::UnscaledDeltaTime(), 0.0f, 0.1f);
    if (m_internalTimer >= TotalCycleTime() * static_cast<float>(m_currentIndex)) Step();

    const float x = m_initialOffset - m_childSeparation * (SlidPart() + static_cast<float>(m_currentIndex));
    m_slidingRoot->SetAnchoredPosition({x, m_slidingRoot->AnchoredPosition().y});
}

void UIInfiniteAutoScroller::Step() {
    if (++m_currentIndex + 1 < m_childCount - 1) return;
    --m_currentIndex;
    m_internalTimer -= TotalCycleTime();
    const int children = m_slidingRoot ? m_slidingRoot->sceneObject().ChildCount() : 0;
    if (children > 0) m_slidingRoot->sceneObject().Child(0).SetSiblingIndex(children - 1);
}

float UIInfiniteAutoScroller::SlidPart() const {
    const float sliding = std::fmod(m_internalTimer, TotalCycleTime()) - m_holdTime;
    return sliding < 0 || m_transitionTime <= 0 ? 0 : m_transitionCurve.Evaluate(sliding / m_transitionTime);
}
