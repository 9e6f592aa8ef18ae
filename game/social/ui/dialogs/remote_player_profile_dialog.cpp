#include "game/social/ui/dialogs/remote_player_profile_dialog.h"

#include "game/core/text/text.h"
#include "game/online/requests/request_tracker.h"
#include "game/social/model/guilds/guilds_provider.h"
#include "game/social/model/players/social_data_store.h"
#include "game/ui/standard_dialogs/ask.h"

void UIDialog_RemotePlayerProfile::Describe(engine::TypeBuilder<UIDialog_RemotePlayerProfile>& type) {
    using Dialog = UIDialog_RemotePlayerProfile;
    type.Class<UIDialog>("UIDialog_RemotePlayerProfile");
    ENGINE_FIELDS(m_playerViews, m_bindingGuildView, m_isInGuildPanel, m_notInGuildPanel, m_notInGuildActionsGroup,
                  m_inGuildActionsGroup, m_inviteToGuildButton, m_promoteButton, m_challengeButton, m_loadedRoot,
                  m_loadingRoot);
    type.Operation("OnInviteToGuildClicked", &Dialog::OnInviteToGuildClicked);
    type.Operation("OnKickClicked", &Dialog::OnKickClicked);
    type.Operation("OnSetRankClicked", &Dialog::OnSetRankClicked);
    type.Operation("OnInviteToPrivateUnrankedMatch", &Dialog::OnInviteToPrivateUnrankedMatch);
    type.Operation("OnReportClicked", &Dialog::OnReportClicked);
}

void UIDialog_RemotePlayerProfile::Fill(const DialogDefinition_RemotePlayerProfile& definition) {
    m_shownPlayer = definition.ShownPlayer;
    ShowIf(m_isInGuildPanel, definition.GuildProfile != nullptr);
    ShowIf(m_notInGuildPanel, definition.GuildProfile == nullptr);
    OfferInvitation();
    OfferWhatRolesAllow(definition);
    OfferChallenge();
    m_bindingGuildView->Init(m_shownPlayer, definition.GuildProfile);
    ShowFigures(nullptr);
    GSRequestTracker::Send(PlayerStats_GetPlayerDataRequest(m_shownPlayer->PlayerId()),
                           WhileAlive(this, &UIDialog_RemotePlayerProfile::OnRemotePlayerDataReceived));
}

// --- Who may do what

void UIDialog_RemotePlayerProfile::OfferInvitation() {
    const auto store = SocialDataStore::Instance();
    const GuildPtr& guild = store->CurrentGuild();
    ShowIf(m_notInGuildActionsGroup, guild && store->GetLocalPlayerGuildRole() > GuildRole::Member);
    const FeedPtr feed = guild ? store->GetFeed(FeedType::Guild, guild->GuildId()) : nullptr;
    m_inviteToGuildButton->SetInteractable(feed && !guild->IsFull() &&
                                           !feed->HasMembershipInviteOrRequestWithPlayer(m_shownPlayer->PlayerId()));
    m_inviteToGuildButton->SetStringID("STR_SOCIAL_GUILDS_BTN_INVITE");
}

void UIDialog_RemotePlayerProfile::OfferWhatRolesAllow(const DialogDefinition_RemotePlayerProfile& definition) {
    using View = DialogDefinition_RemotePlayerProfile::View;
    const auto store = SocialDataStore::Instance();
    const GuildRole own = store->GetLocalPlayerGuildRole();
    const bool isInOwnGuild = definition.GuildProfile && store->LocalPlayerIsInGuild() &&
                              definition.GuildProfile->GuildId() == store->CurrentGuildId();
    ShowIf(m_inGuildActionsGroup, definition.ProfileView == View::Guild && isInOwnGuild && m_shownPlayer->Role() < own);
    m_promoteButton->SetInteractable(own >= GuildRole::CoLeader);
}

void UIDialog_RemotePlayerProfile::OfferChallenge() {
    const GuildPtr& guild = SocialDataStore::Instance()->CurrentGuild();
    const bool canFight =
        guild && guild->GetMember(m_shownPlayer->PlayerId()) && m_shownPlayer->IsMatchmakingCompatible();
    m_challengeButton->sceneObject().SetActive(canFight);
    m_promoteButton->SetVisualStyleFromString(canFight ? "Secondary" : "Primary");  // the first one is golden
    FollowPresence();
}

void UIDialog_RemotePlayerProfile::FollowPresence() {
    m_challengeButton->SetInteractable(m_shownPlayer && m_shownPlayer->IsOnline() &&
                                       State() != PanelState::TweeningOut);
}

// --- Figures

void UIDialog_RemotePlayerProfile::ShowFigures(const PlayerDataPtr& figures) {
    ShowIf(m_loadingRoot, !figures);
    ShowIf(m_loadedRoot, figures != nullptr);
    for (const auto& view : m_playerViews) view->SetPlayer(figures);
}

void UIDialog_RemotePlayerProfile::OnRemotePlayerDataReceived(const services::BackendAnswer& answer) {
    const auto received = ScriptDataOf<ReceivedPlayerData>(answer);
    if (!received || !received->playerData) return;
    ShowFigures(std::make_shared<PlayerData>(*received->playerData));
    SocialDataStore::Instance()->UpdateSocialPlayerPresence(m_shownPlayer->PlayerId(), received->currentPresence);
}

// --- Actions

void UIDialog_RemotePlayerProfile::OnInviteToGuildClicked() {
    GuildsProvider::Instance()->RequestInvitePlayerIntoGuild(m_shownPlayer->PlayerId());
    m_inviteToGuildButton->SetInteractable(false);
    m_inviteToGuildButton->SetStringID("STR_SOCIAL_GUILDS_BTN_INVITE_CONFIRMATION");
}

void UIDialog_RemotePlayerProfile::OnKickClicked() {
    Ask({.title = "STR_USER_WARNING",
         .body = "STR_USER_WARNING_GUILDS_KICK",
         .buttons = {No("STR_NO"), Yes("STR_YES")}},
        [id = m_shownPlayer->PlayerId()](bool yes) {
            if (yes) GuildsProvider::Instance()->RequestKick(id);
        });
    CloseNow();
}

void UIDialog_RemotePlayerProfile::OnSetRankClicked() {
    DialogDefinition_PlayerRank(m_shownPlayer).EnqueueNow();
    CloseNow();
}

void UIDialog_RemotePlayerProfile::OnInviteToPrivateUnrankedMatch() {
    if (!m_shownPlayer->IsOnline()) return;
    CloseNow();
    if (!m_shownPlayer->IsInGame()) return GuildsProvider::Instance()->RequestPrivateUnrankedMatch(*m_shownPlayer);
    Ask({.title = "STR_ERROR",
         .body = "STR_USER_ERROR_PRIVATE_MATCHMAKING_INVITEE_UNAVAILABLE",
         .buttons = {Yes("STR_OK")}});
}

void UIDialog_RemotePlayerProfile::OnReportClicked() {
    CloseNow();
    DialogDefinition_ReportToCS(true, QM::Text::Get("STR_CS_REPORT_PLAYER"),
                                Wording("STR_CS_REPORT_PLEASETELL", ShownNameOf(*m_shownPlayer)).ForLabel(),
                                ReportEntityType::Player, m_shownPlayer->PlayerId())
        .EnqueueNow();
}
