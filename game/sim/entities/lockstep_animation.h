#pragma once

#include <vector>

#include "engine/objects/transform.h"
#include "engine/types/fixed_curve_kind.h"
#include "game/sim/entities/entity_component.h"
#include "game/sim/entities/interpolation.h"

// Moves a piece of an entity's model, such as an orbiting orb, in step with the simulation: its place is the same on
// every client and may decide an attack. Its effects loop, and go on where they were when the entity is reused.
class LockstepAnimation : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<LockstepAnimation>& type);

    struct LockstepAnimInfo {
        enum class AnimType { Rotation, Scale, PositionY };
        static void Describe(engine::TypeBuilder<LockstepAnimInfo>& type);

        Fixed Alpha() const { return m_alpha; }
        void SetAlpha(Fixed alpha) { m_alpha = alpha > Fixed::One ? alpha - Fixed::One : alpha; }

        Fixed Duration = Fixed::One;  // seconds a cycle
        AnimType AnimationType = AnimType::PositionY;
        Fixed MinValue;
        Fixed MaxValue = Fixed::One;
        FixedAnimationCurve SpeedCurve;

    private:
        Fixed m_alpha;
    };

    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void Init(FixedVec3 positionOverride, Fixed orientationOverride);  // for owners that place the piece themselves
    void LockstepSimulate(Fixed timeStep) override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;
    void OnUpdate() override;

    engine::Transform& TargetTransform() const { return m_targetTransform ? *m_targetTransform : transform(); }

    LockstepPosition Position;
    LockstepOrientation Orientation;

private:
    void Apply(const LockstepAnimInfo& effect, Fixed value, Fixed timeStep);

    engine::Ref<engine::Transform> m_targetTransform;  // the own one when the template gives none
    std::vector<LockstepAnimInfo> m_animEffects;
    FixedVec3 m_offsetY;
};
const engine::EnumTable& EnumTableOf(LockstepAnimation::LockstepAnimInfo::AnimType);
