#pragma once

#include "game/units/attacks/attack_over_time_component.h"

// A barrel that turns and tilts: its muzzle follows one curve for each, and its model aims at the target.
class AttackComponentTurret : public AttackOverTimeComponent {
public:
    static void Describe(engine::TypeBuilder<AttackComponentTurret>& type);

    void OnCreated() override;
    void OnLateUpdate() override;

protected:
    FixedVec3 CalculateMuzzlePosition(LockstepEntity& entityUnderAttack) override;

private:
    void AimBarrelAt(const LockstepEntity& target);

    engine::Ref<engine::Transform> m_localEntityTransform;  // the unit's body
    engine::Ref<engine::Transform> m_turretAxisTransform;
    float m_maxPitchAngle = 90;
    float m_maxYawAngle = 90;
    FixedVec3 m_turretRootPosition;
    FixedVec3 m_shootingPointOffset;
    std::vector<FixedVec3> m_pitchPositions;
    std::vector<FixedVec3> m_yawPositions;
    engine::Quat m_startRotation;
};
