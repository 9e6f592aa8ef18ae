#pragma once

#include "engine/objects/transform.h"
#include "game/audio/playback/audio_id.h"
#include "game/audio/playback/audio_reference.h"
#include "game/core/utilities/ranges.h"

class RotatorScaler;

// Turns its object around its own axes, for ever.
class ContinuousTransformAxisRotator : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ContinuousTransformAxisRotator>& type);

    void OnCreated() override;
    void OnLateUpdate() override;

private:
    engine::Vec3 m_rotationAxisSpeed;  // degrees a second
    engine::Ref<RotatorScaler> m_rotatorScaler;
};

// Turns something to one angle after another, and rests between them: a weather vane.
class RandomTransformAxisRotator : public engine::Component, public IAttachableAudio {
public:
    static void Describe(engine::TypeBuilder<RandomTransformAxisRotator>& type);
    enum class RotationAxis { XAxis, YAxis, ZAxis };

    AudioReference* GetAudioReference() override { return &m_audioReference; }

    void OnEnabled() override { StartTurn(); }
    void OnUpdate() override;

private:
    void StartTurn();
    float& AngleOf(engine::Vec3& angles) const;
    void SetAngle(float degrees) const;

    bool m_isInstantaneous = false;  // one jump as it is enabled, and no more
    RotationAxis m_rotationAxis = RotationAxis::XAxis;
    engine::Ref<engine::Transform> m_transformToRotate;
    QM::MinMaxRange m_rotationMinMaxRange;  // degrees, in the world
    QM::MinMaxRange m_rotationSpeed;        // the part of a turn that a second makes
    QM::MinMaxRange m_restTimeMinMaxRange;  // seconds
    AudioID m_rotationAudioID;
    float m_rotationAudioFadeOut = 0;

    float m_progress = 0;  // from 1 to 0
    float m_startAngle = 0;
    float m_targetAngle = 0;
    float m_speed = 0;
    float m_rest = 0;
    AudioReference m_audioReference;
};
const engine::EnumTable& EnumTableOf(RandomTransformAxisRotator::RotationAxis);

// Destroys its object after a while. Not for one from a pool.
class TimedDespawn : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<TimedDespawn>& type);

    void OnStarted() override { m_timeToLive = duration; }
    void OnUpdate() override;

    float duration = 1;  // seconds

private:
    float m_timeToLive = 0;
};
