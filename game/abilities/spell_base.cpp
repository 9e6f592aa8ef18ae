/*
 * Sets a spell down at its target point, facing as its parent does if it has one, and announces
 * the spawn only once both are set.
 */
#include "game/abilities/spell_base.h"

#include "game/units/entity_placement.h"
#include "game/units/unit_base.h"

void SpellBase::Describe(engine::TypeBuilder<SpellBase>& type) {
    type.Class<LockstepEntity>("SpellBase");
}

void SpellBase::Init(LockstepEntity* parent, FixedVec3 target) {
    LockstepEntity::Init(parent, target);
    Position.Init(target);
    if (parent) Orientation.Init(parent->Orientation.Current());
    QM::Messaging::Dispatch(Messages::OnUnitBeginSpawning, Ref());
}

void SpellBase::OnUpdate() {
    PlaceModel(*this);
}
