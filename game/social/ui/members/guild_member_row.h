#pragma once

#include <string>
#include <vector>

#include "engine/canvas/image.h"
#include "game/core/messages/listening.h"
#include "game/social/ui/members/player_presence_indicator.h"
#include "game/social/ui/page/guild_scroll_view.h"
#include "game/ui/text/ui_text.h"

// A member of the player's guild. What lies outside the list's view sleeps.
class GuildMemberRow : public AbstractSocialRow {
public:
    static void Describe(engine::TypeBuilder<GuildMemberRow>& type);

    void Refresh(int rowIdx, const std::any& dataObject, engine::ScrollView* parentScrollView) override;
    void OnClicked();

    void OnEnabled() override;
    void OnDisabled() override { m_listening.Stop(); }
    void OnUpdate() override;

private:
    void Refresh();
    void ShowColors(bool isLocalPlayer, int chestPoints) const;
    void RefreshPresence();
    bool IsInSight() const;
    void OnSocialPlayerUpdate(const std::string& playerId);

    engine::Ref<engine::SceneObject> m_contentRoot;
    engine::Ref<UIText> m_displayName, m_posInList, m_rankPoints, m_victoryPoints, m_cardDonations, m_level;
    engine::Ref<engine::Image> m_guildRole;
    engine::Ref<PlayerPresenceIndicator> m_presenceIndicator;
    engine::Ref<engine::SceneObject> m_bgPanelLocalPlayer, m_bgPanelOtherPlayer;
    std::vector<engine::Ref<engine::Sprite>> m_guildRoleSprites;  // by role
    engine::Color m_localPlayerTextColor, m_levelColor, m_rankPointsColor;
    engine::Color m_victoryPointsColor, m_victoryPointsZeroColor, m_cardDonationsColor, m_cardDonationsZeroColor;
    std::string m_audioOnClick = "UI_Click";

    SocialPlayerPtr m_player;
    int m_rowIdx = 0;
    engine::Ref<GuildScrollView> m_guildScrollView;
    QM::Listening m_listening;
};
