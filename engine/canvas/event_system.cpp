#include "engine/canvas/event_system.h"

#include <utility>
#include <vector>

#include "engine/base/process_state.h"
#include "engine/canvas/dispatch.h"
#include "engine/canvas/input_module.h"

namespace engine {
namespace {

struct EnabledEventSystems {
    std::vector<Ref<EventSystem>> list;
};

std::vector<Ref<EventSystem>>& EnabledSystems() {
    return ProcessState<EnabledEventSystems>().list;
}

}  // namespace

void EventSystem::Describe(TypeBuilder<EventSystem>& type) {
    type.Class<Component>("EventSystem");
    type.UpdatePriority(-1000);  // those who ask whether a pointer went down then see a fixed order
    type.Field("firstSelected", &EventSystem::m_firstSelected);
    type.Field("pixelDragThreshold", &EventSystem::m_pixelDragThreshold);
    type.Field("sendNavigation", &EventSystem::m_sendNavigation);
}

EventSystem* EventSystem::Current() {
    return EnabledSystems().empty() ? nullptr : EnabledSystems().back().Get();
}

// A handler of either notice may select something else: the last wish holds, and each object told of its selection
// hears of its end.
void EventSystem::SetSelected(SceneObject* object, UiEvent& event) {
    m_toSelect = object;
    if (std::exchange(m_selecting, true)) return;
    while (m_selected != m_toSelect) {
        if (m_selected) Execute<DeselectHandler>(*m_selected, event);
        m_selected = m_toSelect;
        if (m_selected) Execute<SelectHandler>(*m_selected, event);
    }
    m_selecting = false;
}

void EventSystem::SetSelected(SceneObject* object) {
    UiEvent event;
    SetSelected(object, event);
}

PointerEvent* EventSystem::Pointer(int pointerId) const {
    return m_module ? const_cast<PointerEvent*>(m_module->Pointer(pointerId)) : nullptr;
}

void EventSystem::OnEnabled() {
    EnabledSystems().emplace_back(this);
}

void EventSystem::OnDisabled() {
    std::erase(EnabledSystems(), this);
    Use(nullptr);
}

void EventSystem::OnUpdate() {
    Use(Current() == this ? ChooseModule() : nullptr);
    if (m_module) m_module->Process();
}

// The first that asks for it, else the one in use.
InputModule* EventSystem::ChooseModule() const {
    InputModule* chosen = nullptr;
    for (InputModule* module : sceneObject().GetComponents<InputModule>()) {
        if (!module->IsActiveAndEnabled() || !module->IsSupported()) continue;
        if (module->ShouldActivate()) return module;
        if (!chosen || m_module == module) chosen = module;
    }
    return chosen;
}

void EventSystem::Use(InputModule* module) {
    if (m_module == module) return;
    const Ref<InputModule> before = std::exchange(m_module, module);
    if (before) {
        before->Deactivate();
        SetSelected(nullptr);
    }
    if (m_module) m_module->Activate();
}

}  // namespace engine
