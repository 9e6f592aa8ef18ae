#pragma once

#include "engine/objects/scene_object.h"
#include "game/ui/text/data_binding.h"

// Home's way to the gift of the day. It is there once the week is known, and calls while the gift waits.
class DailyRewardButton : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<DailyRewardButton>& type);

    void OnClicked() const;

    void OnEnabled() override { OnUpdate(); }  // its first frame is drawn before its first update
    void OnUpdate() override;

private:
    engine::Ref<engine::SceneObject> m_root, m_callToAction;
};

// How many days in a row the player will have come, today included.
class DailyLoginRewardsStreakBinding : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<DailyLoginRewardsStreakBinding>& type);

    int Streak() const;
};
