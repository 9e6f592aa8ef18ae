#include "engine/canvas/paged_view.h"

namespace engine {

void PagedView::Describe(TypeBuilder<PagedView>& type) {
    type.Class<CanvasComponent>("PagedView");
    type.Field("content", &PagedView::m_content);
    type.Field("allowDragging", &PagedView::m_allowDragging);
    type.Field("settleSeconds", &PagedView::m_settleSeconds);
    type.Field("onMovementEnded", &PagedView::m_onMovementEnded);
}

int PagedView::PageCount() const {
    return m_content ? m_content->sceneObject().ChildCount() : 0;
}

float PagedView::PagePosition() const {
    return 0;
}

void PagedView::GoToPage(int /*page*/, bool /*immediate*/) {}

void PagedView::SetAllowDragging(bool allows) {
    m_allowDragging = allows;
}

void PagedView::OnPointerDown(PointerEvent& /*event*/) {}
void PagedView::OnPointerUp(PointerEvent& /*event*/) {}
void PagedView::OnBeginDrag(PointerEvent& /*event*/) {}
void PagedView::OnDrag(PointerEvent& /*event*/) {}
void PagedView::OnEndDrag(PointerEvent& /*event*/) {}
void PagedView::OnUpdate() {}
void PagedView::OnDisabled() {}

}  // namespace engine
