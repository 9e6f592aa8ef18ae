#include "game/ui/scrolling/snap_element_to_top.h"

#include <algorithm>

void SnapVerticalScrollElementToTop::Describe(engine::TypeBuilder<SnapVerticalScrollElementToTop>& type) {
    type.Class<engine::Component>("SnapVerticalScrollElementToTop");
    ENGINE_FIELDS(m_scrollRect, m_viewport, m_scrollContent);
    type.Operation("MoveToNormalizedPosition", &SnapVerticalScrollElementToTop::MoveToNormalizedPosition);
}

float SnapVerticalScrollElementToTop::GetNormalisedPositionForElement(const engine::Transform& element) const {
    const float hidden = m_scrollContent->GetRect().height - m_viewport->GetRect().height;
    if (hidden <= 0) return 1;
    return 1 - std::clamp(-element.LocalPosition().y, 0.0f, hidden) / hidden;
}

void SnapVerticalScrollElementToTop::MoveElementToTop(const engine::Transform& element) {
    MoveToNormalizedPosition(GetNormalisedPositionForElement(element));
}

void SnapVerticalScrollElementToTop::MoveToNormalizedPosition(float verticalNormalizedPosition) {
    m_scrollRect->SetNormalizedPosition(engine::Axis::Vertical, std::clamp(verticalNormalizedPosition, 0.0f, 1.0f));
}
