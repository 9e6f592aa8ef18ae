#pragma once

#include <limits>
#include <optional>
#include <vector>

#include "engine/objects/component.h"

namespace engine {

// A shape that rays can hit, placed, turned and scaled (also mirrored) with its object.
class Collider : public Component {
public:
    static void Describe(TypeBuilder<Collider>& type);

    // How far along the ray its surface is first met from outside; none when it isn't.
    virtual std::optional<float> Meets(const Ray& ray) const = 0;
    virtual Vec3 ClosestPoint(Vec3 point) const;  // in or on it. A shape without an inside answers its middle

    Vec3 center;
    bool isTrigger = false;  // notices what enters it, stops nothing
};

class BoxCollider : public Collider {
public:
    static void Describe(TypeBuilder<BoxCollider>& type);
    std::optional<float> Meets(const Ray& ray) const override;
    Vec3 ClosestPoint(Vec3 point) const override;

    Vec3 size{1, 1, 1};
};

// Stays round under an uneven scale: the largest one counts.
class SphereCollider : public Collider {
public:
    static void Describe(TypeBuilder<SphereCollider>& type);
    std::optional<float> Meets(const Ray& ray) const override;
    Vec3 ClosestPoint(Vec3 point) const override;

    float radius = 0.5f;

private:
    float RadiusInWorld() const;
};

enum class CapsuleAxis { X, Y, Z };
const EnumTable& EnumTableOf(CapsuleAxis);

class CapsuleCollider : public Collider {
public:
    static void Describe(TypeBuilder<CapsuleCollider>& type);
    std::optional<float> Meets(const Ray& ray) const override;
    Vec3 ClosestPoint(Vec3 point) const override;

    float radius = 0.5f;
    float height = 2;  // with both round ends
    CapsuleAxis axis = CapsuleAxis::Y;

private:
    struct InWorld {
        Vec3 middle;
        Vec3 end;  // of the straight piece, from the middle
        float thickness;
    };
    InWorld Placed() const;
};

struct RayHit {
    Collider* collider;  // for this call only
    float distance;
    Vec3 point;
};

// The nearest active collider on the ray, whose direction has length 1. `layers` has one bit for each layer that
// counts; "Ignore Raycast" never does.
std::optional<RayHit> FirstHit(const Ray& ray, float maximumDistance = std::numeric_limits<float>::infinity(),
                               int layers = -1);
// All that it meets, in no order.
std::vector<RayHit> AllHits(const Ray& ray, float maximumDistance = std::numeric_limits<float>::infinity(),
                            int layers = -1);

}  // namespace engine
