/*
 * Deals an ability's damage through the caster's attack component while the caster is there and
 * has one, and otherwise through an attack built on the entity the ability began. It also picks
 * out generals and towers.
 */
#include "game/abilities/zones/ability_hits.h"

#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/unit_tower.h"

bool IsGeneralOrTower(LockstepEntity& entity) {
    UnitBase* unit = entity.AsUnit();
    return unit && (unit->AsGeneral() || dynamic_cast<UnitTower*>(unit));
}

void HitFor(const EntityHandle& caster, LockstepEntity& begun, std::span<LockstepEntity* const> victims, Fixed damage,
            HitOptions hit) {
    UnitBase* const unit = caster ? caster->AsUnit() : nullptr;
    if (unit && unit->HasAttackComponent()) {
        // The options were passed by value, so this override stays within the call.
        hit.customDamageAmount = damage;
        unit->AttackComponent()->ApplyDamageToList(victims, hit);
        return;
    }
    AttackInfo attack(&begun, damage, hit.hitFXStyle.value_or(HitFXStyle::Normal));
    attack.SetKnockBack(hit.knockback, hit.damageOriginPos, KnockbackVectorType::Source);
    for (LockstepEntity* const victim : victims) {
        if (victim->IsAttackable()) LockstepAttackable::Of(*victim)->ApplyAttack(attack);
    }
}
