#pragma once

#include <string>
#include <vector>

#include "engine/shown/models/particle_system.h"
#include "engine/shown/models/renderer.h"
#include "game/sim/entities/entity.h"
#include "game/units/attacks/attack_component_base.h"

// One ranged attack on its way: an arrow, a rock, a cannon ball. It flies from where it was spawned, strikes through an
// attack component of its own when it arrives, and lingers a moment for its effects to end.
class ProjectileUnit : public LockstepEntity {
public:
    static void Describe(engine::TypeBuilder<ProjectileUnit>& type);

    enum class MoveMode { LerpToTarget, StraightLine };
    enum class State { Alive, Impact };

    // Once after it was spawned: what it flies at, or which way.
    virtual void SetTarget(LockstepEntity& target);
    virtual void SetTarget(FixedVec3 direction);

    State CurrentState() const { return m_state; }
    LockstepEntity* Target() const { return m_targetEntity.Get(); }  // none once it will miss

    void Init(LockstepEntity* parent, FixedVec3 position) override;
    void LockstepSimulate(Fixed timeStep) override;
    void OnUpdate() override;

protected:
    virtual void CalculateLerpRateAndArcHeight();
    virtual void LockstepSimulate_Alive(Fixed timeStep);
    virtual void LockstepSimulate_Impact(Fixed timeStep);
    virtual bool LockstepSimulateMovement(Fixed timeStep);  // true: the flight is over

    void BeginImpact();  // it flies no more
    void ShowImpact(engine::Vec3 place);
    void SpawnUnitOnImpact();
    void FaceAlong(FixedVec3 direction);
    void PlaceModel();

    MoveMode m_moveMode = MoveMode::StraightLine;
    Fixed m_speed = Fixed::CreateFromInt(1);
    Fixed m_maxRange = Fixed::CreateFromInt(20);  // of a straight shot; a lob over less rises less
    Fixed m_maxArcHeight = Fixed::CreateFromInt(2);
    Fixed m_collisionRadius = Fixed::CreateRaw(1024);
    KnockbackStrength m_knockbackStrength = KnockbackStrength::None;
    engine::Ref<engine::SceneObject> m_impactTemplate;
    std::string m_spawnUnitOnImpact;
    Fixed m_despawnDelay = Fixed::CreateFromInt(1);
    engine::Ref<engine::Transform> m_alignToVelocity;
    std::vector<engine::Ref<engine::SceneObject>> m_disableOnImpact;
    std::vector<engine::Ref<engine::TrailRenderer>> m_trailRenderers;
    std::vector<engine::Ref<engine::ParticleSystem>> m_particleEffects;
    std::string m_sound;

    engine::Ref<AttackComponentBase> m_attackComponent;  // its own
    State m_state = State::Alive;
    FixedVec3 m_sourcePos;
    FixedVec3 m_targetPos;
    FixedVec3 m_targetPosOfs;  // from the target entity
    EntityHandle m_targetEntity;
    Fixed m_despawnTimer;
    int m_frameCounter = 0;  // rendered frames since the launch
    Fixed m_lerpToTarget;    // how much of the way is done, 0 to 1
    Fixed m_lerpRate = Fixed::CreateFromInt(1);
    Fixed m_arcHeight;
    bool m_firstSimFrame = false;
    bool m_destinationReached = false;
    LockstepPosition m_velocityDir;  // the last step, blended like a position

private:
    void ResetEffects();
    void StartEffects();
    void FollowTarget();
    void MoveAlongArc(Fixed timeStep);
    void FindWhatItTouches();
};
const engine::EnumTable& EnumTableOf(ProjectileUnit::MoveMode);
