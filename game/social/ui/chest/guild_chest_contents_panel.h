#pragma once

#include <set>
#include <string>
#include <utility>

#include "game/meta/chests/ui/previews/gacha_rewards_preview.h"
#include "game/social/model/guilds/guild_chest_event.h"
#include "game/social/ui/chest/guild_chest_2d.h"
#include "game/ui/input/buttons/button.h"

// What the guild's comet can hold at each of its levels, between two arrows.
class GuildChestContentsPanel : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GuildChestContentsPanel>& type);

    // Without an event there is a locked comet, and nothing to tell of it.
    void Refresh(const GuildChestEventPtr& event, int level, bool claimable, bool locked);
    void OnPressedLeftArrow() { Browse(-1); }
    void OnPressedRightArrow() { Browse(1); }

    void OnDisabled() override;

private:
    static constexpr int c_noneBrowsed = -1;

    int FirstLevel() const;  // that can be browsed
    void SetSelectedChestLevelAndUpdateArrows(int targetLevel);
    void Browse(int step);
    void RefreshChestPreview(int level);
    void ShowContents(int level);

    engine::Ref<GuildChest2D> m_chest2DDisplay;
    engine::Ref<engine::SceneObject> m_titleContentComplete, m_titleContentActive;
    engine::Ref<UIButton_Cor> m_leftArrowButton, m_rightArrowButton;
    engine::Ref<UIText> m_activeTitle, m_activeSubtitle, m_claimableTitle;
    engine::Ref<engine::SceneObject> m_rewardsPanel;
    engine::Ref<GachaRewardsPreview> m_gachaContentsPreview;
    std::string m_audioOnArrowButtonClick = "UI_Click";

    GuildChestEventPtr m_chestEvent;
    int m_currentChestLevel = 0;
    int m_selectedChestLevel = c_noneBrowsed;
    bool m_locked = false;
    std::set<std::pair<int, int>> m_askedFor;  // event and level: each once while the page is shown
};
