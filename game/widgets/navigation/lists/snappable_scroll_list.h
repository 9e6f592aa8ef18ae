#pragma once

#include <optional>

#include "engine/base/math.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/scroll_view.h"
#include "engine/objects/component.h"
#include "engine/types/type_info.h"

// A list that slides to a place in about a second, and gives that up when anything else moves it.
class SnappableScrollList : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<SnappableScrollList>& type);

    void SetSlideTarget(engine::Vec2 target);  // for the content; no further than the list's end
    void StopAllMovement();
    bool IsSliding() const { return m_slideTarget.has_value(); }
    bool IsContentMoving() const { return m_isContentMoving; }  // by anything but its slide
    engine::RectTransform& GetDummyTopOfListEntry();            // to slide to the very top

    void OnUpdate() override;  // an override calls it

protected:
    engine::Ref<engine::ScrollView> m_listScrollView;

private:
    engine::RectTransform& Content() const { return *engine::Ref<engine::RectTransform>(m_listScrollView->Content()); }

    std::optional<engine::Vec2> m_slideTarget;
    float m_slideProgress = 0;
    engine::Vec2 m_oldContentPos;  // in the last frame
    bool m_isContentMoving = false;
    engine::Ref<engine::RectTransform> m_dummyListItem;
};
