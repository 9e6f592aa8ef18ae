#pragma once

#include <vector>

#include "engine/fixed/fixed_vector.h"
#include "engine/objects/component.h"

// A line of walls on the arena's ground, open or closed. Each wall holds back from one side only.
class CollisionPoly : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CollisionPoly>& type);

    // One wall. Its normal points to the open side, to the left of its way.
    struct Segment {
        static void Describe(engine::TypeBuilder<Segment>& type);
        static Segment Between(FixedVec2 start, FixedVec2 end);

        FixedVec2 start;
        FixedVec2 vec;  // to its end
        Fixed length;
        Fixed lengthSquared;
        FixedVec2 normal;
    };

    void UpdateWorldVerts();  // for the tool that writes the content

    FixedVec2 CollideCircle(FixedVec2 p, Fixed radius) const;  // where the circle comes to lie
    FixedVec2 GetClosestPoint(FixedVec2 pos) const;
    static FixedVec2 CalcNearestPointOnSegment(FixedVec2 point, const Segment& segment);
    // Negative behind the walls. The normal leads from the wall to `pos`, from behind it the other way.
    Fixed GetClosestSignedDistanceAndNormal(FixedVec2 pos, FixedVec2& normal) const;

    const std::vector<Segment>& Segments() const { return m_segments; }

private:
    std::vector<engine::Vec3> m_localVerts;
    std::vector<FixedVec2> m_worldVerts;
    std::vector<Segment> m_segments;
    bool m_isClosed = false;
};

// All of an arena's collision polygons.
class CollisionPolyManager : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CollisionPolyManager>& type);
    void OnCreated() override;

    FixedVec3 CollideCircle(FixedVec3 pos, Fixed radius) const;
    FixedVec2 GetClosestPoint(FixedVec2 pos) const;  // zero without polygons

private:
    std::vector<engine::Ref<CollisionPoly>> m_polys;  // those below its object
};
