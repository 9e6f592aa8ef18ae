#include "engine/canvas/event_system.h"

namespace engine {

void EventSystem::Describe(TypeBuilder<EventSystem>& type) {
    type.Class<Component>("EventSystem");
    type.UpdatePriority(-1000);  // those who ask whether a pointer went down then see a fixed order
    type.Field("firstSelected", &EventSystem::m_firstSelected);
    type.Field("pixelDragThreshold", &EventSystem::m_pixelDragThreshold);
    type.Field("sendNavigation", &EventSystem::m_sendNavigation);
}

EventSystem* EventSystem::Current() {
    return nullptr;
}

void EventSystem::SetSelected(SceneObject* /*object*/, UiEvent& /*event*/) {}
void EventSystem::SetSelected(SceneObject* /*object*/) {}

bool EventSystem::IsPointerOverCanvas(int /*pointerId*/) const {
    return false;
}

void EventSystem::OnEnabled() {}
void EventSystem::OnDisabled() {}
void EventSystem::OnUpdate() {}

void InputModule::Describe(TypeBuilder<InputModule>& type) {
    type.Class<Component>("InputModule");
    type.Field("forceActive", &InputModule::forceActive);
    type.Field("inputActionsPerSecond", &InputModule::inputActionsPerSecond);
    type.Field("repeatDelay", &InputModule::repeatDelay);
    type.Field("horizontalAxis", &InputModule::horizontalAxis);
    type.Field("verticalAxis", &InputModule::verticalAxis);
    type.Field("submitButton", &InputModule::submitButton);
    type.Field("cancelButton", &InputModule::cancelButton);
}

bool InputModule::IsSupported() const {
    return false;
}

bool InputModule::ShouldActivate() const {
    return false;
}

void InputModule::Activate() {}
void InputModule::Deactivate() {}
void InputModule::Process() {}

const PointerEvent* InputModule::Pointer(int pointerId) const {
    const auto found = m_pointers.find(pointerId);
    return found == m_pointers.end() ? nullptr : &found->second;
}

EventSystem& InputModule::GetEventSystem() const {
    return *GetComponent<EventSystem>();
}

bool InputModule::ProcessTouches() {
    return false;
}

void InputModule::ProcessMouse() {}

bool InputModule::SendUpdateToSelected() {
    return false;
}

bool InputModule::SendMoveToSelected() {
    return false;
}

bool InputModule::SendSubmitToSelected() {
    return false;
}

void InputModule::ProcessPress(PointerEvent& /*pointer*/, bool /*pressed*/, bool /*released*/, bool /*isTouch*/) {}
void InputModule::ProcessMove(PointerEvent& /*pointer*/) {}
void InputModule::ProcessDrag(PointerEvent& /*pointer*/) {}

PointerEvent& InputModule::GetPointer(int pointerId) {
    return m_pointers[pointerId];
}

void InputModule::EnterObject(PointerEvent& /*pointer*/, SceneObject* /*object*/) {}
void InputModule::DeselectIfChanged(SceneObject* /*pointed*/, UiEvent& /*event*/) {}

}  // namespace engine
