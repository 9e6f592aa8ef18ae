/*
 * Throws back the units that meet the leading edge of a swarm while it crosses its box. Init finds
 * the box and empties the list of those hit; during the transition in, each simulation step
 * searches a strip around the moving edge and pushes whoever is new there. The push itself carries
 * no damage.
 */
#include "game/abilities/spells/named/bat_swarm_spell_aoe_with_transitions.h"

#include <algorithm>

#include "game/abilities/zones/box.h"
#include "game/sim/entities/entity_manager.h"
#include "game/units/health/lockstep_attackable.h"

using BatSwarm = BatSwarm_SpellAOEWithTransitions;

void BatSwarm::Describe(engine::TypeBuilder<BatSwarm>& type) {
    type.Class<SpellAOEWithTransitions>("BatSwarm_SpellAOEWithTransitions");
    ENGINE_FIELDS(m_knockbackStrength, m_lengthOfBigBatHitZone);
}

void BatSwarm::Init(LockstepEntity* parent, FixedVec3 target) {
    SpellAOEWithTransitions::Init(parent, target);
    m_targetBox = GetComponent<TargetZone_Box>();
    if (!m_targetBox) throw engine::Error("the swarm \"" + Name() + "\" has no box to cross");
    m_entitiesHit.clear();
}

void BatSwarm::LockstepSimulate(Fixed timeStep) {
    SpellAOEWithTransitions::LockstepSimulate(timeStep);
    if (GetSpellState() == SpellState::TransitionIn) ThrowBackThoseAtFront();
}

void BatSwarm::ThrowBackThoseAtFront() {
    // The strip is as wide as the box and reaches half its own length to either side of the edge:
    // with a length of 2 and the edge at z 5 it covers 4 to 6.
    const Fixed front = m_targetBox->GetTransitionEdgeZ();
    const Fixed halfWidth = m_targetBox->Width() * Fixed::Half;
    const Fixed halfLength = m_lengthOfBigBatHitZone * Fixed::Half;
    const Fixed x = Position.Current().x;
    std::vector<LockstepEntity*> met;
    EntityManager()->GetAllAttackablesInsideRectangle(
        FixedVec3(x - halfWidth, Fixed::Zero, front - halfLength),
        FixedVec3(x + halfWidth, Fixed::Zero, front + halfLength),
        {.factions = TargetFactions(), .sourceEntity = this, .checkType = RadiusCheckType::Centre}, met);

    for (LockstepEntity* victim : met) {
        // The strips of successive steps can overlap, so without this list a unit would be thrown
        // again while the edge passes over it.
        if (std::find(m_entitiesHit.begin(), m_entitiesHit.end(), victim) != m_entitiesHit.end()) continue;
        m_entitiesHit.emplace_back(victim);
        AttackInfo push(this, Fixed::Zero, HitFXStyle::Normal);
        // From a unit behind the victim, so that it flies the way the swarm does.
        push.SetKnockBack(m_knockbackStrength, victim->Position.Current() - Orientation.Forwards2D(),
                          KnockbackVectorType::Source);
        LockstepAttackable::Of(*victim)->ApplyAttack(push);
    }
}
