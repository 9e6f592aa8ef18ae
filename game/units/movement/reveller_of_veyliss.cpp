/*
 * Adds a sine to the x of the steering direction while the unit heads along the line to its
 * target. Init reads the wave's width and speed from the movement definition.
 * MoveWithSteeringAndTurns then advances the wave's clock and hands the bent direction straight to
 * MoveWithSteering.
 */
#include "game/units/movement/reveller_of_veyliss.h"

#include "game/units/kinds/unit_base.h"
#include "game/units/targeting/unit_targeting_component.h"

void MoveComponentRevellerOfVeyliss::Describe(engine::TypeBuilder<MoveComponentRevellerOfVeyliss>& type) {
    type.Class<MoveComponentGround>("MoveComponentRevellerOfVeyliss");
}

void MoveComponentRevellerOfVeyliss::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef,
                                          FixedVec3 target, LockstepEntityManager* entityMgr, MatchPlayer* player,
                                          Fixed speedModifier) {
    MoveComponentGround::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    m_timeStep = Fixed::Zero;
    // Without a definition the multipliers keep the values they have.
    if (!m_unitDef || !m_unitDef->MovementDef()) return;
    m_widthMultiplier = m_unitDef->MovementDef()->GetFixed("waveWidth", Fixed::One);
    m_speedMultiplier = m_unitDef->MovementDef()->GetFixed("waveSpeed", Fixed::One);
}

void MoveComponentRevellerOfVeyliss::MoveWithSteeringAndTurns(FixedVec2 targetDir, Fixed speed, Fixed timeStep) {
    if (LeadsAlongLineToTarget(targetDir)) {
        // The clock runs only while weaving, so after a break the wave goes on from where it
        // stopped. The sine stays within -1 and 1: at its peak, a width of 1 turns (0, 1) into (1,
        // 1).
        m_timeStep = m_timeStep + timeStep;
        // To the side as the arena lies, whatever the heading.
        targetDir.x = targetDir.x + Fixed::Sin(m_timeStep * m_speedMultiplier) * m_widthMultiplier;
    }
    MoveWithSteering(targetDir, speed, timeStep);
}

bool MoveComponentRevellerOfVeyliss::LeadsAlongLineToTarget(FixedVec2 targetDir) const {
    const UnitTargetingComponent* targeter = m_unit ? m_unit->Targeter() : nullptr;
    const LockstepEntity* target = targeter ? targeter->Target() : nullptr;
    if (!target) return false;
    const FixedVec2 toTarget = (target->Position.Current() - m_entity->Position.Current()).xz();
    // Above one half means within 60 degrees of the line. The absolute value lets moving directly
    // away from the target count as well.
    return Fixed::Abs(FixedVec2::Dot(targetDir.Normalized(), toTarget.Normalized())) > Fixed::Half;
}
