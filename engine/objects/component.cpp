#include "engine/objects/component.h"

#include "engine/objects/object_life_inner.h"
#include "engine/objects/scene_object.h"
#include "engine/time/delayed_calls.h"
#include "engine/time/routine_run.h"

namespace engine {

void Component::Describe(TypeBuilder<Component>& type) {
    type.Class<Object>("Component");
    type.Field("enabled", &Component::m_enabled);
    type.Member("enabled", &Component::Enabled, &Component::SetEnabled);
    type.Operation("SetEnabled", &Component::SetEnabled);
}

Transform& Component::transform() const {
    return m_sceneObject->transform();
}

const std::string& Component::Name() const {
    return m_sceneObject->Name();
}

void Component::SetName(std::string name) {
    m_sceneObject->SetName(std::move(name));
}

bool Component::IsActiveAndEnabled() const {
    return m_enabled && m_sceneObject->IsActiveInHierarchy();
}

void Component::SetEnabled(bool enabled) {
    if (enabled == m_enabled) return;
    m_enabled = enabled;
    Component* const self = this;
    if (enabled) {
        ObjectLife::Inner::Wake({&self, 1});
    } else {
        ObjectLife::Inner::Disable(*this);
    }
}

RoutineHandle Component::StartRoutine(Routine routine) {
    m_hasRoutines = true;
    return RoutineRun::Start(this, std::move(routine));
}

void Component::StopRoutine(const RoutineHandle& routine) {
    RoutineRun::Stop(routine);
}

void Component::StopAllRoutines() {
    if (std::exchange(m_hasRoutines, false)) RoutineRun::StopAll(*this);
}

void Component::CallLater(float seconds, std::function<void()> call) {
    if (m_destroyed) return;
    m_hasCalls = true;
    DelayedCalls::Add(*this, seconds, std::move(call));
}

void Component::CancelCalls() {
    if (std::exchange(m_hasCalls, false)) DelayedCalls::Cancel(*this);
}

}  // namespace engine
