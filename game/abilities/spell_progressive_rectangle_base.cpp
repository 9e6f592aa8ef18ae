/*
 * Sweeps a strip along a widening or narrowing four-cornered area in front of the caster and
 * applies the spell to those it reaches. Init lays out the whole area once; each step then moves
 * the strip, shows it and looks for entities in it. Those reached are remembered until the next
 * Init, so each is affected once.
 */
#include "game/abilities/spell_progressive_rectangle_base.h"

#include <algorithm>

#include "engine/types/fixed_curve_kind.h"
#include "game/sim/battle_presentation.h"
#include "game/units/gameplay_space.h"
#include "game/units/targeting_component.h"

void SpellProgressiveRectangleBase::Describe(engine::TypeBuilder<SpellProgressiveRectangleBase>& type) {
    using Self = SpellProgressiveRectangleBase;
    type.Class<SpellBase>("SpellProgressiveRectangleBase");
    type.Field("m_targetingComponent", &Self::m_targetingComponent);
    type.Field("m_radiusCheckType", &Self::m_radiusCheckType);
    type.Field("m_usePowerFallOff", &Self::m_usePowerFallOff);
    type.Field("m_powerFallOff", &Self::m_powerFallOff);
    type.Field("m_abilityTotalTime", &Self::m_abilityTotalTime);
    type.Field("m_progressCurve", &Self::m_progressCurve);
    type.Field("m_nearWidth", &Self::m_nearWidth);
    type.Field("m_farWidth", &Self::m_farWidth);
    type.Field("m_length", &Self::m_length);
    type.Field("m_activeZoneWidth", &Self::m_activeZoneWidth);
    type.Field("m_vfxParent", &Self::m_vfxParent);
    type.Field("m_lifetime", &Self::m_lifetime);
}

void SpellProgressiveRectangleBase::Init(LockstepEntity* parent, FixedVec3 target) {
    SpellBase::Init(parent, target);
    m_progressTimer = Fixed::Zero;
    m_entitiesEffected.clear();

    const FixedVec3 origin = parent ? parent->Position.Current() : target;
    const FixedVec3 forwards = Orientation.Forwards2D();
    // Half of the sideways direction, so that multiplying by a full width gives the offset to one
    // side. Facing (0, 0, 1) it is (0.5, 0, 0), and a near width of 4 puts the near corners at -2
    // and 2.
    const FixedVec3 halfNormal = FixedVec3(forwards.z, Fixed::Zero, -forwards.x) * Fixed::Half;
    // The order is near left, far left, far right, near right. MoveStrip unpacks the corners in
    // this order.
    m_rectangleShapeVerts = {
        origin - halfNormal * m_nearWidth, (origin - halfNormal * m_farWidth) + forwards * m_length,
        (origin + halfNormal * m_farWidth) + forwards * m_length, origin + halfNormal * m_nearWidth};
    // Measured on the left side only; the right one mirrors it and is as long.
    m_maxSideMagnitude = (m_rectangleShapeVerts[1] - m_rectangleShapeVerts[0]).Magnitude();

    Present([&](BattlePresentation&) {
        if (m_vfxParent) m_vfxParent->transform().SetLocalPosition({});
    });
}

// In place of an entity's own step: its components stand still.
void SpellProgressiveRectangleBase::LockstepSimulate(Fixed timeStep) {
    m_progressTimer += timeStep;
    // A total time of zero counts as finished at once, which also avoids dividing by zero.
    m_transitionPercent = m_abilityTotalTime > 0 ? m_progressTimer / m_abilityTotalTime : Fixed::One;
    // The step that reaches the full time no longer moves the strip or looks for entities. The
    // spell itself stays until m_lifetime, which is checked apart from this; a shorter lifetime
    // cuts the sweep off.
    if (m_transitionPercent < Fixed::One) {
        MoveStrip();
        ShowStrip();
        ReachNewEntities();
    }
    if (m_progressTimer >= m_lifetime) Destroy();
}

void SpellProgressiveRectangleBase::MoveStrip() {
    const auto& [nearLeft, farLeft, farRight, nearRight] = m_rectangleShapeVerts;
    const FixedVec3 leftSide = farLeft - nearLeft;
    const FixedVec3 rightSide = farRight - nearRight;
    const Fixed progress = m_progressCurve.EvaluateFixed(m_transitionPercent);
    // Distance of the strip's front from the near corners, along the sides. With sides of 10, a
    // progress of 0.5 and a zone width of 2, the back is at 5 and the front at 7; late in the
    // sweep the front passes the far corners.
    const Fixed frontEdge = progress * m_maxSideMagnitude + m_activeZoneWidth;

    m_activeZone.m_verts = {nearLeft + leftSide * progress, nearLeft + leftSide.Normalized() * frontEdge,
                            nearRight + rightSide.Normalized() * frontEdge, nearRight + rightSide * progress};
    // The extents used by the search and the display belong to these corners, so they are measured
    // anew after every move.
    m_activeZone.Measure();
}

void SpellProgressiveRectangleBase::ReachNewEntities() {
    std::vector<LockstepEntity*> reached;
    // The search covers only the strip's extents; the filter then narrows it to the strip's real
    // shape and drops those reached before.
    EntityManager()->GetAllAttackablesInsideRectangle(
        m_activeZone.m_extentsMin, m_activeZone.m_extentsMax,
        {.factions = m_targetingComponent->GetTargetFactionSet(),
         .affectedSubtypes = m_targetingComponent->GetTargetSubTypes(),
         .sourceEntity = Parent(),
         .checkType = m_radiusCheckType,
         .filter = [this](const LockstepEntity& ent) { return EntityFilterFunction(ent); }},
        reached);
    // Called even when nobody new was reached, so overrides must cope with an empty list.
    ApplyToUnitsInsideZone(reached);
    m_entitiesEffected.insert(m_entitiesEffected.end(), reached.begin(), reached.end());
}

bool SpellProgressiveRectangleBase::EntityFilterFunction(const LockstepEntity& ent) const {
    const bool wasReached = std::any_of(m_entitiesEffected.begin(), m_entitiesEffected.end(),
                                        [&](const EntityHandle& reached) { return reached == &ent; });
    return !wasReached && m_activeZone.Contains(ent, m_radiusCheckType);
}

void SpellProgressiveRectangleBase::ShowStrip() {
    Present([&](BattlePresentation&) {
        if (!m_vfxParent) return;
        const engine::Vec3 sum = (m_activeZone.m_extentsMin + m_activeZone.m_extentsMax).ToVector3();
        m_vfxParent->transform().SetPosition(GameplaySpaceToWorldSpace(sum / 2));
    });
}
