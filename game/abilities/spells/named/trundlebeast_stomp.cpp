/*
 * Places the stomp with its parent as it is cast, sets off the hero's animation and a camera
 * shake, and then keeps the model in place.
 */
#include "game/abilities/spells/named/trundlebeast_stomp.h"

#include "game/sim/host/battle_presentation.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/spawning/entity_placement.h"

void TrundlebeastStomp::Init(LockstepEntity* parent, FixedVec3 target) {
    LockstepEntity::Init(parent, target);
    StandWithParent(*this, parent);
    Present([&](BattleShots& shots) {
        // A missing parent, or one that is no hero, only loses the animation; the camera shakes
        // all the same.
        UnitBase* const unit = parent ? parent->AsUnit() : nullptr;
        engine::Animator* const animator = unit && unit->AsHero() ? unit->GetAnimator() : nullptr;
        if (animator) animator->SetTrigger("HeroAbility");
        shots.ShakeCamera(CameraShake::Big);
    });
}

void TrundlebeastStomp::OnUpdate() {
    PlaceModel(*this);
}
