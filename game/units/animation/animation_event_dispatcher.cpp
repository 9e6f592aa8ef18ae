#include "game/units/animation/animation_event_dispatcher.h"

#include <algorithm>

void AnimationEventDispatcher::Describe(engine::TypeBuilder<AnimationEventDispatcher>& type) {
    type.Class<engine::Component>("AnimationEventDispatcher");
    ENGINE_FIELDS(m_removeListenersOnFire);
    type.Operation("OnAnimationEventHit", &AnimationEventDispatcher::OnAnimationEventHit);
}

void AnimationEventDispatcher::AddEventListener(const Callback& callback, const std::string& key) {
    std::vector<Callback>& listeners = m_eventDataDictionary[key];
    if (std::find(listeners.begin(), listeners.end(), callback) == listeners.end()) listeners.push_back(callback);
}

void AnimationEventDispatcher::OnAnimationEventHit(const std::string& key) {
    const auto found = m_eventDataDictionary.find(key);
    if (found == m_eventDataDictionary.end()) return;
    const std::vector<Callback> listeners = found->second;  // a listener may add another
    for (const Callback& listener : listeners) {
        if (listener) listener();
    }
    if (m_removeListenersOnFire) found->second.clear();
}
