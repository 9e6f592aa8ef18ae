/*
 * Slides a list's content to a target, one step per frame. SetSlideTarget stops what is under way
 * and fixes the target, and OnUpdate moves the content towards it. Both share m_oldContentPos, the
 * position this class last saw or set, and a difference from it means that something else moved
 * the content and ends the slide.
 */
#include "game/widgets/navigation/lists/snappable_scroll_list.h"

#include <algorithm>
#include <utility>

#include "engine/canvas/layout_element.h"
#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"

void SnappableScrollList::Describe(engine::TypeBuilder<SnappableScrollList>& type) {
    type.Class<engine::Component>("SnappableScrollList");
    ENGINE_FIELDS(m_listScrollView);
}

void SnappableScrollList::SetSlideTarget(engine::Vec2 target) {
    // Besides ending an earlier slide, this refreshes m_oldContentPos, which the axes that don't
    // scroll take as their target below.
    StopAllMovement();
    const engine::Vec3 scale = Content().LocalScale();
    const engine::Rect content = Content().GetRect(), view = m_listScrollView->Viewport().GetRect();
    // The target comes in the content's own units, but its position counts in scaled ones. At
    // scale 0.5, a target of 1500 becomes 750; content 2000 high in a view of 400 then limits it
    // to 600.
    target = {target.x * scale.x, target.y * scale.y};
    if (m_listScrollView->ScrollsHorizontally()) target.x = std::min(target.x, content.width * scale.x - view.width);
    if (m_listScrollView->ScrollsVertically()) target.y = std::min(target.y, content.height * scale.y - view.height);
    // Across the list the target is wherever a section's pivot happens to lie.
    if (!m_listScrollView->ScrollsHorizontally()) target.x = m_oldContentPos.x;
    if (!m_listScrollView->ScrollsVertically()) target.y = m_oldContentPos.y;
    m_slideTarget = target;
    m_slideProgress = 0;
}

void SnappableScrollList::StopAllMovement() {
    m_slideTarget.reset();
    m_listScrollView->StopMovement();
    m_oldContentPos = Content().AnchoredPosition();
}

void SnappableScrollList::OnUpdate() {
    const engine::Vec2 position = Content().AnchoredPosition();
    const engine::Vec2 moved = position - std::exchange(m_oldContentPos, position);
    m_isContentMoving = Dot(moved, moved) >= 0.01f;
    // The step that reaches the target still counts as sliding, and the slide ends here one update
    // later.
    if (m_slideProgress >= 1 || m_isContentMoving) m_slideTarget.reset();
    if (!m_slideTarget) return;
    // Each step begins where the last one ended, so it starts fast and eases out.
    m_slideProgress += engine::Clock::SmoothDeltaTime();
    // Steps of 0.25 cover a quarter of the way, then half of the rest, then three quarters of
    // that, then all of it. Storing the result as the old position keeps the slide from being
    // taken for outside movement.
    m_oldContentPos = position + (*m_slideTarget - position) * std::min(m_slideProgress, 1.0f);
    Content().SetAnchoredPosition(m_oldContentPos);
}

engine::RectTransform& SnappableScrollList::GetDummyTopOfListEntry() {
    if (!m_dummyListItem) {
        engine::SceneObject& top = engine::SceneObject::New("ListTopObject", &Content().sceneObject());
        m_dummyListItem = top.AddComponent<engine::RectTransform>();
        top.AddComponent<engine::LayoutElement>().SetIgnoreLayout(true);
        m_dummyListItem->SetPivot({0, 0});
        m_dummyListItem->SetAnchorMin({0, 1});
        m_dummyListItem->SetAnchorMax({0, 1});
        m_dummyListItem->SetSizeDelta({});
        m_dummyListItem->SetAnchoredPosition({});
    }
    // Repeated on each call, since entries added in the meantime may have come before it.
    m_dummyListItem->sceneObject().SetSiblingIndex(0);
    return *m_dummyListItem;
}
