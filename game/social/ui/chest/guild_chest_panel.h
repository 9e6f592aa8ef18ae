#pragma once

#include <chrono>
#include <optional>

#include "game/core/messages/listening.h"
#include "game/social/ui/chest/guild_chest_contents_panel.h"
#include "game/ui/panels/panel.h"

// The guild's weekly comet: when it comes, how far the members have filled it, and the button that claims it.
class GuildChestPanel : public UIPanel {
public:
    static void Describe(engine::TypeBuilder<GuildChestPanel>& type);

    void Refresh();
    void AttemptClaimChest();

    void OnEnabled() override;
    void OnStarted() override;
    void OnUpdate() override;
    void OnDisabled() override { m_listening.Stop(); }

private:
    static constexpr int NORMAL_CLAIM = 0;

    void ShowClaimable(const GuildChestEventPtr& event);
    void ShowCurrent();
    void ShowNext();
    void RefreshTime();
    void RefreshProgressBar();
    void AnimateProgressBar(float deltaTime);

    engine::Ref<engine::SceneObject> m_progressPanelInactive, m_progressPanelActive, m_progressPanelClaimable;
    engine::Ref<engine::SceneObject> m_noContributionWarning;
    engine::Ref<engine::SceneObject> m_hideIf43;  // there is no room for it on a screen of 4:3
    engine::Ref<GuildChest2D> m_chest2DDisplay;
    engine::Ref<GuildChestContentsPanel> m_chestContentsPanel;
    engine::Ref<UIText> m_timeUntilNextEvent, m_timeRemaining, m_progressTowards, m_progressCount;
    engine::Ref<engine::Image> m_barFill;

    GuildChestEventPtr m_nextEvent, m_currentEvent;  // of which one is shown at most
    std::optional<std::chrono::minutes> m_shownTime;
    bool m_started = false;
    float m_progressBarPercentage = 0;  // as it is drawn, on its way to the next
    float m_progressBarTargetPercentage = 0;
    bool m_claimingChest = false;
    QM::Listening m_listening;
};
