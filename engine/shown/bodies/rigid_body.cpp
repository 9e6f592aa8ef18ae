/*
 * Moves and turns an object by its speeds, one Step at a time, with a simple bounce at its lowest
 * height.
 */
#include "engine/shown/bodies/rigid_body.h"

#include <numbers>

#include "engine/objects/transform.h"

namespace engine {

void RigidBody::Describe(TypeBuilder<RigidBody>& type) {
    type.Class<Component>("RigidBody");
    ENGINE_FIELDS(isKinematic, mass, gravity, radius, bounciness, friction);
}

void RigidBody::Step(float seconds) {
    if (isKinematic || seconds <= 0) return;
    velocity.y -= 9.81f * gravity * seconds;
    Vec3 place = transform().Position() + velocity * seconds;
    // Only while falling, so a body already on its way up isn't bounced again.
    if (place.y < radius && velocity.y < 0) {
        place.y = radius;
        // By default, (10, -4, 0) becomes (6, 1.4, 0).
        velocity = Scale(velocity, {1 - friction, -bounciness, 1 - friction});
        angularVelocity *= 1 - friction;
    }
    transform().SetPosition(place);

    const float degrees = Length(angularVelocity) * seconds * 180 / std::numbers::pi_v<float>;
    // Also keeps a zero spin from being normalized.
    if (degrees < 1e-3f) return;
    transform().SetRotation(Quat::AngleAxis(degrees, Normalized(angularVelocity)) * transform().Rotation());
}

}  // namespace engine
