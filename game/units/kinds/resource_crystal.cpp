/*
 * Breaks a crystal once an attack has used up its health: Init hooks OnAttacked to the health
 * component, and OnAttacked shows the effect and destroys the entity.
 */
#include "game/units/kinds/resource_crystal.h"

#include "game/sim/host/battle_presentation.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/spawning/entity_placement.h"

void ResourceCrystal::Describe(engine::TypeBuilder<ResourceCrystal>& type) {
    type.Class<LockstepEntity>("ResourceCrystal");
    ENGINE_FIELDS(m_destroyFX);
}

void ResourceCrystal::Init(LockstepEntity* parent, FixedVec3 target) {
    LockstepEntity::Init(parent, target);
    if (IsAttackable()) LockstepAttackable::Of(*this)->SetOnAttacked({this, &ResourceCrystal::OnAttacked});
}

void ResourceCrystal::OnUpdate() {
    PlaceModel(*this);
}

void ResourceCrystal::OnAttacked(const AttackInfo& /*attack*/, Fixed /*damageDone*/) {
    if (!Attackable()->IsDead) return;
    if (m_destroyFX) {
        // One unit above the drawn position, not the simulated one, since the effect is only for
        // show.
        const engine::Vec3 place = Position.Interpolated() + engine::Vec3{0, 1, 0};
        Present([&](BattleLooks& looks) { looks.ShowEffect(*m_destroyFX, place); });
    }
    Destroy();
}
