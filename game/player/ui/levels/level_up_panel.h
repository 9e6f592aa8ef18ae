#pragma once

#include <memory>
#include <string>

#include "engine/canvas/image.h"
#include "engine/time/routine.h"
#include "game/player/model/rewards/level_up_info.h"
#include "game/ui/text/ui_text.h"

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
    void ShowCurrency();
    void Pay();

    engine::Ref<UIText> m_levelText;
    engine::Ref<UIText> m_spireHealth, m_spireAttack;  // each in a line of its own, which goes for a stat of 0
    engine::Ref<UIText> m_currencyText;                // its line too, for a reward without gems or gold
    engine::Ref<engine::Image> m_currencyImage;
    float m_timeBeforeLevelTextChange = 1;
    float m_timeBeforeApplyCurrency = 1;
    std::string m_levelUpAudio;

    std::shared_ptr<LevelUpInfo> m_levelUpInfo;
    std::string m_currencyAudio;
};
