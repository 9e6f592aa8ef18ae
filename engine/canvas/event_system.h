#pragma once

#include "engine/canvas/pointer_event.h"

namespace engine {

class InputModule;

// Hands input to the canvas, first of all among a frame's updates: the input module beside it does the reading.
class EventSystem : public Component {
public:
    static void Describe(TypeBuilder<EventSystem>& type);
    static EventSystem* Current();  // the one that was enabled last, or none

    SceneObject* Selected() const { return m_selected.Get(); }
    // Tells the old and the new one; null: nothing is selected.
    void SetSelected(SceneObject* object, UiEvent& event);
    void SetSelected(SceneObject* object);
    SceneObject* FirstSelected() const { return m_firstSelected.Get(); }

    int PixelDragThreshold() const { return m_pixelDragThreshold; }
    void SetPixelDragThreshold(int pixels) { m_pixelDragThreshold = pixels; }
    bool SendsNavigation() const { return m_sendNavigation; }
    bool HasFocus() const { return m_hasFocus; }
    PointerEvent* Pointer(int pointerId) const;  // its record, for this call only; none for one that is not there

    void OnEnabled() override;
    void OnDisabled() override;
    void OnUpdate() override;
    void OnApplicationFocused(bool focused) override { m_hasFocus = focused; }

private:
    InputModule* ChooseModule() const;
    void Use(InputModule* module);

    Ref<SceneObject> m_firstSelected;
    Ref<SceneObject> m_selected;
    Ref<SceneObject> m_toSelect;
    Ref<InputModule> m_module;
    int m_pixelDragThreshold = 10;
    bool m_sendNavigation = true;
    bool m_hasFocus = true;
    bool m_selecting = false;
};

}  // namespace engine
