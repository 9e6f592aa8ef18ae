#pragma once

#include <string>
#include <vector>

#include "engine/objects/transform.h"
#include "game/ui/tweens/tweener.h"

// Gives tweeners delays that add up, so that they start one after another.
class TweenSequencer : public engine::Component {
public:
    struct IncrementallyDelayedTweener {
        static void Describe(engine::TypeBuilder<IncrementallyDelayedTweener>& type);
        std::string Name;  // for designers
        engine::Ref<::Tweener> Tweener;
        float DelayBefore = 0;  // after the one before; counts without a tweener, too
    };

    static void Describe(engine::TypeBuilder<TweenSequencer>& type);

    void ApplyTweenerDelays();
    void OnCreated() override { ApplyTweenerDelays(); }

private:
    std::vector<IncrementallyDelayedTweener> m_data;
};

// Delays a tweener by an object's place among its siblings: the entries of a list come in one after another.
class SetTweenDelayByChildIndex : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<SetTweenDelayByChildIndex>& type);
    void OnEnabled() override;

private:
    engine::Ref<engine::Transform> m_childTransform;
    engine::Ref<Tweener> m_tweener;
    float m_baseDelay = 0;
    float m_delayPerIndex = 0;
};
