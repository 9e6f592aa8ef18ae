#pragma once

#include "engine/canvas/image.h"
#include "game/core/messages/listening.h"
#include "game/social/model/guilds/guild_chest_event.h"
#include "game/ui/text/ui_text.h"

// Tells in a few words how the guild's comet stands. The badge on its object asks the player to claim one.
class GuildChestButton : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GuildChestButton>& type);

    void Refresh();

    void OnEnabled() override;
    void OnStarted() override { Refresh(); }
    void OnUpdate() override;
    void OnDisabled() override { m_listening.Stop(); }

private:
    void ShowActive(const GuildChestEvent& event);
    void SwapProgressAndTime();

    static constexpr float c_textCycleTime = 3;  // seconds

    engine::Ref<engine::SceneObject> m_activeGroup, m_inActiveGroup;
    engine::Ref<UIText> m_inactiveInfo, m_progressInfo, m_progressTimeRemaining;
    engine::Ref<engine::Image> m_progressBarFill;

    float m_textCycleTimer = 0;
    QM::Listening m_listening;
};
