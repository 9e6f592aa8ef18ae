#pragma once

#include "game/social/ui/panels/news_panels.h"
#include "game/ui/input/buttons/button.h"

// In the player's own feed a guild invites him; in the guild's, somebody wants to join or was invited.
class FeedEventPanel_MembershipInvite : public FeedEventPanel_News {
public:
    static void Describe(engine::TypeBuilder<FeedEventPanel_MembershipInvite>& type);

    void Refresh() override;
    void OnAcknowledged(bool approved);
    void OnViewProfileClicked();

private:
    engine::Ref<UIText> m_info;
    engine::Color m_barColor, m_textColor;
    engine::Ref<UIButton_Base> m_profileButton;  // of who wants to join
};

Wording SentenceOf(const FeedEventPrivateMatchInvite& challenge, engine::Color nameColor);

// Somebody challenges the player.
class FeedEventPanel_PrivateMatchInvite : public FeedEventPanel {
public:
    static void Describe(engine::TypeBuilder<FeedEventPanel_PrivateMatchInvite>& type);

    void Refresh() override;
    void OnSelectionMade(bool accepted);

private:
    engine::Ref<UIText> m_messageText;
    engine::Color m_textColor;
};
