#pragma once

#include <deque>

#include "engine/shown/materials/material.h"
#include "engine/shown/models/mesh.h"
#include "engine/shown/motion/curve.h"
#include "game/sim/entities/entity.h"
#include "game/units/attacks/attack_info.h"

class GeneralAbilityComp_LordArgentorLightningHammer;

// Strikes once, a while after it was dropped, and sends an arc of lightning to everybody it hits. Arcs jump on to those
// nearby. It stays until the last arc has faded.
class LordArgentorLightningHammer : public LockstepEntity {
public:
    static void Describe(engine::TypeBuilder<LordArgentorLightningHammer>& type);
    LordArgentorLightningHammer();
    ~LordArgentorLightningHammer() override;

    void Init(LockstepEntity* parent, FixedVec3 target) override;
    void DeInit() override;
    void LockstepSimulate(Fixed timeStep) override;
    void OnUpdate() override;

    class LightningArcAttack;
    const std::deque<LightningArcAttack>& Arcs() const { return m_lightningArcAttacks; }  // in order of creation

private:
    GeneralAbilityComp_LordArgentorLightningHammer* GeneralAbility() const;  // none once the general has left
    void Strike();
    // Picks everybody within reach whom this use hasn't picked yet, and sends an arc to each.
    std::vector<LockstepEntity*> FindUnitsInRange(FixedVec3 originPos, Fixed radius, int arcJumpCount,
                                                  bool useInitialHitRandomOffset);
    FixedVec3 DrawArcOrigin(FixedVec3 originPos, const LockstepEntity& target, bool useInitialHitRandomOffset) const;
    bool HasFinished() const;

    // --- Content
    Fixed m_impactTime = Fixed::One;       // seconds from its spawn to the strike
    Fixed m_minimumLifeTime = Fixed::One;  // seconds
    KnockbackStrength m_knockbackStrength = KnockbackStrength::High;
    Fixed m_arcOriginInitialHitRandomOffsetRadius = Fixed::One;
    Fixed m_arcOriginRandomOffsetRadius = Fixed::One;  // of a jump's start, in turns
    Fixed m_arcExpandSpeed;                            // 1: at its target after a second
    Fixed m_arcCooldownTime = Fixed::One;              // seconds
    engine::Ref<engine::Mesh> m_lightningArcMesh;
    engine::Ref<engine::Material> m_lightningArcMaterial;
    float m_arcWidth = 3;
    engine::Curve m_effectSpeedArcPropertyCurve;
    engine::Curve m_distortionStrengthXArcPropertyCurve;
    engine::Curve m_distortionStrengthYArcPropertyCurve;
    engine::Curve m_amplitudeArcPropertyCurve;
    engine::Curve m_frequencyModifierArcPropertiesCurve;
    engine::Curve m_thicknessModifierArcPropertiesCurve;
    engine::Curve m_fadeInArcPropertiesCurve;
    engine::Curve m_fadeOutArcPropertiesCurve;

    EntityHandle m_general;
    Fixed m_timer;  // seconds since its spawn
    Fixed m_chainArcFindUnitRadius;
    Fixed m_arcLightningDamage;
    int m_maxJumpCount = 0;
    Fixed m_damageReductionPerJump;
    std::deque<LightningArcAttack> m_lightningArcAttacks;  // arcs add others while they are stepped: they must not move
};

// Lightning on its way to one target: it grows, strikes, searches others to jump to, and fades.
class LordArgentorLightningHammer::LightningArcAttack {
public:
    enum class State { VisuallyExpandArc, DealDamage, FindUnitsInRange, Cooldown, Done };

    LightningArcAttack(LordArgentorLightningHammer& hammer, FixedVec3 origin, LockstepEntity& target, int jumpCount);

    void LockstepSimulate(Fixed timeStep);  // one state a frame
    void Update();                          // draws it
    State GetState() const { return m_arcState; }
    bool IsDone() const { return m_arcState == State::Done; }
    const EntityHandle& Target() const { return m_targetEntity; }

private:
    void LockstepSimulate_ExpandArc(Fixed timeStep);
    void LockstepSimulate_DealDamage();
    void LockstepSimulate_FindUnitsInRange();
    void LockstepSimulate_Cooldown(Fixed timeStep);
    void ShowImpact(LockstepEntity& target) const;
    void SetMaterialValues();

    LordArgentorLightningHammer& m_hammer;
    State m_arcState = State::VisuallyExpandArc;
    EntityHandle m_targetEntity;
    FixedVec3 m_originArcAttack;
    int m_arcJumpCount;  // 0: from the strike itself
    LockstepScalar m_arcProgress;
    Fixed m_cooldownTimer;

    // --- Only shown
    std::unique_ptr<engine::Material> m_material;  // its own; none where the hammer has none
    engine::Vec3 m_shownTarget;                    // stays where the target was last
    float m_targetEntityAliveOrDeadFadeMultiplier = 1;
    float m_randomVariantModifier = 1;
};
