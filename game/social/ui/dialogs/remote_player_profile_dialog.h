#pragma once

#include <vector>

#include "game/player/ui/levels/level_displays.h"
#include "game/social/model/players/player_dialogs.h"
#include "game/social/ui/members/guild_views.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/input/buttons/button.h"
#include "services/backend/messages.h"

// Another player's figures and guild, and what may be done: invite, challenge, kick, promote, report.
class UIDialog_RemotePlayerProfile : public UIDialogOf<DialogDefinition_RemotePlayerProfile> {
public:
    static void Describe(engine::TypeBuilder<UIDialog_RemotePlayerProfile>& type);

    void OnInviteToGuildClicked();
    void OnKickClicked();
    void OnSetRankClicked();
    void OnInviteToPrivateUnrankedMatch();
    void OnReportClicked();

    void OnUpdate() override { FollowPresence(); }

private:
    void Fill(const DialogDefinition_RemotePlayerProfile& definition) override;
    void OfferInvitation();
    void OfferWhatRolesAllow(const DialogDefinition_RemotePlayerProfile& definition);
    void OfferChallenge();
    void FollowPresence();
    void ShowFigures(const PlayerDataPtr& figures);  // none: they are still to come
    void OnRemotePlayerDataReceived(const services::BackendAnswer& answer);

    std::vector<engine::Ref<PlayerView>> m_playerViews;
    engine::Ref<GuildView> m_bindingGuildView;
    engine::Ref<engine::SceneObject> m_isInGuildPanel, m_notInGuildPanel;
    engine::Ref<engine::SceneObject> m_notInGuildActionsGroup, m_inGuildActionsGroup;
    engine::Ref<UIButton_Cor> m_inviteToGuildButton, m_promoteButton, m_challengeButton;
    engine::Ref<engine::SceneObject> m_loadedRoot, m_loadingRoot;

    SocialPlayerPtr m_shownPlayer;
};
