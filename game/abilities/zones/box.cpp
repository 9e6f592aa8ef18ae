/*
 * Turns how far a spell has opened into the rectangle it covers, and finds the targets inside.
 * Init reads the size and settles the direction; after that each query follows the entity,
 * recomputes the area from m_transitionPercent and searches its upright extents. CurrentTravel
 * combines the transition type with opening or closing, and the edge and both ways of computing
 * the area rest on its answer. A rotatable box also needs the filter, which tests against the
 * turned corners.
 */
#include "game/abilities/zones/box.h"

#include "game/sim/host/match_player.h"

const engine::EnumTable& EnumTableOf(TargetZone_Box::Transition) {
    static constexpr engine::EnumMember members[] = {
        {"Auto", 0}, {"AlongZFwd", 1}, {"AlongZReverse", 2}, {"AlongXEvenly", 3}};
    static constexpr engine::EnumTable table{"Transition", members};
    return table;
}

const engine::EnumTable& EnumTableOf(TargetZone_Box::EntitySourceType) {
    static constexpr engine::EnumMember members[] = {{"InFront", 0}, {"Center", 1}};
    static constexpr engine::EnumTable table{"EntitySourceType", members};
    return table;
}

void TargetZone_Box::Describe(engine::TypeBuilder<TargetZone_Box>& type) {
    type.Class<TargetZone>("TargetZone_Box");
    ENGINE_FIELDS(m_transitionType, m_entityTransitionType, m_radiusCheckType, m_width, m_height, m_rotatable,
                  m_autoTransition);
}

void TargetZone_Box::Init(const UnitDefinition* unitDef, LockstepEntityReference* parent) {
    TargetZone::Init(unitDef, parent);
    if (unitDef && unitDef->TargetZoneDef()) {
        m_width = unitDef->TargetZoneDef()->GetFixed("width", m_width);
        m_height = unitDef->TargetZoneDef()->GetFixed("height", m_height);
    }
    // Cleared because UpdateExtents leaves z untouched when there is no travel, and a reused
    // object would otherwise keep its previous range.
    m_area.m_extentsMin = m_area.m_extentsMax = FixedVec3();

    // The spell that used this pooled object before may have left it reversed.
    if (m_transitionIsReversed) ReverseTransitionType();
    // The flag has to remember this, since the type is overwritten just below and no longer reads
    // Auto when the object is initialised again. A rotatable box left on Auto gets no direction
    // and so no travel.
    m_autoTransition = m_autoTransition || (!m_rotatable && m_transitionType == Transition::Auto);
    if (m_autoTransition) {
        const MatchPlayer* const player = m_entity->Player();
        // Player index 0 opens towards positive z. Every other index, and an entity without a
        // player, opens towards negative z.
        m_transitionType = player && player->PlayerIdx() == 0 ? Transition::AlongZFwd : Transition::AlongZReverse;
    }
    FollowEntity();  // the edge may be asked for before the first query
    UpdateExtents();
}

void TargetZone_Box::SetTransitionPercent(Fixed percent, bool transitioningOut) {
    TargetZone::SetTransitionPercent(percent, transitioningOut);
}

void TargetZone_Box::SetBoxSize(Fixed width, Fixed height) {
    m_width = width;
    m_height = height;
}

// Only the two z directions have an opposite. Other types return before the flag changes, so a set
// flag always means there is a swap for Init to undo.
void TargetZone_Box::ReverseTransitionType() {
    if (m_transitionType == Transition::AlongZFwd) {
        m_transitionType = Transition::AlongZReverse;
    } else if (m_transitionType == Transition::AlongZReverse) {
        m_transitionType = Transition::AlongZFwd;
    } else {
        return;
    }
    m_transitionIsReversed = !m_transitionIsReversed;
}

std::vector<LockstepEntity*>& TargetZone_Box::GetTargetEntities() {
    FollowEntity();
    if (m_rotatable) {
        UpdateRotatableExtents();
    } else {
        UpdateExtents();
    }
    return FindInRectangle(m_area.m_extentsMin, m_area.m_extentsMax, m_radiusCheckType);
}

bool TargetZone_Box::EntityFilterFunction(LockstepEntity& ent) const {
    // The search works on upright extents, and the bounds of a turned box include corners outside
    // it, so a rotatable box needs this exact test as well.
    return TargetZone::EntityFilterFunction(ent) && (!m_rotatable || m_area.Contains(ent, m_radiusCheckType));
}

// --- The area

TargetZone_Box::Travel TargetZone_Box::CurrentTravel() const {
    switch (m_transitionType) {
        case Transition::AlongZFwd:
            // Closing swaps the end at which the area is anchored. With height 10 around z 0 and
            // 30 percent open, a forward box covers -5 to -2 while opening but 2 to 5 while
            // closing, so it shrinks towards the far end.
            return m_transitioningOut ? Travel::Reverse : Travel::Forward;
        case Transition::AlongZReverse:
            return m_transitioningOut ? Travel::Forward : Travel::Reverse;
        case Transition::AlongXEvenly:
            return Travel::Sideways;
        default:
            return Travel::None;
    }
}

Fixed TargetZone_Box::GetTransitionEdgeZ() const {
    switch (CurrentTravel()) {
        case Travel::Forward:
            return m_area.m_extentsMin.z + m_height * m_transitionPercent;
        case Travel::Reverse:
            return m_area.m_extentsMax.z - m_height * m_transitionPercent;
        default:
            // Without travel along z there is no such edge. The zero cannot be told from a real
            // edge at z 0, so callers need to know the transition type.
            return Fixed::Zero;
    }
}

void TargetZone_Box::UpdateExtents() {
    FixedVec3& min = m_area.m_extentsMin;
    FixedVec3& max = m_area.m_extentsMax;
    const FixedVec3 origin = m_zoneOrigin;
    min.x = origin.x - m_width * Fixed::Half;
    max.x = origin.x + m_width * Fixed::Half;
    switch (CurrentTravel()) {
        case Travel::Forward:
            min.z = origin.z - m_height * Fixed::Half;
            max.z = min.z + m_height * m_transitionPercent;
            break;
        case Travel::Reverse:
            max.z = origin.z + m_height * Fixed::Half;
            min.z = max.z - m_height * m_transitionPercent;
            break;
        case Travel::Sideways:
            // Replaces the full width set above, growing from the middle to both sides: width 8 at
            // 50 percent reaches 2 either way. The length is complete from the start.
            max.x = origin.x + m_width * (m_transitionPercent * Fixed::Half);
            min.x = origin.x - m_width * (m_transitionPercent * Fixed::Half);
            min.z = origin.z - m_height * Fixed::Half;
            max.z = origin.z + m_height * Fixed::Half;
            break;
        case Travel::None:
            break;
    }
}

FixedVec3 TargetZone_Box::HalfNormal() const {
    const FixedVec3 forwards = m_entity->Orientation.Forwards2D();
    // A quarter turn in the ground plane: facing (0, 0, 1) gives (0.5, 0, 0).
    return FixedVec3(forwards.z, Fixed::Zero, -forwards.x) * Fixed::Half;
}

void TargetZone_Box::UpdateRotatableExtents() {
    GetRotatableExtents(m_zoneOrigin, m_entity->Orientation.Forwards2D(), HalfNormal(), m_area.m_verts);
    m_area.Measure();
}

// Every client must round alike: the products are formed in this order.
void TargetZone_Box::GetRotatableExtents(FixedVec3 origin, FixedVec3 forwards, FixedVec3 halfNormal,
                                         ZoneArea::Corners& activeVerts) const {
    const bool centred = m_entityTransitionType == EntitySourceType::Center;
    const FixedVec3 halfLength = (forwards * Fixed::Half) * m_height;
    const Fixed open = m_height * m_transitionPercent;
    const Travel travel = CurrentTravel();

    // The normal is half a unit long, so multiplying by the whole width gives the distance from
    // the middle to one side: width 8 gives 4.
    const FixedVec3 side = halfNormal * (travel == Travel::Sideways ? m_width * m_transitionPercent : m_width);
    const FixedVec3 left = origin - side;
    const FixedVec3 right = origin + side;

    if (travel == Travel::None) {
        activeVerts = {};
    } else if (travel == Travel::Reverse) {
        // Reverse travel starts at the far end. With height 10 and 3 of it open, a centred box
        // covers 2 to 5 ahead of its origin, and one in front covers 7 to 10. Corners go near
        // left, far left, far right, near right in every branch.
        if (centred) {
            const FixedVec3 farLeft = left + halfLength;
            const FixedVec3 farRight = right + halfLength;
            activeVerts = {farLeft - forwards * open, farLeft, farRight, farRight - forwards * open};
        } else {
            const FixedVec3 nearEdge = forwards * (m_height - open);
            const FixedVec3 farEdge = forwards * m_height;
            activeVerts = {left + nearEdge, left + farEdge, right + farEdge, right + nearEdge};
        }
    } else {
        const FixedVec3 nearLeft = centred ? left - halfLength : left;
        const FixedVec3 nearRight = centred ? right - halfLength : right;
        // Sideways travel uses the full length at once, because its opening is already contained
        // in the side offset.
        const FixedVec3 length = forwards * (travel == Travel::Sideways ? m_height : open);
        activeVerts = {nearLeft, nearLeft + length, nearRight + length, nearRight};
    }
}
