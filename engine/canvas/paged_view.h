#pragma once

#include <vector>

#include "engine/canvas/dispatch.h"
#include "engine/types/event.h"

namespace engine {

// Shows one active child of its content at a time; they lie side by side, and a drag takes the player to the next. Its
// drag handlers also take events that other objects forward.
class PagedView : public CanvasComponent,
                  public PointerDownHandler,
                  public PointerUpHandler,
                  public PressLostHandler,
                  public BeginDragHandler,
                  public DragHandler,
                  public EndDragHandler {
public:
    static void Describe(TypeBuilder<PagedView>& type);

    RectTransform* Content() const { return m_content.Get(); }
    void SetContent(Ref<RectTransform> content) { m_content = content; }
    int PageCount() const;
    float PagePosition() const;  // 0 at the first page, 1 at the second, in between while it moves
    int CurrentPage() const { return m_currentPage; }  // where it stands or is going to
    void GoToPage(int page, bool immediate = false);

    bool IsPointerDown() const { return m_pointerDown; }
    bool AllowsDragging() const { return m_allowDragging; }
    void SetAllowDragging(bool allows);

    Event<int>& OnMovementEnded() { return m_onMovementEnded; }  // the page that it settled on

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPressLost(PointerEvent& event) override { OnPointerUp(event); }
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    std::vector<RectTransform*> Pages() const;
    float DistanceTo(const RectTransform& page) const;
    void Approach(float share);
    void MoveContent(float distance);
    void Settle();
    float WayLeft() const;

    Ref<RectTransform> m_content;
    bool m_allowDragging = true;
    float m_settleSeconds = 0.3f;
    Event<int> m_onMovementEnded;

    int m_currentPage = 0;
    bool m_pointerDown = false;
    bool m_moving = false;
    bool m_dragging = false;
    float m_dragStart = 0;  // page position
    Vec2 m_lastPointer;
    float m_draggedSeconds = 0;
    float m_settledSeconds = 0;  // since it began to move to the current page
};

}  // namespace engine
