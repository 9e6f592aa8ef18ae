/*
 * Tells trigger listeners when other colliders enter, stay in or leave theirs. SetStepping hooks
 * RunTriggerSteps into the frame loop; it turns frame time into fixed steps, and each step
 * compares the overlaps it finds with those of the step before, kept in the ProcessState.
 */
#include "engine/shown/bodies/triggers.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/base/guard.h"
#include "engine/base/process_state.h"
#include "engine/objects/scene.h"
#include "engine/shown/bodies/collider.h"
#include "engine/time/clock.h"
#include "engine/time/loop.h"

namespace engine {
namespace {

using ColliderPair = std::pair<Ref<Collider>, Ref<Collider>>;  // who is told, and of whom

struct TriggerSteps {
    bool on = false;
    bool joined = false;
    float timeOwed = 0;
    std::vector<ColliderPair> overlaps;
};

void TellOfOverlap(const ColliderPair& pair, void (TriggerListener::*notice)(Collider&)) {
    if (!pair.first) return;
    for (const Ref<TriggerListener> listener : pair.first->sceneObject().GetComponents<TriggerListener>()) {
        // Checked again before each notice, since an earlier listener may have destroyed either
        // side.
        if (listener && pair.second) Guarded(pair.first.Get(), "trigger", [&] { (*listener.*notice)(*pair.second); });
    }
}

void StepTriggers() {
    const std::vector<Collider*> colliders = Scenes::FindAll<Collider>();
    std::vector<ColliderPair> now;
    for (Collider* const one : colliders) {
        if (!one->Enabled() || !one->GetComponent<TriggerListener>()) continue;
        for (Collider* const other : colliders) {
            if (&one->sceneObject() == &other->sceneObject() || !other->Enabled()) continue;
            // Pairs have a direction: if both sides have listeners, each gets its own pair and its
            // own notice.
            if ((one->isTrigger || other->isTrigger) && Overlap(*one, *other)) now.emplace_back(one, other);
        }
    }
    // Stored before the first notice goes out. Exits are told before entries and stays; a collider
    // that was disabled gives an exit, as it is missing from `now`.
    const std::vector<ColliderPair> before = std::exchange(ProcessState<TriggerSteps>().overlaps, now);
    for (const ColliderPair& pair : before) {
        if (std::ranges::count(now, pair) == 0) TellOfOverlap(pair, &TriggerListener::OnTriggerExit);
    }
    for (const ColliderPair& pair : now) {
        const bool stays = std::ranges::count(before, pair) > 0;
        TellOfOverlap(pair, stays ? &TriggerListener::OnTriggerStay : &TriggerListener::OnTriggerEnter);
    }
}

void RunTriggerSteps() {
    constexpr int c_mostStepsAFrame = 4;
    TriggerSteps& steps = ProcessState<TriggerSteps>();
    const float step = Clock::FixedStep();
    if (!steps.on || step <= 0) return;
    // Long frames lose time rather than pile up steps: with a step of 0.02, a frame of 0.5 leaves
    // 0.08 owed. What is less than a step waits for the next frame.
    steps.timeOwed = std::min(steps.timeOwed + Clock::DeltaTime(), c_mostStepsAFrame * step);
    for (; steps.timeOwed >= step; steps.timeOwed -= step) StepTriggers();
}

}  // namespace

void Triggers::SetStepping(bool on) {
    TriggerSteps& steps = ProcessState<TriggerSteps>();
    steps.on = on;
    // Joins the loop once only; switching off leaves it joined, and RunTriggerSteps then returns
    // at once.
    if (!std::exchange(steps.joined, true)) Loop::Join(FrameStep::Started, RunTriggerSteps);
}

// Going to and fro between two shapes without dents ends in a point that both have, if there is one.
bool Overlap(const Collider& one, const Collider& other) {
    Vec3 point = other.transform().TransformPoint(other.center);
    for (int i = 0; i < 16; ++i) {
        const Vec3 inOne = one.ClosestPoint(point);
        point = other.ClosestPoint(inOne);
        // Two balls of radius 1 with centers 1.5 apart agree in the first round, on the point 1
        // from the first center. Shapes that don't come this close in 16 rounds count as apart.
        if (Length(point - inOne) < 1e-3f) return true;
    }
    return false;
}

}  // namespace engine
