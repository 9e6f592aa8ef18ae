#pragma once

#include <vector>

#include "game/core/messages/bound_callback.h"
#include "game/core/messages/messaging.h"
#include "game/sim/entities/entity.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/health/lockstep_attackable_knock_back.h"
#include "game/units/projectiles/impact_positions.h"

struct AttackInfo;

namespace Messages {
inline constexpr QM::Message<LockstepEntityReference*> OnUnitKilledByOpponent{"OnUnitKilledByOpponent"};
}

// The health of whatever can be attacked: every hit and every heal goes through ApplyAttack. It also holds the sizes
// that melee reach and shots are measured against.
class LockstepAttackable : public EntityHealth {
public:
    static void Describe(engine::TypeBuilder<LockstepAttackable>& type);
    static LockstepAttackable* Of(const LockstepEntity& entity) {
        return static_cast<LockstepAttackable*>(entity.Attackable());
    }

    void Init(LockstepEntity& entity) override;
    void Deinit() override;

    // --- Hits and heals. Nothing happens to the dead, nor after the match.
    void ApplyAttack(const AttackInfo& attack);
    void ApplyHeal(LockstepEntity* source, Fixed healAmount);
    void Kill();                         // an ordinary hit for all its health: the invincible survive it
    void ForceKill(bool showHealthBar);  // no message, no callback, whatever protects it
    void ForceKillAfterMatch();

    // Who hears of every hit and heal that was applied, in this order. A callback ends with the object it belongs to.
    using OnApplyAttackDelegate = QM::BoundCallback<const AttackInfo&, Fixed>;  // the attack, the damage applied
    void SetOnAttacked(OnApplyAttackDelegate callback);                         // in place of all others
    void AddOnAttacked(OnApplyAttackDelegate callback) { m_onApplyAttack.push_back(std::move(callback)); }

    // --- Health. Whether it is dead: the field IsDead.
    Fixed CurrentHP() const { return m_currentHP; }
    int InitialHP() const { return m_initialHP.IntValue(); }
    void SetCurrentHealth(Fixed health) { m_currentHP = health; }
    void SetInitialHealth(Fixed health, bool setCurrent);
    float GetHealthBarPercentage() const;       // 0 to 1, to be shown
    Fixed GetHealthBarPercentageFixed() const;  // 0 only when no health is left
    bool IsInvincible() const { return m_isInvincible; }
    void SetInvincible(bool invincible) { m_isInvincible = invincible; }

    // --- Knockback
    LockstepAttackableKnockBack& KnockBack() { return m_knockBack; }
    bool IsKnockedBack() const { return m_forcedKnockback || m_knockBack.IsKnockedBack(); }
    bool ForceKnockback() const { return m_forcedKnockback; }
    void SetForceKnockback(bool forced) { m_forcedKnockback = forced; }

    // --- Sizes
    FixedVec3 GetTargetPosition(FixedVec3 srcPos) const;  // for a shot from there; draws two numbers
    FixedVec3 GetExactTargetPosition() const;
    void CalcMeleeAttackRanges(const LockstepAttackable& target, Fixed& meleeRange, Fixed& opponentMeleeRange) const;

    // --- What is shown on it
    float GetHUDBarHeight() const;
    engine::Vec3 GetImpactWorldPositionClosestTo(engine::Vec3 position) const;
    engine::Vec3 BlobShadowWorldPos(int id) const override;

    Fixed CollisionYOfs;
    Fixed MeleeRangeRadius;
    Fixed EllipseAspectRatio;  // stretches both melee radii along the entity's facing; 1 is a circle
    Fixed RangedTargetHeight;
    Fixed RangedTargetRadius;
    Fixed RangedTargetYOfs;
    Fixed RangedTargetZOfs;
    bool AllowHealthBar = true;
    float HealthBarHeight = 0;
    HUDBarType HealthBarType = HUDBarType::HealthBar_Basic_Shortest;

private:
    void DeriveMissingSizes();
    void Die();
    void ApplyKnockback(const AttackInfo& attack);
    bool CanBeKnockedBack() const;
    void PresentAttack(const AttackInfo& attack) const;
    Fixed EllipseScale(FixedVec2 direction) const;

    std::vector<engine::Ref<engine::Transform>> m_blobShadowsAttach;
    float m_blobShadowWidth = 1;
    float m_blobShadowLength = 1;
    engine::Ref<KnockbackConfig> m_knockbackConfig;
    ImpactPositions m_impactPositions;

    LockstepEntity* m_entity = nullptr;
    bool m_isInvincible = false;
    bool m_forcedKnockback = false;
    LockstepAttackableKnockBack m_knockBack;
    std::vector<OnApplyAttackDelegate> m_onApplyAttack;
};
