#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "game/core/messages/bound_callback.h"
#include "game/sim/entities/entity.h"
#include "game/units/attacks/attack_info.h"
#include "game/units/stats/unit_stat_modifier.h"

class LockstepAttackable;
class TargetingComponent;
struct AnimationSet;

// Other damage for the victims that a filter selects.
struct AltDamageInfo {
    TargetingComponent* TargetComp;
    Fixed Damage;
    bool UseStatModifier;
};

// What a damage operation may be told beyond its victim.
struct HitOptions {
    KnockbackStrength knockback = KnockbackStrength::None;
    FixedVec3 damageOriginPos = {};                // the victim is pushed away from here
    std::optional<Fixed> customDamageAmount = {};  // in place of the stat; no multiplier applies
    std::optional<HitFXStyle> hitFXStyle = {};     // in place of the component's
    const AltDamageInfo* altDamage = nullptr;      // its filter in place of the component's
};

// Through this an entity deals damage: it knows how much a hit takes from whom, and finds the victims of area attacks.
// Kinds of attack that run in cycles also answer the behaviour tree; here those operations do nothing.
class AttackComponentBase : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<AttackComponentBase>& type);

    enum class AttackShapetype { SingleTarget, Circle, Triangle };

    // Both are forgotten with the object they belong to.
    using OnAttackDelegate = QM::BoundCallback<>;
    using OnDamageUnitDelegate = QM::BoundCallback<LockstepEntity&>;

    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void LockstepSimulate(Fixed timeStep) override;

    // --- Damage. A victim without health is left alone.
    Fixed GetDamageAmount(const LockstepEntity& victim, std::optional<Fixed> defaultValue = std::nullopt,
                          const AltDamageInfo* overrideAltDamage = nullptr) const;
    void ApplyDamageTo(LockstepEntity* victim, const HitOptions& hit = {});
    void ApplyDamageToList(std::span<LockstepEntity* const> victims, const HitOptions& hit = {});
    void ApplyKnockbackTo(LockstepEntity* unitToKnockback, KnockbackStrength strength, FixedVec3 knockbackVector,
                          KnockbackVectorType type);
    void ApplyLifesteal(const LockstepAttackable& victim, Fixed damageAmount);  // before the hit lands
    // The victims; valid until the next area attack.
    const std::vector<LockstepEntity*>& TriggerAOEAttack(FixedVec3 originPos, FixedVec3 direction, Fixed attackRange,
                                                         AttackShapetype aoeSubtype, EntityFactionSet targetFactions,
                                                         std::optional<UnitSubTypes> targetSubTypes = std::nullopt,
                                                         std::optional<Fixed> dmgAmount = std::nullopt);
    virtual void ApplyRangedDamage(LockstepEntity* primaryTarget, KnockbackStrength strength, FixedVec3 damageOriginPos,
                                   const AltDamageInfo* altDamage = nullptr);

    // --- Multipliers on the damage
    UnitStatModifier::Handle ApplyStatBoost(Fixed boostMultiplier, Fixed time);
    void RemoveStatBoost(const UnitStatModifier::Handle& boost) { m_statModifier.RemoveModifier(boost); }
    bool IsModifierActive() const { return m_statModifier.IsModifierActive(); }
    void OverrideModifier(UnitStatModifier modifier) { m_statModifier = std::move(modifier); }

    bool UseAttackDataFromParent() const { return m_useAttackDataFromParent; }
    void SetOnAttackDelegate(OnAttackDelegate onAttack) { m_onAttack = std::move(onAttack); }
    void SetOnDamageUnitDelegate(OnDamageUnitDelegate onDamage) { m_onDamageUnit = std::move(onDamage); }

    // --- What the unit and its behaviour tree ask of an attack that runs in cycles
    virtual bool IsRangedAttack() const { return false; }
    virtual void SetOnAttackTimelineEndedCallback(const QM::BoundCallback<>& /*callback*/) {}
    virtual void TriggerOnAttackTimelineEndedCallback() {}
    virtual void SetAttackEventTimings(const AnimationSet& /*animSet*/, int /*animSequenceIdx*/) {}
    virtual void ResetAttackEventTimings() {}
    virtual void SetNeedToTriggerAttack(bool /*resetAnim*/) {}
    virtual bool IsTargetInsideAttackRadius() const { return false; }
    virtual bool IsTargetCloseEnoughToAttack() const { return false; }
    virtual bool IsTargetInsideCancelRadius() const { return false; }
    virtual bool IsTargetAlive() const { return false; }
    virtual bool IsAttacking() const { return false; }
    virtual std::string TargetName() const { return {}; }
    virtual void BT_SetTarget(const EntityHandle& /*target*/) {}
    virtual LockstepEntity* GetUnitUnderAttack() const { return nullptr; }
    virtual void StopAttack() {}
    virtual void RecalulateRange() {}
    virtual bool BT_CloseEnoughToBeginAttack() const { return false; }

protected:
    // Once for every victim, after its hit.
    virtual void OnApplyDamage(LockstepEntity& victim);

    // Whose stats and attack definition give the damage.
    LockstepEntity& DamageSourceEntity() const;

    bool m_useAttackDataFromParent = false;
    HitFXStyle m_hitFXStyle = HitFXStyle::Normal;
    AttackShapetype m_attackShapeType = AttackShapetype::SingleTarget;
    KnockbackStrength m_KnockbackStrengthForAOE = KnockbackStrength::None;
    engine::Ref<TargetingComponent> m_aoeTargets;
    Fixed m_damagePerHit;
    UnitStatModifier m_statModifier;
    Fixed m_lifestealPercentage;  // 1: all damage dealt comes back as health
    Fixed m_rangedAttackRange;
    Fixed m_triangleAttackLength;
    Fixed m_triangleAttackWidth;

private:
    void Hit(LockstepEntity& victim, const HitOptions& hit);
    void FindVictimsInTriangle(FixedVec3 direction, Fixed range, EntityFactionSet factions,
                               std::optional<UnitSubTypes> subTypes, std::vector<LockstepEntity*>& victims) const;

    engine::Ref<TargetingComponent> m_altDamageConfig;
    bool m_altDamageUsesStatModifier = false;
    std::optional<AltDamageInfo> m_altDamage;
    OnAttackDelegate m_onAttack;
    OnDamageUnitDelegate m_onDamageUnit;
    std::vector<LockstepEntity*> m_areaVictims;
};
const engine::EnumTable& EnumTableOf(AttackComponentBase::AttackShapetype);
