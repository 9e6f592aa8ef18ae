#pragma once

#include <memory>
#include <vector>

#include "engine/shown/inline_assets.h"
#include "engine/shown/materials/name_hash.h"

namespace engine {

class Animator;
struct AnimatorState;

// Where a layer of an animator stands. Enough to come back to it: Play(fullHash, layer, normalizedTime).
struct AnimatorStateInfo {
    NameHash hash;              // of "Idle"
    NameHash fullHash;          // of "Base.Idle"
    double normalizedTime = 0;  // 1 is the end of the first pass
    NameHash tag;
};

// Code on a state of an animator: { "name": "Roar", "behaviours": [{ "class": "Rumble", "m_force": 2 }] }. Each
// animator has a copy of its own, from its first visit of the state on. The notices come once the animator has moved.
class StateBehaviour : public Asset {
public:
    static void Describe(TypeBuilder<StateBehaviour>& type);

    virtual void OnCreated() {}
    // As the transition into it begins.
    virtual void OnStateEntered(Animator&, const AnimatorStateInfo&, int /*layer*/) {}
    // Each frame, that of the entry and those of both transitions too.
    virtual void OnStateUpdate(Animator&, const AnimatorStateInfo&, int /*layer*/) {}
    // As the transition out of it ends, and when the animator's object is deactivated or destroyed.
    virtual void OnStateLeft(Animator&, const AnimatorStateInfo&, int /*layer*/) {}
};

// One animator's copies of behaviours, and what they are still to hear.
class StateNotices {
public:
    enum class Kind { Entered, Update, Left };

    void Add(Kind kind, const AnimatorState& state, const AnimatorStateInfo& info, int layer);
    void Deliver(Animator& animator);
    void LeaveAll(Animator& animator);  // tells those that were entered, and drops what is pending
    void ForgetCopies();

private:
    struct Acting {
        const AnimatorState* state = nullptr;  // only compared
        int layer = 0;
        InlineAssets<StateBehaviour> behaviours;
        bool created = false;
        int visits = 0;  // two while a state goes over into itself
        AnimatorStateInfo lastTold;
    };
    struct Notice {
        Kind kind;
        std::shared_ptr<Acting> acting;
        AnimatorStateInfo info;
    };

    std::vector<std::shared_ptr<Acting>> m_acting;
    std::vector<Notice> m_pending;
};

}  // namespace engine
