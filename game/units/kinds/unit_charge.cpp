/*
 * Adds a charge attack to the common unit: two more clips at set-up, and a strike that shows its
 * effect, damages the current target by the charge stat, plays a sound and then reports its end.
 */
#include "game/units/kinds/unit_charge.h"

#include "game/sim/host/battle_presentation.h"
#include "game/units/animation/unit_effects_manager.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/targeting/unit_targeting_component.h"

void UnitCharge::Describe(engine::TypeBuilder<UnitCharge>& type) {
    type.Class<UnitBase>("UnitCharge");
    ENGINE_FIELDS(m_audioID_chargeImpactId);
}

void UnitCharge::InitAnimations() {
    UnitBase::InitAnimations();
    if (!GetAnimationMetaData()) return;
    // Drawn after the variants of the base, an order that must stay.
    AssignRandomAnimationVariant("Charge");
    AssignRandomAnimationVariant("ChargeAttack");
}

void UnitCharge::TriggerChargeAttack(const std::function<void()>& onAttackTimelineEnded) {
    if (UnitEffectsManager* effects = UnitFX()) effects->PlayEffectGroup("ChargeImpact", Position.Interpolated());
    // Without these no damage is dealt, but sound and callback still follow.
    if (HasAttackComponent() && Targeter()) {
        HitOptions impact;
        impact.customDamageAmount = GetStatValueAsFixed(UnitStatType::ChargeDamage);
        AttackComponent()->ApplyDamageTo(Targeter()->Target(), impact);
    }
    Present([&](BattleSound& sound) { sound.PlaySound(m_audioID_chargeImpactId, Position.Interpolated()); });
    if (onAttackTimelineEnded) onAttackTimelineEnded();
}
