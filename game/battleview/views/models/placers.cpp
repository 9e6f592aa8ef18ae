/*
 * Places, scales and turns parts of models and effects. The first three components work on
 * transforms alone, two of them frame by frame and one when it is enabled or gets a new parent.
 * The other two are entity views: one sets sizes from a stat when it is rewound, the other turns a
 * part with each Show.
 */
#include "game/battleview/views/models/placers.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/kinds/unit_base.h"

void VFXAttach::Describe(engine::TypeBuilder<VFXAttach>& type) {
    type.Class<engine::Component>("VFXAttach");
    ENGINE_FIELDS(m_srcTransform, m_attachPoint);
}

void VFXAttach::OnUpdate() {
    if (!m_srcTransform || !m_attachPoint) return;
    m_srcTransform->SetPosition(m_attachPoint->Position());
    m_srcTransform->SetRotation(m_attachPoint->Rotation());
}

void LerpWorldPositions::Describe(engine::TypeBuilder<LerpWorldPositions>& type) {
    type.Class<engine::Component>("LerpWorldPositions");
    ENGINE_FIELDS(m_srcPos, m_dstPos, m_lerp);
}

void LerpWorldPositions::OnLateUpdate() {
    if (!m_srcPos || !m_dstPos) return;
    // Clamped, so an m_lerp of 1.5 stops at m_dstPos instead of passing it.
    transform().SetPosition(Lerp(m_srcPos->Position(), m_dstPos->Position(), std::clamp(m_lerp, 0.0f, 1.0f)));
}

void UnflipParticlesX::Describe(engine::TypeBuilder<UnflipParticlesX>& type) {
    type.Class<engine::Component>("UnflipParticlesX");
}

void UnflipParticlesX::OnEnabled() {
    const engine::Vec3 scale = transform().LossyScale();
    // The product is negative when one or three axes are mirrored. Turning local x round makes it
    // positive, so a second call changes nothing. Two mirrored axes amount to a rotation and are
    // left alone.
    if (scale.x * scale.y * scale.z < 0) transform().SetLocalScale(Scale(transform().LocalScale(), {-1, 1, 1}));
}

void VFXScalerComponent::StatScaleData::Describe(engine::TypeBuilder<StatScaleData>& type) {
    type.Record("StatScaleData");
    ENGINE_FIELDS(Target, SceneSize);
}

void VFXScalerComponent::Describe(engine::TypeBuilder<VFXScalerComponent>& type) {
    type.Class<EntityView>("VFXScalerComponent");
    ENGINE_FIELDS(m_statToUse, m_sceneObjectsToScale);
}

void VFXScalerComponent::Rewind() {
    const std::optional<Fixed> stat = m_entity->TryGetStatValueAsFixed(m_statToUse);
    for (StatScaleData& scaled : m_sceneObjectsToScale) {
        // A SceneSize of 0 would be a division by zero below.
        if (!scaled.Target || scaled.SceneSize == 0) continue;
        // Kept from the first pass only, since later ones would read a scale that has already been
        // multiplied.
        if (!scaled.authoredScale) scaled.authoredScale = scaled.Target->LocalScale();
        // A stat of 6 with a SceneSize of 3 doubles the authored scale; an entity without the stat
        // gets the authored scale back.
        scaled.Target->SetLocalScale(*scaled.authoredScale * (stat ? stat->FloatValue() / scaled.SceneSize : 1));
    }
}

void RotateOnAttackComponent_View::Describe(engine::TypeBuilder<RotateOnAttackComponent_View>& type) {
    type.Class<EntityView>("RotateOnAttackComponent_View");
    ENGINE_FIELDS(m_transformToRotate, m_attackingRotationVector, m_idleRotationVector);
}

void RotateOnAttackComponent_View::Show() {
    if (!m_transformToRotate || !m_unit || !m_unit->AttackComponent() || m_unit->IsDead()) return;
    const engine::Vec3 speed =
        m_unit->AttackComponent()->IsAttacking() ? m_attackingRotationVector : m_idleRotationVector;
    // Multiplied on the right, so the part turns about its own axes. Frame time makes the speed
    // independent of the frame rate: 90 degrees a second over 0.5 seconds are 45.
    m_transformToRotate->SetLocalRotation(m_transformToRotate->LocalRotation() *
                                          engine::Quat::Euler(speed * engine::Clock::DeltaTime()));
}
