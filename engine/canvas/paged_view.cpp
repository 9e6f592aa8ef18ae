#include "engine/canvas/paged_view.h"

#include <algorithm>
#include <cmath>

#include "engine/time/clock.h"

namespace engine {
namespace {

constexpr float c_pageTolerance = 0.01f;  // canvas units that rounding may cost
constexpr float c_swipeSeconds = 0.3f;
constexpr float c_leastSwipe = 0.03f;  // of a page

}  // namespace

void PagedView::Describe(TypeBuilder<PagedView>& type) {
    type.Class<CanvasComponent>("PagedView");
    type.Field("content", &PagedView::m_content);
    type.Field("allowDragging", &PagedView::m_allowDragging);
    type.Field("settleSeconds", &PagedView::m_settleSeconds);
    type.Field("onMovementEnded", &PagedView::m_onMovementEnded);
}

std::vector<RectTransform*> PagedView::Pages() const {
    std::vector<RectTransform*> pages;
    for (int i = 0; m_content && i < m_content->sceneObject().ChildCount(); ++i) {
        const SceneObject& child = m_content->sceneObject().Child(i);
        RectTransform* const page = child.IsActive() ? RectTransform::Of(child) : nullptr;
        if (page) pages.push_back(page);
    }
    return pages;
}

int PagedView::PageCount() const {
    return static_cast<int>(Pages().size());
}

// From the middle of the view to that of the page.
float PagedView::DistanceTo(const RectTransform& page) const {
    const Vec2 middle = page.GetRect().Center();
    const Vec3 inView = rectTransform().InverseTransformPoint(page.TransformPoint({middle.x, middle.y, 0}));
    return inView.x - rectTransform().GetRect().Center().x;
}

float PagedView::PagePosition() const {
    // At rest the layout may be a frame behind: after a resize, or before the first.
    if (!m_moving && !m_dragging) return static_cast<float>(m_currentPage);
    const std::vector<RectTransform*> pages = Pages();
    for (std::size_t i = 0; i < pages.size(); ++i) {
        const float distance = DistanceTo(*pages[i]);
        if (distance < -c_pageTolerance) continue;
        if (i == 0 || distance <= c_pageTolerance) return static_cast<float>(i);
        return static_cast<float>(i) - distance / (distance - DistanceTo(*pages[i - 1]));
    }
    return pages.empty() ? 0 : static_cast<float>(pages.size() - 1);
}

void PagedView::GoToPage(int page, bool immediate) {
    if (!m_moving && !m_dragging) Approach(1);
    m_currentPage = std::clamp(page, 0, std::max(0, PageCount() - 1));
    m_moving = !immediate;
    m_settledSeconds = 0;
    if (immediate) Approach(1);
}

// That share of the way to the current page.
void PagedView::Approach(float share) {
    const std::vector<RectTransform*> pages = Pages();
    if (m_currentPage >= static_cast<int>(pages.size())) return;
    const float distance = DistanceTo(*pages[m_currentPage]);
    if (std::abs(distance) > c_pageTolerance) MoveContent(-distance * share);
}

void PagedView::MoveContent(float distance) {
    m_content->SetAnchoredPosition(m_content->AnchoredPosition() + Vec2{distance, 0});
}

void PagedView::SetAllowDragging(bool allows) {
    m_allowDragging = allows;
    if (!allows && m_dragging) Settle();
}

// --- The player's hand

void PagedView::OnPointerDown(PointerEvent& event) {
    if (event.button == MouseButton::Left) m_pointerDown = true;
}

void PagedView::OnPointerUp(PointerEvent& event) {
    if (event.button != MouseButton::Left) return;
    m_pointerDown = false;
    m_settledSeconds = 0;
}

void PagedView::OnBeginDrag(PointerEvent& event) {
    if (event.button != MouseButton::Left || !m_allowDragging || !m_content) return;
    m_pointerDown = m_dragging = true;
    m_draggedSeconds = 0;
    m_dragStart = PagePosition();
    m_lastPointer = event.position;
}

void PagedView::OnDrag(PointerEvent& event) {
    if (!m_dragging || event.button != MouseButton::Left) return;
    const std::vector<RectTransform*> pages = Pages();
    const std::optional<Vec2> from = rectTransform().ScreenToLocal(m_lastPointer, event.PressCamera());
    const std::optional<Vec2> to = rectTransform().ScreenToLocal(event.position, event.PressCamera());
    if (pages.empty() || !from || !to) return;
    m_lastPointer = event.position;
    // The first and the last page go no further than the middle.
    const float least = std::min(0.0f, -DistanceTo(*pages.back())), most = std::max(0.0f, -DistanceTo(*pages.front()));
    MoveContent(std::clamp(to->x - from->x, least, most));
}

void PagedView::OnEndDrag(PointerEvent& event) {
    if (event.button == MouseButton::Left && m_dragging) Settle();
}

// A slow drag has to bring the next page to the middle, a quick swipe only shows the direction.
void PagedView::Settle() {
    m_moving = true;
    m_dragging = m_pointerDown = false;
    const float position = PagePosition(), moved = position - m_dragStart;
    const bool swiped = m_draggedSeconds < c_swipeSeconds && std::abs(moved) > c_leastSwipe;
    const float nearest = std::round(position);
    GoToPage(static_cast<int>(!swiped ? nearest : moved > 0 ? std::ceil(position) : std::floor(position)));
}

void PagedView::OnUpdate() {
    const float seconds = Clock::UnscaledDeltaTime();
    m_draggedSeconds += seconds;
    if (m_pointerDown) return;
    if (!m_moving) return Approach(1);  // the pages may have got another size
    const float before = WayLeft();
    m_settledSeconds += seconds;
    const float after = WayLeft();
    Approach(before > 0 ? 1 - after / before : 1);
    if (after > 0) return;
    m_moving = false;
    m_onMovementEnded.Raise(m_currentPage);
}

// To the current page, from 1 to 0: fast at first and slower towards the end.
float PagedView::WayLeft() const {
    if (m_settledSeconds >= m_settleSeconds) return 0;
    const float left = 1 - m_settledSeconds / m_settleSeconds;
    return left * left * left;
}

void PagedView::OnDisabled() {
    m_pointerDown = m_dragging = m_moving = false;
}

}  // namespace engine
