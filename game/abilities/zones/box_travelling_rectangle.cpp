/*
 * Moves an active strip through the box, in place of the base's growing area. The opening
 * percentage goes through the curve, which says how far the strip has come, and one of the two
 * extents updates places it: one along the arena's axes, the other along the entity's facing.
 * Closing percentages are dropped, so the strip rests where the last opening one put it. The
 * direction vector is refreshed whenever the transition type may have changed.
 */
#include "game/abilities/zones/box_travelling_rectangle.h"

#include "engine/types/fixed_curve_kind.h"

void TargetZone_Box_TravellingRectangle::Describe(engine::TypeBuilder<TargetZone_Box_TravellingRectangle>& type) {
    type.Class<TargetZone_Box>("TargetZone_Box_TravellingRectangle");
    ENGINE_FIELDS(m_travellingRectangleHeightFraction, m_travellingRectCurve);
}

void TargetZone_Box_TravellingRectangle::Init(const UnitDefinition* unitDef, LockstepEntityReference* parent) {
    TargetZone_Box::Init(unitDef, parent);
    // Has to follow the base Init, which may undo a reversal or choose the direction from the
    // player.
    UpdateDirectionVector();
}

void TargetZone_Box_TravellingRectangle::SetTransitionPercent(Fixed percent, bool transitioningOut) {
    // The base version is not called, so m_transitioningOut is left alone too and a closing call
    // does not turn the travel round.
    if (!transitioningOut) m_transitionPercent = Fixed::Clamp01(percent);
}

void TargetZone_Box_TravellingRectangle::ReverseTransitionType() {
    TargetZone_Box::ReverseTransitionType();
    UpdateDirectionVector();
}

void TargetZone_Box_TravellingRectangle::UpdateDirectionVector() {
    const FixedVec3 forwards = m_entity->Orientation.Forwards2D();
    if (m_transitionType == Transition::AlongZFwd) m_direction = forwards;
    if (m_transitionType == Transition::AlongZReverse) m_direction = FixedVec3() - forwards;
}

// The strip's middle goes from one end of the box to the other, so that half of it lies outside at either end.
void TargetZone_Box_TravellingRectangle::UpdateExtents() {
    FollowEntity();
    FixedVec3& min = m_area.m_extentsMin;
    FixedVec3& max = m_area.m_extentsMax;
    min.x = m_zoneOrigin.x - m_width * Fixed::Half;
    max.x = m_zoneOrigin.x + m_width * Fixed::Half;

    const Travel travel = CurrentTravel();
    // Sideways or no travel leaves the z range as it was.
    if (travel != Travel::Forward && travel != Travel::Reverse) return;
    const Fixed halfHeight = m_height * Fixed::Half;
    const Fixed way = m_height * m_travellingRectCurve.EvaluateFixed(m_transitionPercent);
    const Fixed middle =
        travel == Travel::Forward ? (m_zoneOrigin.z - halfHeight) + way : (m_zoneOrigin.z + halfHeight) - way;
    // With height 10 around z 0, fraction 0.4 and a curve value of 0.25, forward travel puts the
    // middle at -5 + 2.5 = -2.5 and the strip from -4.5 to -0.5.
    min.z = middle - halfHeight * m_travellingRectangleHeightFraction;
    max.z = middle + halfHeight * m_travellingRectangleHeightFraction;
    // This is the strip's trailing edge, seen in the direction of travel.
    m_activeAreaPosition.z = travel == Travel::Forward ? min.z : max.z;
}

// Here the strip never leaves the box, which starts at its origin.
void TargetZone_Box_TravellingRectangle::UpdateRotatableExtents() {
    const Travel travel = CurrentTravel();
    if (travel == Travel::Forward || travel == Travel::Reverse) {
        const FixedVec3 length = m_entity->Orientation.Forwards2D() * m_height;
        const FixedVec3 nearLeft = m_zoneOrigin - HalfNormal() * m_width;
        const FixedVec3 nearRight = m_zoneOrigin + HalfNormal() * m_width;
        const FixedVec3 farLeft = nearLeft + length;
        const FixedVec3 farRight = nearRight + length;

        const Fixed progress = m_travellingRectCurve.EvaluateFixed(m_transitionPercent);
        const Fixed way = travel == Travel::Forward ? progress : Fixed::One - progress;
        // Only the part of the length that the strip does not fill is left to move in. With
        // fraction 0.4 and forward progress 0.25, 0.6 is free: 0.15 lies before the strip and 0.45
        // after it, so it covers 0.15 to 0.55 of the box.
        const Fixed free = Fixed::One - m_travellingRectangleHeightFraction;
        const Fixed before = way * free;
        const Fixed after = (Fixed::One - way) * free;
        // The far corners go backwards by a product of its own: rounded down, it differs from what a subtraction gives.
        m_area.m_verts = {nearLeft + (farLeft - nearLeft) * before, farLeft + (nearLeft - farLeft) * after,
                          farRight + (nearRight - farRight) * after, nearRight + (farRight - nearRight) * before};
    }
    m_area.Measure();
}
