#pragma once

#include <string>

#include "engine/objects/transform.h"
#include "game/core/messages/listening.h"

// A watcher at the arena's edge: turns to the place that a message names, and then takes no other for a while.
class LookAtWorldPosFromMessage : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<LookAtWorldPosFromMessage>& type);

    void OnEnabled() override;
    void OnStarted() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    void LookAt(engine::Vec3 place);

    std::string m_messageStringId;
    float m_lookAtBaseSpeed = 5;
    float m_speedOverDistanceScaler = 1000;  // the squared way that is made at that speed
    engine::Ref<engine::Transform> m_rotationTransform;
    engine::Ref<engine::Transform> m_lookAtPrimaryTransform;    // is put at the place
    engine::Ref<engine::Transform> m_lookAtSecondaryTransform;  // is looked at
    float m_minHeight = 10;
    float m_minTimeBetweenActionLooks = 1;  // seconds

    engine::Vec3 m_sourceWorldPos;
    engine::Vec3 m_targetWorldPos;
    engine::Vec3 m_currentLookAtPos;
    float m_progress = 1;
    float m_currentTargetLookatSpeed = 0;
    float m_timeUntilReadyForNewPosition = 0;
    QM::Listening m_listening;
};

// Keeps an element of the interface level, however those above it roll.
class AlignRotationWithScreen : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AlignRotationWithScreen>& type);

    void Align();

    void OnStarted() override { Align(); }
    void OnUpdate() override;

private:
    bool m_runtimeUpdateEachFrame = false;
};
