/*
 * Sets start delays on tweeners, either summed along a list or worked out from an object's place
 * among its siblings.
 */
#include "game/ui/tweens/delays.h"

#include "engine/objects/scene_object.h"

void TweenSequencer::IncrementallyDelayedTweener::Describe(engine::TypeBuilder<IncrementallyDelayedTweener>& type) {
    type.Record("TweenSequencer.IncrementallyDelayedTweener");
    ENGINE_FIELDS(Name, Tweener, DelayBefore);
}

void TweenSequencer::Describe(engine::TypeBuilder<TweenSequencer>& type) {
    type.Class<engine::Component>("TweenSequencer");
    ENGINE_FIELDS(m_data);
}

void TweenSequencer::ApplyTweenerDelays() {
    float delay = 0;
    for (const IncrementallyDelayedTweener& entry : m_data) {
        // Delays of 0.1, 0.2 and 0.3 give 0.1, 0.3 and 0.6; if the second has no tweener, the
        // third still gets 0.6.
        delay += entry.DelayBefore;
        if (entry.Tweener) entry.Tweener->SetDelay(delay);
    }
}

void SetTweenDelayByChildIndex::Describe(engine::TypeBuilder<SetTweenDelayByChildIndex>& type) {
    type.Class<engine::Component>("SetTweenDelayByChildIndex");
    ENGINE_FIELDS(m_childTransform, m_tweener, m_baseDelay, m_delayPerIndex);
}

void SetTweenDelayByChildIndex::OnEnabled() {
    if (!m_tweener || !m_childTransform) return;
    // Read at each enabling, so a later reordering counts from the next one on. At index 3, with
    // 0.1 per index and a base of 0.5, the delay is 0.8.
    const auto index = static_cast<float>(m_childTransform->sceneObject().SiblingIndex());
    m_tweener->SetDelay(m_delayPerIndex * index + m_baseDelay);
}
