#include "game/social/ui/panels/match_invite_prompt.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "game/audio/playback/audio_controller.h"
#include "game/online/providers/property_provider.h"
#include "game/online/requests/server_time.h"
#include "game/online/session/game_server_backend.h"
#include "game/social/model/players/social_data_store.h"
#include "game/social/presence/presence.h"
#include "game/social/ui/panels/invitation_panels.h"
#include "game/ui/panels/panel.h"
#include "game/widgets/parts.h"

void PrivateUnrankedMatchInvitePrompt::Describe(engine::TypeBuilder<PrivateUnrankedMatchInvitePrompt>& type) {
    type.Class<engine::Component>("PrivateUnrankedMatchInvitePrompt");
    ENGINE_FIELDS(m_rootObject, m_positionTweener, m_messageText, m_messageTextAlt, m_messageTextColor, m_buttons,
                  m_audioOnShown);
    type.Operation("OnSelectionMade", &PrivateUnrankedMatchInvitePrompt::OnSelectionMade);
}

// --- Its life

void PrivateUnrankedMatchInvitePrompt::OnCreated() {
    using Prompt = PrivateUnrankedMatchInvitePrompt;
    m_listening.To(Messages::OnPrivateUnrankedMatchInviteReceived, this, &Prompt::OnPrivateUnrankedMatchInviteReceived);
    m_listening.To(Messages::OnFEPanelShown, this, &Prompt::OnDialogShown);
    m_listening.To(Messages::OnPanelTransitionOutFinish, this, &Prompt::OnDialogHidden);
}

void PrivateUnrankedMatchInvitePrompt::OnDestroyed() {
    m_listening.Stop();
    MatchInviteLocks::Remove(*this);
}

void PrivateUnrankedMatchInvitePrompt::OnStarted() {
    m_rootObject->SetActive(false);
    const FeedPtr feed =
        SocialDataStore::Instance()->GetFeed(FeedType::Player, GameServerBackend::Instance()->UserId());
    if (!feed) return;
    for (const FeedEventPtr& event : feed->EventList())
        if (const auto invite = std::dynamic_pointer_cast<FeedEventPrivateMatchInvite>(event))
            OnPrivateUnrankedMatchInviteReceived(invite);
}

void PrivateUnrankedMatchInvitePrompt::OnPrivateUnrankedMatchInviteReceived(const Invite& invite) {
    if (invite == m_shownFeedEvent || std::ranges::count(m_waitingFeedEvents, invite) > 0) return;
    m_waitingFeedEvents.push_back(invite);
}

void PrivateUnrankedMatchInvitePrompt::OnDialogShown(const std::string& /*panelId*/) {
    MatchInviteLocks::Add(*this);
}

void PrivateUnrankedMatchInvitePrompt::OnDialogHidden(const std::string& /*panelId*/) {
    MatchInviteLocks::Remove(*this);
}

void PrivateUnrankedMatchInvitePrompt::OnUpdate() {
    if (!m_waitingFeedEvents.empty() && !m_shownFeedEvent && !m_rootObject->IsActive()) {
        const Invite next = m_waitingFeedEvents.front();
        m_waitingFeedEvents.pop_front();
        IsOver(*next) ? next->OnSelectionMade(false) : Show(next);
    }
    RefreshVisibility();
    if (m_shownFeedEvent && IsOver(*m_shownFeedEvent)) OnSelectionMade(false);
}

// --- One challenge

void PrivateUnrankedMatchInvitePrompt::Show(const Invite& invite) {
    m_shownFeedEvent = invite;
    const std::string message = SentenceOf(*invite, m_messageTextColor).ForLabel();
    m_messageText->SetText(message);
    m_messageText->LazyInitFontStyle();
    const bool canWrite = !m_messageText->Font() || m_messageText->Font()->HasCharacters(invite->SenderDisplayName());
    const bool usesOther = m_messageTextAlt && !canWrite;
    if (usesOther) m_messageTextAlt->SetText(message);
    ShowPart(m_messageTextAlt, usesOther);
    ShowPart(m_messageText, !usesOther);
    AudioController::Play(m_audioOnShown);
}

bool PrivateUnrankedMatchInvitePrompt::IsOver(const FeedEventPrivateMatchInvite& invite) const {
    if (invite.IsLocallyDestroyed()) return true;
    const PrivateMatchmakingTimeout* const timeout = PropertyProvider::PrivateMatchmakingTimeout();
    if (!timeout || !ServerTime::IsServerTimeValid()) return false;
    const std::chrono::duration<float> open(timeout->timeoutSeconds + c_localExpiryTimeBuffer);
    return invite.TimeStamp() + std::chrono::duration_cast<QM::DateTime::duration>(open) < ServerTime::UTCTimeNow();
}

void PrivateUnrankedMatchInvitePrompt::OnSelectionMade(bool accepted) {
    if (const Invite answered = std::exchange(m_shownFeedEvent, nullptr)) answered->OnSelectionMade(accepted);
}

// --- In and out

void PrivateUnrankedMatchInvitePrompt::RefreshVisibility() {
    if (m_rootObject->IsActive() && !m_positionTweener->IsTweening() && m_positionTweener->GetTweenValue() <= 0)
        m_rootObject->SetActive(false);
    if (!m_shownFeedEvent) {
        Slide(Tweener::Direction::Reverse);
    } else if (!m_rootObject->IsActive()) {
        m_rootObject->SetActive(true);
        Slide(Tweener::Direction::Forward);
    }
    const bool canAnswer = m_shownFeedEvent && !MatchInviteLocks::AnyIsHeld();
    for (const engine::Ref<UIButton_Base>& button : m_buttons) button->SetInteractable(canAnswer);
}

void PrivateUnrankedMatchInvitePrompt::Slide(Tweener::Direction direction) {
    if (m_direction == direction || !m_rootObject->IsActive()) return;
    m_direction = direction;
    m_positionTweener->Play(direction);
}
