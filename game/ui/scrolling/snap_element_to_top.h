#pragma once

#include "engine/canvas/scroll_view.h"

// Scrolls a list to one of its elements. A position of 1 is the top.
class SnapVerticalScrollElementToTop : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<SnapVerticalScrollElementToTop>& type);

    // Where the element's pivot lies at the top of the view, as far as the list goes.
    float GetNormalisedPositionForElement(const engine::Transform& element) const;
    void MoveElementToTop(const engine::Transform& element);
    void MoveToNormalizedPosition(float verticalNormalizedPosition);

private:
    engine::Ref<engine::ScrollView> m_scrollRect;
    engine::Ref<engine::RectTransform> m_viewport;
    engine::Ref<engine::RectTransform> m_scrollContent;
};
