/*
 * Runs looping effects that turn, scale or lift one transform. Each simulated step evaluates every
 * effect at its phase, applies the value and then advances the phase, all in fixed point. Turning
 * goes into Orientation and lifting into an offset, which OnUpdate later writes to the transform,
 * while scale is written during the step itself. Init has to run first, since it settles which
 * transform is moved.
 */
#include "game/sim/entities/lockstep_animation.h"

#include "engine/fixed/lock_step_entity_hash.h"

void LockstepAnimation::Describe(engine::TypeBuilder<LockstepAnimation>& type) {
    type.Class<ComponentBase>("LockstepAnimation");
    ENGINE_FIELDS(m_targetTransform, m_animEffects);
}

void LockstepAnimation::LockstepAnimInfo::Describe(engine::TypeBuilder<LockstepAnimInfo>& type) {
    type.Record("LockstepAnimInfo");
    ENGINE_FIELDS(Duration, AnimationType, MinValue, MaxValue, SpeedCurve);
}

const engine::EnumTable& EnumTableOf(LockstepAnimation::LockstepAnimInfo::AnimType) {
    // These numbers must match the order of the enumerators, because the table ties each name to a
    // value.
    static constexpr engine::EnumMember members[] = {{"Rotation", 0}, {"Scale", 1}, {"PositionY", 2}};
    static constexpr engine::EnumTable table{"LockstepAnimInfo.AnimType", members};
    return table;
}

void LockstepAnimation::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
                             LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) {
    ComponentBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    Init(FixedVec3::Zero, Fixed::Zero);
}

void LockstepAnimation::Init(FixedVec3 positionOverride, Fixed orientationOverride) {
    // When no target was given this stores the component's own transform; OnUpdate does nothing
    // while the reference is empty.
    m_targetTransform = &TargetTransform();
    Position.Init(positionOverride);
    Orientation.Init(orientationOverride);
}

void LockstepAnimation::LockstepSimulate(Fixed timeStep) {
    // Saving the previous values must come before the effects, or there would be no difference
    // left to interpolate.
    Position.BeforeSimulate();
    Orientation.BeforeSimulate();
    for (LockstepAnimInfo& effect : m_animEffects) {
        // The curve maps the phase to a blend weight between MinValue and MaxValue, using the
        // phase from before this step's advance.
        const Fixed value =
            Fixed::Lerp(effect.MinValue, effect.MaxValue, effect.SpeedCurve.EvaluateFixed(effect.Alpha()));
        Apply(effect, value, timeStep);
        // An effect without a duration keeps its phase.
        if (effect.Duration != Fixed::Zero) effect.SetAlpha(effect.Alpha() + timeStep / effect.Duration);
    }
}

void LockstepAnimation::Apply(const LockstepAnimInfo& effect, Fixed value, Fixed timeStep) {
    using Type = LockstepAnimInfo::AnimType;
    switch (effect.AnimationType) {
        case Type::Rotation:
            // The value is a speed in turns per second: 0.5 over a 0.1 second step adds 0.05
            // turns. Several rotation effects add up, whereas for scale and height the last effect
            // in the list wins.
            Orientation.SetCurrent(Orientation.Current() + timeStep * value);
            break;
        case Type::Scale:
            TargetTransform().SetLocalScale(FixedVec3(value, value, value).ToVector3());
            break;
        case Type::PositionY:
            m_offsetY.y = value;
            break;
    }
}

void LockstepAnimation::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    hash.Add(Position.CalcHashForSyncCheck(), EntitySyncHashID::Position);
    hash.Add(Orientation.CalcHashForSyncCheck(), EntitySyncHashID::Orientation);
    for (const LockstepAnimInfo& effect : m_animEffects) {
        // Scale and height offset are not hashed themselves; the phases they are computed from
        // stand in for them.
        hash.Add(effect.Alpha().RawValue, EntitySyncHashID::ComponentLockstepAnimation);
    }
}

void LockstepAnimation::OnUpdate() {
    if (!m_targetTransform) return;
    engine::Transform& piece = *m_targetTransform;
    // This replaces the local position, so any place the piece should keep must come in through
    // Position.
    piece.SetLocalPosition(Position.Interpolated() + engine::Vec3(m_offsetY.ToVector3()));
    piece.SetLocalRotation(Orientation.InterpolatedOrientationAsQuaternion());
}
