#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/canvas/image.h"
#include "engine/objects/component.h"
#include "game/social/model/players/social_player.h"

class UIText;

// What a player is doing, or when he was last here.
class PlayerPresenceIndicator : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PlayerPresenceIndicator>& type);

    void Refresh(const SocialPlayer* socialPlayer);  // may be none. Cheap enough for every frame

private:
    void ShowOnline(const std::string& presence);
    void ShowOffline(const std::string& text);

    engine::Ref<UIText> m_presenceOnline, m_presenceOffline;
    engine::Ref<engine::Image> m_presenceOnlineDot;
    engine::Color m_onlineColor, m_onlineBusyColor, m_offlineColor;

    std::optional<std::int64_t> m_lastSeenSeconds;  // as the text says; none when it must be written anew
    std::string m_mostRecentlyShownPlayerId;
};

// The label of an invite button: it confirms a tap for a moment.
class PlayerInviteNotificator : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PlayerInviteNotificator>& type);

    void OnInviteClicked();
    void OnUpdate() override;

private:
    int PlayerIndex = -1;  // -1: all players
    engine::Ref<UIText> m_text;
    float m_timerToTurnBackToInvite = 0;  // seconds since the last tap
};
