/*
 * Starts a spell at the point it was aimed at, turned like its parent if there is one, and sends
 * the spawn message after its position and orientation are set.
 */
#include "game/abilities/spells/base.h"

#include "game/units/kinds/unit_base.h"
#include "game/units/spawning/entity_placement.h"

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
