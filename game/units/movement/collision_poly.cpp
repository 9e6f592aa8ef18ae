/*
 * Pushes circles out of one-sided walls and answers distance queries on the ground plane, where a
 * 2D y is the world's z. UpdateWorldVerts turns local vertices into segments, and the queries read
 * just those segments, so it has to run again after the vertices or the transform change.
 * CollisionPolyManager collects the polygons below its object and passes each query through them
 * in turn.
 */
#include "game/units/movement/collision_poly.h"

#include "engine/objects/scene_object.h"

void CollisionPoly::Segment::Describe(engine::TypeBuilder<Segment>& type) {
    type.Record("CollisionPoly.Segment");
    ENGINE_FIELDS(start, vec, length, lengthSquared, normal);
}

void CollisionPoly::Describe(engine::TypeBuilder<CollisionPoly>& type) {
    type.Class<engine::Component>("CollisionPoly");
    ENGINE_FIELDS(m_localVerts, m_worldVerts, m_segments, m_isClosed);
}

CollisionPoly::Segment CollisionPoly::Segment::Between(FixedVec2 start, FixedVec2 end) {
    Segment segment;
    segment.start = start;
    segment.vec = end - start;
    segment.length = segment.vec.Magnitude();
    segment.lengthSquared = segment.vec.MagnitudeSquared();
    const FixedVec2 direction = segment.vec.Normalized();
    // A quarter turn to the left: a wall running along (1, 0) gets the normal (0, 1). The order of
    // the vertices thus decides which side is open.
    segment.normal = FixedVec2(-direction.y, direction.x);
    return segment;
}

void CollisionPoly::UpdateWorldVerts() {
    m_worldVerts.clear();
    m_segments.clear();
    for (const engine::Vec3 local : m_localVerts) {
        const engine::Vec3 world = transform().TransformPoint(local);
        m_worldVerts.emplace_back(Fixed::CreateFromFloat(world.x), Fixed::CreateFromFloat(world.z));
    }
    const std::size_t count = m_worldVerts.size();
    // Four vertices make three walls when open and four when closed, the last leading back to the
    // first. Adding to i rather than subtracting from the unsigned count keeps an empty list from
    // wrapping around.
    for (std::size_t i = 0; i + (m_isClosed ? 0 : 1) < count; ++i) {
        m_segments.push_back(Segment::Between(m_worldVerts[i], m_worldVerts[(i + 1) % count]));
    }
}

// Each push moves p before the next wall is tested, so the order of the walls can affect the
// result.
FixedVec2 CollisionPoly::CollideCircle(FixedVec2 p, Fixed radius) const {
    for (const Segment& wall : m_segments) {
        const FixedVec2 fromStart = p - wall.start;
        if (wall.length == 0) continue;  // two vertices on one spot
        // The cross product over the length is the signed distance, positive on the normal's side.
        // For a wall from (0, 0) to (4, 0) and p at (1, 0.5) it is 2 / 4 = 0.5.
        const Fixed distance = (fromStart.y * wall.vec.x - fromStart.x * wall.vec.y) / wall.length;
        // A centre on the line or behind it is let through, which makes the wall one-sided.
        if (distance <= 0 || distance >= radius) continue;

        // A share of the wall's length, not a distance: 4 / 16 = 0.25 in the same example.
        const Fixed along = FixedVec2::Dot(fromStart, wall.vec) / wall.lengthSquared;
        if (along >= 0 && along <= Fixed::One) {
            // A radius of 1 at distance 0.5 is pushed by 0.5 and then just touches the wall.
            p += wall.normal * (radius - distance);
            continue;
        }
        // Beside the wall the nearest point is a corner, so the circle is pushed straight away
        // from that corner.
        const FixedVec2 fromEnd = along > Fixed::One ? fromStart - wall.vec : fromStart;
        const Fixed squared = fromEnd.MagnitudeSquared();
        if (squared >= radius * radius) continue;
        const Fixed length = Fixed::Sqrt(squared);
        if (length > 0) p += (fromEnd / length) * (radius - length);
    }
    return p;
}

FixedVec2 CollisionPoly::CalcNearestPointOnSegment(FixedVec2 point, const Segment& segment) {
    const FixedVec2 direction = segment.vec.Normalized();
    const Fixed along = FixedVec2::Dot(point - segment.start, direction);
    // The clamp keeps the point on the wall: 6 along a wall of length 4 gives its end.
    return segment.start + direction * Fixed::Clamp(along, Fixed::Zero, segment.length);
}

FixedVec2 CollisionPoly::GetClosestPoint(FixedVec2 pos) const {
    if (m_segments.empty()) return FixedVec2::Zero;
    FixedVec2 closest = CalcNearestPointOnSegment(pos, m_segments.front());
    for (const Segment& segment : m_segments) {
        const FixedVec2 point = CalcNearestPointOnSegment(pos, segment);
        if ((point - pos).MagnitudeSquared() < (closest - pos).MagnitudeSquared()) closest = point;
    }
    return closest;
}

Fixed CollisionPoly::GetClosestSignedDistanceAndNormal(FixedVec2 pos, FixedVec2& normal) const {
    normal = FixedVec2::Zero;
    Fixed result;
    Fixed bestSquared;
    bool found = false;
    for (const Segment& segment : m_segments) {
        const FixedVec2 direction = segment.vec.Normalized();
        const Fixed along = FixedVec2::Dot(pos - segment.start, direction);
        const FixedVec2 closest = segment.start + direction * Fixed::Clamp(along, Fixed::Zero, segment.length);
        const Fixed squared = (closest - pos).MagnitudeSquared();
        // On the wall there is no direction to derive a normal from, so the wall's own is used.
        // Nothing can be nearer, so the search ends.
        if (squared == 0) {
            normal = segment.normal;
            return Fixed::Zero;
        }
        if (found && squared >= bestSquared) continue;
        bestSquared = squared;

        if (along >= 0 && along <= segment.length) {
            found = true;
            normal = segment.normal;
            result = Fixed::Sqrt(squared);
            // The wall lying ahead along its normal means that pos is behind it: from (1, -2) to a
            // wall on the x axis the result is -2.
            if (FixedVec2::Dot(normal, closest - pos) > 0) result = -result;
            continue;
        }
        const bool beyondEnd = along > 0;
        const FixedVec2 fromCorner = pos - (beyondEnd ? segment.start + segment.vec : segment.start);
        const FixedVec2 outward = beyondEnd ? segment.vec : segment.vec * -1;
        if (FixedVec2::Dot(outward, fromCorner) <= 0) continue;
        found = true;
        normal = fromCorner.Normalized();
        result = fromCorner.Magnitude();
        // Past the end (4, 0) of that wall, (7, 4) gives 5 and (0.6, 0.8). From behind, (7, -4)
        // gives -5, and the flip makes the normal (-0.6, 0.8), so it still points to the open
        // side.
        if (FixedVec2::Dot(segment.normal, fromCorner) < 0) {
            normal = normal * -1;
            result = -result;
        }
    }
    return result;
}

void CollisionPolyManager::Describe(engine::TypeBuilder<CollisionPolyManager>& type) {
    type.Class<engine::Component>("CollisionPolyManager");
}

void CollisionPolyManager::OnCreated() {
    // Collected once, so polygons added below the object later are not part of the queries.
    for (CollisionPoly* poly : sceneObject().GetComponentsBelow<CollisionPoly>()) m_polys.emplace_back(poly);
}

FixedVec3 CollisionPolyManager::CollideCircle(FixedVec3 pos, Fixed radius) const {
    FixedVec2 ground = pos.xz();
    for (const engine::Ref<CollisionPoly>& poly : m_polys) ground = poly->CollideCircle(ground, radius);
    return FixedVec3(ground.x, pos.y, ground.y);
}

FixedVec2 CollisionPolyManager::GetClosestPoint(FixedVec2 pos) const {
    if (m_polys.empty()) return FixedVec2::Zero;
    FixedVec2 closest = m_polys.front()->GetClosestPoint(pos);
    for (const engine::Ref<CollisionPoly>& poly : m_polys) {
        const FixedVec2 point = poly->GetClosestPoint(pos);
        if ((point - pos).MagnitudeSquared() < (closest - pos).MagnitudeSquared()) closest = point;
    }
    return closest;
}
