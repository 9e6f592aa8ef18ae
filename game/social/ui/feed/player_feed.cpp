#include "game/social/ui/feed/player_feed.h"

#include "game/online/session/game_server_backend.h"
#include "game/social/model/players/social_data_store.h"

// --- The dialog

void UIDialog_PlayerFeed::Describe(engine::TypeBuilder<UIDialog_PlayerFeed>& type) {
    type.Class<UIDialog>("UIDialog_PlayerFeed");
    ENGINE_FIELDS(m_messageBox);
}

void UIDialog_PlayerFeed::Setup(const DialogDefinition_Base<>& definition) {
    UIDialog::Setup(definition);
    m_messageBox->sceneObject().SetActive(false);
}

void UIDialog_PlayerFeed::OnCloseClicked(CloseType /*closeType*/) {
    UIDialog::OnCloseClicked(CloseType::CloseNow);
}

// --- Its button

void PlayerFeedButton::Describe(engine::TypeBuilder<PlayerFeedButton>& type) {
    type.Class<engine::Component>("PlayerFeedButton");
    ENGINE_FIELDS(m_notificationCounter);
}

void PlayerFeedButton::OnCreated() {
    m_listening.To(Messages::OnFeedEventListUpdate, this, &PlayerFeedButton::OnFeedEventListUpdate);
    m_listening.To(Messages::OnPlayerGuildStateChanged, this, &PlayerFeedButton::OnPlayerGuildStateChanged);
}

void PlayerFeedButton::OnEnabled() {
    m_pendingRefresh = true;
    OnUpdate();
}

void PlayerFeedButton::OnUpdate() {
    if (!m_pendingRefresh || !SocialDataStore::IsInstanceValid() || !GameServerBackend::IsInstanceValid()) return;
    m_pendingRefresh = false;
    RefreshCount();
}

void PlayerFeedButton::OnFeedEventListUpdate(FeedType feedType, const std::string& feedId) {
    if (feedType != FeedType::Player || feedId != GameServerBackend::Instance()->UserId()) return;
    m_pendingRefresh = true;
    OnUpdate();
}

// It is told after each lost connection, too, and nobody tells of a feed that is empty now.
void PlayerFeedButton::OnPlayerGuildStateChanged() {
    m_pendingRefresh = true;
}

void PlayerFeedButton::RefreshCount() const {
    if (!m_notificationCounter) return;
    const FeedPtr feed =
        SocialDataStore::Instance()->GetFeed(FeedType::Player, GameServerBackend::Instance()->UserId());
    m_notificationCounter->SetNotificationCounterDisplay(
        feed ? feed->GetCountOfEventTypeInFeed<FeedEventMembershipInvite>() : 0);
}
