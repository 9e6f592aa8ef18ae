/*
 * Passes pointer movements on to listeners while the pointer is held on this object.
 */
#include "game/core/components/drag_detector.h"

#include "engine/device/input.h"

namespace QM {

void DragDetector::Describe(engine::TypeBuilder<DragDetector>& type) {
    type.Class<CachedComponent>("QM.DragDetector");
    ENGINE_FIELDS(m_onDragDetected);
    // Content connects pointer events by these names, so renaming one breaks the connection.
    type.Operation("PointerDown", &DragDetector::PointerDown);
    type.Operation("PointerUp", &DragDetector::PointerUp);
}

void DragDetector::OnUpdate() {
    // A frame can bring several movements; each is raised separately.
    for (const engine::Vec2 movement : engine::Input::PointerDrags()) {
        if (m_mouseFocus) m_onDragDetected.Raise(movement);
    }
}

}  // namespace QM
