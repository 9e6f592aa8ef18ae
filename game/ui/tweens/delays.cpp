#include "game/ui/tweens/delays.h"

#include "engine/objects/scene_object.h"

void TweenSequencer::IncrementallyDelayedTweener::Describe(engine::TypeBuilder<IncrementallyDelayedTweener>& type) {
    type.Record("TweenSequencer.IncrementallyDelayedTweener");
    type.Field("Name", &IncrementallyDelayedTweener::Name);
    type.Field("Tweener", &IncrementallyDelayedTweener::Tweener);
    type.Field("DelayBefore", &IncrementallyDelayedTweener::DelayBefore);
}

void TweenSequencer::Describe(engine::TypeBuilder<TweenSequencer>& type) {
    type.Class<engine::Component>("TweenSequencer");
    type.Field("m_data", &TweenSequencer::m_data);
}

void TweenSequencer::ApplyTweenerDelays() {
    float delay = 0;
    for (const IncrementallyDelayedTweener& entry : m_data) {
        delay += entry.DelayBefore;
        if (entry.Tweener) entry.Tweener->SetDelay(delay);
    }
}

void SetTweenDelayByChildIndex::Describe(engine::TypeBuilder<SetTweenDelayByChildIndex>& type) {
    type.Class<engine::Component>("SetTweenDelayByChildIndex");
    type.Field("m_childTransform", &SetTweenDelayByChildIndex::m_childTransform);
    type.Field("m_tweener", &SetTweenDelayByChildIndex::m_tweener);
    type.Field("m_baseDelay", &SetTweenDelayByChildIndex::m_baseDelay);
    type.Field("m_delayPerIndex", &SetTweenDelayByChildIndex::m_delayPerIndex);
}

void SetTweenDelayByChildIndex::OnEnabled() {
    if (!m_tweener || !m_childTransform) return;
    const auto index = static_cast<float>(m_childTransform->sceneObject().SiblingIndex());
    m_tweener->SetDelay(m_delayPerIndex * index + m_baseDelay);
}
