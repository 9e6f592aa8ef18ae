#pragma once

#include <vector>

#include "game/core/messages/listening.h"
#include "game/player/model/rewards/victory_rewards_slot.h"
#include "game/ui/text/data_binding.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/display/bars/progress_pips.h"

// How full the present victory reward is: "7/10", and a bar of pips.
class VictoryRewardsProgressCounter : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<VictoryRewardsProgressCounter>& type);

    void RefreshUI();

    void OnCreated() override;
    void OnDestroyed() override { m_heardAlways.Stop(); }

protected:
    // What is there before the points of the last match are shown, and these.
    struct Progress {
        int displayed = 0;
        int added = 0;
        bool slotThresholdCrossed = false;  // they filled a slot
    };
    virtual void RefreshUI(const Progress& progress);
    void ShowPoints(int points) const;
    void ShowPips(int points, bool animated) const;
    static int Requirement();

    QM::Listening m_heardAlways;

private:
    engine::Ref<UIText> m_counterText;
    engine::Ref<ProgressBarWithPips> m_victoryChestProgressBar;
    engine::Ref<engine::SceneObject> m_nextIndexObjectActive;
    engine::Ref<UIText> m_nextIndexTextActive;
    std::vector<engine::Ref<engine::SceneObject>> m_enableWhenVip, m_enableWhenNotVip;
};
