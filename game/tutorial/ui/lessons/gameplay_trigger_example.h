#pragma once

#include <string>

#include "engine/objects/component.h"
#include "engine/shown/bodies/triggers.h"

// Beside a collider that is a trigger: tells its id whenever something enters. How a lesson could begin at a place.
class TutorialGameplayTriggerExample : public engine::Component, public engine::TriggerListener {
public:
    static void Describe(engine::TypeBuilder<TutorialGameplayTriggerExample>& type);

    void OnCreated() override { engine::Triggers::SetStepping(true); }
    void OnTriggerEnter(engine::Collider& other) override;

private:
    std::string m_triggerVolumeID;
};
