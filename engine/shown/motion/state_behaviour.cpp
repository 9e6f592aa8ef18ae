/*
 * Gives each animator its own copies of the behaviours on its states and tells them what happens
 * there. Add makes the copies at a state's first notice and queues the notice; Deliver hands the
 * queue out later, counting the visits of each state. LeaveAll uses those counts to send the
 * departures that are still owed.
 */
#include "engine/shown/motion/state_behaviour.h"

#include <algorithm>

#include "engine/base/guard.h"
#include "engine/shown/motion/animator.h"

namespace engine {

namespace {

// Copies field by field. The map answers each object with itself, so the copy refers to the same
// objects as the original instead of duplicating them. The after-load step runs last, as it may
// need the copied fields.
std::shared_ptr<StateBehaviour> CopyOfBehaviour(const StateBehaviour& original) {
    struct SharingAll : CopyMap {
        Object* CopyOf(Object* target) const override { return target; }
    };
    const TypeInfo& type = original.Type();
    const std::shared_ptr<StateBehaviour> copy(static_cast<StateBehaviour*>(type.Create().release()));
    for (const FieldInfo* field : type.Fields()) {
        field->Copy(static_cast<const Object*>(&original), static_cast<Object*>(copy.get()), SharingAll());
    }
    type.RunAfterLoad(*copy);
    return copy;
}

}  // namespace

void StateBehaviour::Describe(TypeBuilder<StateBehaviour>& type) {
    type.Class<Asset>("StateBehaviour");
}

void StateNotices::Add(Kind kind, const AnimatorState& state, const AnimatorStateInfo& info, int layer) {
    // States are told apart by address, so the copies must be forgotten when the controller's
    // states are replaced.
    auto known = std::ranges::find(m_acting, &state, [](const auto& acting) { return acting->state; });
    if (known == m_acting.end()) {
        known = m_acting.insert(known, std::make_shared<Acting>());
        Acting& acting = **known;
        acting.state = &state;
        acting.layer = layer;
        for (const auto& behaviour : state.behaviours) acting.behaviours.push_back(CopyOfBehaviour(*behaviour));
    }
    m_pending.push_back({kind, *known, info});
}

// A behaviour may play another state, deactivate the animator or destroy it: each notice is taken off the list before
// it is told, and those that it causes wait for the next delivery.
void StateNotices::Deliver(Animator& animator) {
    const Ref<Animator> alive(animator);
    // `left` is fixed at the start, so notices added on the way wait. The list is checked as well,
    // because a behaviour can cause it to be cleared.
    for (std::size_t left = m_pending.size(); left > 0 && alive && !m_pending.empty(); --left) {
        const Notice notice = std::move(m_pending.front());
        m_pending.erase(m_pending.begin());
        Acting& acting = *notice.acting;
        // Nobody is in the state any more, for example because LeaveAll has already told the
        // departure.
        if (notice.kind != Kind::Entered && acting.visits == 0) continue;
        // A state that goes over into itself counts 1, 2, then 1 again as the old visit ends, so
        // it still gets updates.
        acting.visits += notice.kind == Kind::Entered ? 1 : notice.kind == Kind::Left ? -1 : 0;
        acting.lastTold = notice.info;
        const bool isFirst = !std::exchange(acting.created, true);
        for (const std::shared_ptr<StateBehaviour>& behaviour : acting.behaviours) {
            if (!alive) return;
            Guarded(&animator, behaviour->Type().FullName(), [&] {
                if (isFirst) behaviour->OnCreated();
                if (notice.kind == Kind::Entered) behaviour->OnStateEntered(animator, notice.info, acting.layer);
                if (notice.kind == Kind::Update) behaviour->OnStateUpdate(animator, notice.info, acting.layer);
                if (notice.kind == Kind::Left) behaviour->OnStateLeft(animator, notice.info, acting.layer);
            });
        }
    }
}

void StateNotices::LeaveAll(Animator& animator) {
    // An entry that was never delivered isn't counted in `visits`, so dropping it here means that
    // no departure is told for it either.
    m_pending.clear();
    for (const std::shared_ptr<Acting>& acting : m_acting) {
        for (int i = 0; i < acting->visits; ++i) m_pending.push_back({Kind::Left, acting, acting->lastTold});
    }
    Deliver(animator);
}

void StateNotices::ForgetCopies() {
    m_acting.clear();
    m_pending.clear();
}

}  // namespace engine
