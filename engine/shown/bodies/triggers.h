#pragma once

namespace engine {

class Collider;

// For a component beside a collider: hears of the colliders that overlap it, where one of the two is a trigger.
class TriggerListener {
public:
    virtual void OnTriggerEnter(Collider& /*other*/) {}
    virtual void OnTriggerStay(Collider& /*other*/) {}  // each later step of the overlap
    virtual void OnTriggerExit(Collider& /*other*/) {}  // also when the other is deactivated, but not when destroyed

protected:
    ~TriggerListener() = default;
};

// The physics step, once each Clock::FixedStep of game time. It costs a look at every collider, so it is off until
// someone needs it.
class Triggers {
public:
    static void SetStepping(bool on);
};

bool Overlap(const Collider& one, const Collider& other);

}  // namespace engine
