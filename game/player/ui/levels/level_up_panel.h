#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/time/routine.h"
#include "game/player/model/rewards/level_up_info.h"
#include "game/player/ui/currencies/reward_lines.h"

// Celebrates a level that the player has reached: the number turns over, then the reward is paid.
class LevelUpPanel : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<LevelUpPanel>& type);

    void SetLevelUpInfo(std::shared_ptr<LevelUpInfo> info) { m_levelUpInfo = std::move(info); }  // before it is shown

    void OnEnabled() override;
    void OnDisabled() override;

private:
    engine::Routine Animate();
    void ShowTower() const;
    void Pay();

    engine::Ref<UIText> m_levelText;
    engine::Ref<UIText> m_spireHealth, m_spireAttack;  // each in a line of its own, which goes for a stat of 0
    std::vector<engine::Ref<CurrencyUI>> m_rewards;    // one for each currency of the reward, as far as they go
    float m_timeBeforeLevelTextChange = 1;
    float m_timeBeforeApplyCurrency = 1;
    std::string m_levelUpAudio;

    std::shared_ptr<LevelUpInfo> m_levelUpInfo;
};
