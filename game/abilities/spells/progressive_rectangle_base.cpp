/*
 * Moves a band along an area laid out once at the cast, and hands whoever it newly touches to a
 * hook for derived spells. Each step of the sweep turns the elapsed time into a place on the
 * curve, moves the band there, shows it, and then searches it. Those found are remembered for the
 * rest of the cast, which is what keeps them from being reached twice.
 */
#include "game/abilities/spells/progressive_rectangle_base.h"

#include <algorithm>

#include "engine/types/fixed_curve_kind.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/targeting/targeting_component.h"

void SpellProgressiveRectangleBase::Describe(engine::TypeBuilder<SpellProgressiveRectangleBase>& type) {
    type.Class<SpellBase>("SpellProgressiveRectangleBase");
    ENGINE_FIELDS(m_targetingComponent, m_radiusCheckType, m_usePowerFallOff, m_powerFallOff, m_abilityTotalTime,
                  m_progressCurve, m_nearWidth, m_farWidth, m_length, m_activeZoneWidth, m_vfxParent, m_lifetime);
}

void SpellProgressiveRectangleBase::Init(LockstepEntity* parent, FixedVec3 target) {
    SpellBase::Init(parent, target);
    m_progressTimer = Fixed::Zero;
    m_entitiesEffected.clear();

    const FixedVec3 origin = parent ? parent->Position.Current() : target;
    m_sweep.LayOut(origin, Orientation.Forwards2D(), m_nearWidth, m_farWidth, m_length);

    Present([&] {
        if (m_vfxParent) m_vfxParent->transform().SetLocalPosition({});
    });
}

// In place of an entity's own step: its components stand still.
void SpellProgressiveRectangleBase::LockstepSimulate(Fixed timeStep) {
    m_progressTimer += timeStep;
    // The step that reaches one no longer searches: with a total of 1 second and steps of 0.25,
    // the band is placed for 0.25, 0.5 and 0.75. A total of zero skips the sweep.
    m_transitionPercent = m_abilityTotalTime > 0 ? m_progressTimer / m_abilityTotalTime : Fixed::One;
    if (m_transitionPercent < Fixed::One) {
        m_sweep.MoveBand(m_progressCurve.EvaluateFixed(m_transitionPercent), m_activeZoneWidth);
        m_sweep.ShowBand(m_vfxParent);
        ReachNewEntities();
    }
    // The lifetime runs apart from the sweep, so a shorter one cuts the sweep off.
    if (m_progressTimer >= m_lifetime) Destroy();
}

void SpellProgressiveRectangleBase::ReachNewEntities() {
    std::vector<LockstepEntity*> reached;
    // The query covers the band's extents, and the filter then tests the band itself.
    EntityManager()->GetAllAttackablesInsideRectangle(
        m_sweep.Band().m_extentsMin, m_sweep.Band().m_extentsMax,
        {.factions = m_targetingComponent->GetTargetFactionSet(),
         .affectedSubtypes = m_targetingComponent->GetTargetSubTypes(),
         .sourceEntity = Parent(),
         .checkType = m_radiusCheckType,
         .filter = [this](const LockstepEntity& ent) { return EntityFilterFunction(ent); }},
        reached);
    ApplyToUnitsInsideZone(reached);
    m_entitiesEffected.insert(m_entitiesEffected.end(), reached.begin(), reached.end());
}

// An override that does not call this one loses both the test against the band and the rule that a
// unit is reached once.
bool SpellProgressiveRectangleBase::EntityFilterFunction(const LockstepEntity& ent) const {
    const bool wasReached = std::any_of(m_entitiesEffected.begin(), m_entitiesEffected.end(),
                                        [&](const EntityHandle& reached) { return reached == &ent; });
    return !wasReached && m_sweep.Band().Contains(ent, m_radiusCheckType);
}
