/*
 * Turns transforms as time passes, and destroys objects whose time is up. The steady rotator adds
 * a small turn in each late update. The random one runs a cycle: StartTurn draws the target, the
 * speed and the rest that follows, then OnUpdate counts first the turn and then the rest down to
 * zero and calls StartTurn again.
 */
#include "game/camera/components/animators/rotators.h"

#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"
#include "game/battleview/effects/effect_random.h"
#include "game/camera/battle/camera_math.h"
#include "game/core/components/auto_component.h"
#include "game/widgets/display/viewer/rotators.h"

void ContinuousTransformAxisRotator::Describe(engine::TypeBuilder<ContinuousTransformAxisRotator>& type) {
    type.Class<engine::Component>("ContinuousTransformAxisRotator");
    ENGINE_FIELDS(m_rotationAxisSpeed);
    type.Wire("m_rotatorScaler", &ContinuousTransformAxisRotator::m_rotatorScaler, engine::SearchDirection::Up);
}

void ContinuousTransformAxisRotator::OnCreated() {
    // Resolves the scaler that Describe wires with a search upwards. The reference may be null,
    // and the update then uses a scale of 1.
    QM::AutoComponent::Setup(*this);
}

void ContinuousTransformAxisRotator::OnLateUpdate() {
    // The scale stretches time, not the axis: 90 degrees a second at scale 0.5 over 0.02 seconds
    // turns 0.9 degrees.
    const float seconds = (m_rotatorScaler ? m_rotatorScaler->SpinScale() : 1) * engine::Clock::DeltaTime();
    if (seconds == 0) return;
    // The new turn stands on the right so that it is about the object's own axes; swapped, it
    // would follow the parent's.
    transform().SetLocalRotation(transform().LocalRotation() * engine::Quat::Euler(m_rotationAxisSpeed * seconds));
}

const engine::EnumTable& EnumTableOf(RandomTransformAxisRotator::RotationAxis) {
    static constexpr engine::EnumMember members[] = {{"XAxis", 0}, {"YAxis", 1}, {"ZAxis", 2}};
    static constexpr engine::EnumTable table{"RotationAxis", members};
    return table;
}

void RandomTransformAxisRotator::Describe(engine::TypeBuilder<RandomTransformAxisRotator>& type) {
    type.Class<engine::Component>("RandomTransformAxisRotator");
    ENGINE_FIELDS(m_isInstantaneous, m_rotationAxis, m_transformToRotate, m_rotationMinMaxRange, m_rotationSpeed,
                  m_restTimeMinMaxRange, m_rotationAudioID, m_rotationAudioFadeOut);
}

// Returns a reference into the caller's vector, so the same choice of axis serves for reading and
// for writing.
float& RandomTransformAxisRotator::AngleOf(engine::Vec3& angles) const {
    return m_rotationAxis == RotationAxis::XAxis   ? angles.x
           : m_rotationAxis == RotationAxis::YAxis ? angles.y
                                                   : angles.z;
}

void RandomTransformAxisRotator::SetAngle(float degrees) const {
    // The other two world angles are read afresh and put back as they were.
    engine::Vec3 angles = m_transformToRotate->Rotation().EulerAngles();
    AngleOf(angles) = degrees;
    m_transformToRotate->SetRotation(engine::Quat::Euler(angles));
}

void RandomTransformAxisRotator::StartTurn() {
    if (!m_transformToRotate) return;
    engine::Vec3 angles = m_transformToRotate->Rotation().EulerAngles();
    m_progress = 1;
    // Drawn now but waited out after the turn.
    m_rest = DrawForEffect(m_restTimeMinMaxRange);
    m_startAngle = AngleOf(angles);
    m_targetAngle = DrawForEffect(m_rotationMinMaxRange);
    m_speed = DrawForEffect(m_rotationSpeed);
    m_audioReference.FadeOutLength = m_rotationAudioFadeOut;
    m_audioReference.Play(m_rotationAudioID, transform());
    if (m_isInstantaneous) SetAngle(m_targetAngle);
}

void RandomTransformAxisRotator::OnUpdate() {
    if (m_isInstantaneous || !m_transformToRotate) return;
    // A new turn needs both the last one and its rest to be spent.
    if (m_progress + m_rest <= 0) return StartTurn();
    if (m_progress <= 0) {
        m_rest -= engine::Clock::DeltaTime();
        return;
    }
    m_progress -= m_speed * engine::Clock::DeltaTime();
    // Progress counts down, so 1 - m_progress is the part already made: at 0.25 the target has a
    // weight of 0.75.
    SetAngle(CameraMath::Mix(m_startAngle, m_targetAngle, 1 - m_progress));
    // Reached once a turn, since the next frame takes the branch for the rest; the sound is not
    // meant to last into it.
    if (m_progress <= 0) StopAudio();
}

void TimedDespawn::Describe(engine::TypeBuilder<TimedDespawn>& type) {
    type.Class<engine::Component>("TimedDespawn");
    ENGINE_FIELDS(duration);
}

void TimedDespawn::OnUpdate() {
    // The count was copied from duration in OnStarted, so a later change of duration has no
    // effect.
    m_timeToLive -= engine::Clock::DeltaTime();
    if (m_timeToLive <= 0) engine::Destroy(&sceneObject());
}
