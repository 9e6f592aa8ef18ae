#pragma once

#include "engine/objects/component.h"

namespace engine {

// A body that falls, spins and bounces on the ground, at height 0. It meets nothing else, and moves only when its owner
// steps it. Only for what is shown.
class RigidBody : public Component {
public:
    static void Describe(TypeBuilder<RigidBody>& type);

    void AddImpulse(Vec3 impulse) { velocity += impulse * InverseMass(); }
    void AddAngularImpulse(Vec3 impulse) { angularVelocity += impulse * InverseMass(); }
    void Step(float seconds);

    bool isKinematic = false;  // then nothing moves it
    float mass = 1;
    float gravity = 1;  // as a part of the earth's
    float radius = 0;   // how high it lies
    float bounciness = 0.35f;
    float friction = 0.4f;  // the part of its speed and spin that each touch of the ground takes
    Vec3 velocity;          // in the world
    Vec3 angularVelocity;   // radians a second

private:
    float InverseMass() const { return mass > 0 ? 1 / mass : 0; }
};

}  // namespace engine
