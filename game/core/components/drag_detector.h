#pragma once

#include "engine/types/event.h"
#include "game/core/components/cached_component.h"

namespace QM {

// Tells its listeners of each movement of the pointer that went down on its object. Content connects PointerDown and
// PointerUp to the object's pointer events.
class DragDetector : public CachedComponent {
public:
    static void Describe(engine::TypeBuilder<DragDetector>& type);

    void PointerDown() { m_mouseFocus = true; }
    void PointerUp() { m_mouseFocus = false; }

    void OnUpdate() override;

    engine::Event<engine::Vec2> m_onDragDetected;

private:
    bool m_mouseFocus = false;
};

}  // namespace QM
