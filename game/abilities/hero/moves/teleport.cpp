/*
 * Moves the hero to the target point in one go when the animation reaches its impact. The hero is
 * out of play from Init until OnCompleted, so also before and after the jump itself.
 */
#include "game/abilities/hero/moves/teleport.h"

#include "game/abilities/hero/steps.h"
#include "game/sim/host/match_player.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/targeting/unit_targeting_component.h"

void HeroAbilityCompTeleport::Describe(engine::TypeBuilder<HeroAbilityCompTeleport>& type) {
    type.Class<HeroAbilityComponentBase>("HeroAbilityCompTeleport");
}

void HeroAbilityCompTeleport::Init(HeroUnit& hero) {
    HeroAbilityComponentBase::Init(hero);
    HeroAbilitySteps::SetInPlay(hero, false);
}

// The order matters: the search for a target has to start from the new place, and FacingAt uses
// the target it finds.
void HeroAbilityCompTeleport::OnImpactEvent() {
    const FixedVec3 destination = m_hero->GetAbilityParams().m_targetPos;
    m_hero->Position.Init(destination);
    if (m_hero->Targeter()) m_hero->Targeter()->FindTarget(true);
    m_hero->Orientation.Init(FacingAt(destination).ToXZAngle());
}

FixedVec2 HeroAbilityCompTeleport::FacingAt(FixedVec3 place) const {
    const UnitTargetingComponent* targeter = m_hero->Targeter();
    if (const LockstepEntity* target = targeter ? targeter->Target() : nullptr) {
        const FixedVec2 way = (target->Position.Current() - place).xz();
        // The target's radius counts as reach: with an aggro range of 8 and a radius of 1, a
        // target 9 away is still faced.
        if (way.Magnitude() <= targeter->AggroRange() + target->GetRadius()) return way;
    }
    // With no target, or one too far off, the hero looks along z in its player's direction of
    // play.
    return {Fixed::Zero, Fixed::CreateFromInt(m_hero->Player()->PlayDirection())};
}

void HeroAbilityCompTeleport::OnCompleted() {
    HeroAbilitySteps::SetInPlay(*m_hero, true);
}
