#pragma once

#include <string>

#include "engine/shown/models/renderer.h"
#include "game/sim/entities/entity.h"
#include "game/units/attacks/attack_component_base.h"

// A ray between a shooter and its target. It lasts the longer the further it reaches, and strikes once on the way.
class BeamProjectileUnit : public LockstepEntity {
public:
    static void Describe(engine::TypeBuilder<BeamProjectileUnit>& type);

    // Once after it was spawned. The ray is drawn from `srcTransform`; without one, from the shooter.
    virtual void SetTarget(engine::Transform* srcTransform, LockstepEntity& target);

    void Init(LockstepEntity* parent, FixedVec3 position) override;
    void LockstepSimulate(Fixed timeStep) override;
    void OnUpdate() override;

protected:
    virtual void GetBeamPositions();

private:
    void Strike();
    void UpdateBeam(float seconds);

    engine::Ref<engine::Transform> m_beamTransform;
    float m_beamBaseLength = 10;  // of its model
    float m_beamSpinRate = 360;   // degrees a second
    Fixed Rate() const { return m_rate > 0 ? m_rate : Fixed::One; }

    Fixed m_rate = Fixed::CreateFromInt(1);
    Fixed m_impactDelay;
    KnockbackStrength m_knockbackStrength = KnockbackStrength::None;
    engine::Ref<engine::SceneObject> m_impactTemplate;
    std::string m_sound;
    float m_fadeOutLength = 0.1f;

    engine::Ref<AttackComponentBase> m_attackComponent;  // its own
    EntityHandle m_sourceEntity;
    engine::Ref<engine::Transform> m_sourceTransform;
    EntityHandle m_targetEntity;
    engine::Vec3 m_localTargetPos;  // from the target's object
    engine::Vec3 m_beamFrom;        // in gameplay space, as m_beamTo
    engine::Vec3 m_beamTo;
    engine::Ref<engine::Renderer> m_beamRenderer;
    float m_beamSpin = 0;
    LockstepScalar m_duration;  // what is left of it
    Fixed m_startDuration;
    bool m_damageApplied = false;
    FixedVec3 m_damageOriginPos;
};
