#include "game/social/ui/panels/invitation_panels.h"

#include "game/social/model/players/social_data_store.h"
#include "game/widgets/parts.h"

// --- Into a guild

void FeedEventPanel_MembershipInvite::Describe(engine::TypeBuilder<FeedEventPanel_MembershipInvite>& type) {
    type.Class<FeedEventPanel_News>("FeedEventPanel_MembershipInvite");
    ENGINE_FIELDS(m_info, m_barColor, m_textColor, m_profileButton);
    type.Operation("OnAcknowledged", &FeedEventPanel_MembershipInvite::OnAcknowledged);
    type.Operation("OnViewProfileClicked", &FeedEventPanel_MembershipInvite::OnViewProfileClicked);
}

void FeedEventPanel_MembershipInvite::Refresh() {
    FeedEventPanel_News::Refresh();
    const auto* const event = EventAs<FeedEventMembershipInvite>();
    if (!event) return;
    const bool isInGuild = Feed()->FeedType() == FeedType::Guild;
    const ShortName player(event->PlayerDisplayName());
    const Words color = ForMarkup(m_textColor);
    m_info->SetText((isInGuild ? Wording("STR_SOCIAL_EVENT_MEMBERSHIPINVITE_GUILD", player, color)
                               : Wording("STR_SOCIAL_EVENT_MEMBERSHIPINVITE_PERSONAL", player,
                                         ShortName(event->GuildName()), color))
                        .ForLabel());
    PaintBars(m_barColor);
    ShowPart(m_profileButton, isInGuild);
}

void FeedEventPanel_MembershipInvite::OnAcknowledged(bool approved) {
    const FeedEventPtr held = FeedEvent();  // the answer ends the event, and so this panel
    if (auto* const event = dynamic_cast<FeedEventMembershipInvite*>(held.get())) event->OnAcknowledged(approved);
}

void FeedEventPanel_MembershipInvite::OnViewProfileClicked() {
    const std::string playerId = FeedEvent() ? FeedEvent()->PlayerId() : std::string();
    if (!playerId.empty()) SocialDataStore::Instance()->ShowArbitraryPlayerProfile(playerId);
}

// --- To a match

Wording SentenceOf(const FeedEventPrivateMatchInvite& challenge, engine::Color nameColor) {
    return Wording("STR_SOCIAL_EVENT_PRIVATE_MATCH_INVITE", ShortName(challenge.SenderDisplayName()),
                   ForMarkup(nameColor));
}

void FeedEventPanel_PrivateMatchInvite::Describe(engine::TypeBuilder<FeedEventPanel_PrivateMatchInvite>& type) {
    type.Class<FeedEventPanel>("FeedEventPanel_PrivateMatchInvite");
    ENGINE_FIELDS(m_messageText, m_textColor);
    type.Operation("OnSelectionMade", &FeedEventPanel_PrivateMatchInvite::OnSelectionMade);
}

void FeedEventPanel_PrivateMatchInvite::Refresh() {
    FeedEventPanel::Refresh();
    const auto* const event = EventAs<FeedEventPrivateMatchInvite>();
    if (!event) return;
    m_messageText->SetText(SentenceOf(*event, m_textColor).ForLabel());
}

void FeedEventPanel_PrivateMatchInvite::OnSelectionMade(bool accepted) {
    const FeedEventPtr held = FeedEvent();
    if (auto* const event = dynamic_cast<FeedEventPrivateMatchInvite*>(held.get())) event->OnSelectionMade(accepted);
}
