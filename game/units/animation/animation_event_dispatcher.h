#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "game/core/messages/bound_callback.h"

// Passes on what a model's own animation clips raise while they play, to whoever listens for that key. Only for what is
// shown: clips don't run in step with the simulation.
class AnimationEventDispatcher : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AnimationEventDispatcher>& type);
    using Callback = QM::BoundCallback<>;

    void AddEventListener(const Callback& callback, const std::string& key);  // the same one only once
    void OnAnimationEventHit(const std::string& key);

private:
    bool m_removeListenersOnFire = false;
    std::map<std::string, std::vector<Callback>, std::less<>> m_eventDataDictionary;
};
