/*
 * Guides a private match from the invitation to the connection. For the inviting player Setup
 * sends the request and waits in Pending for a server message that accepts or refuses; for the
 * recipient it starts in Accepted. Server messages, matchmaking states, the other player's
 * presence and a countdown all feed SetUIState, where the first final state wins. Cancelling has
 * to work even before the backend has named the invitation, so a counter marks late answers, whose
 * events are then withdrawn. Setup adds the listeners and OnDismiss takes them off.
 */
#include "game/online/screens/private_matchmaker_dialog.h"

#include "engine/time/clock.h"
#include "game/core/text/text.h"
#include "game/online/matchmaking/matchmaking_requests.h"
#include "game/online/providers/property_provider.h"
#include "game/online/session/game_server_backend.h"
#include "game/online/session/server_message_provider.h"
#include "game/social/model/players/social_data_store.h"
#include "game/social/model/refusal.h"
#include "game/social/presence/presence.h"
#include "game/social/presence/social_messages.h"
#include "game/ui/input/buttons/button_new.h"
#include "game/ui/standard_dialogs/general.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/dialogs/match_dialogs.h"

namespace {

// Empty for none.
std::string EventIdOf(const services::BackendAnswer& answer) {
    // Errors and the literal text "undefined" both count as no event, for which WithdrawInvitation
    // sends nothing.
    const std::string& eventId = answer.ScriptData()["feedEventId"].AsString();
    return answer.HasErrors() || eventId == "undefined" ? "" : eventId;
}

void WithdrawInvitation(const std::string& eventId, const std::string& invitedPlayerId) {
    if (eventId.empty()) return;
    GSRequestTracker::Send(Matchmaking_AbortPrivateUnrankedMatchRequest(eventId, invitedPlayerId));
}

// Only the choice "button1" starts the download. The bundle set is copied into the callback, since
// the player may answer after the refusal message is gone.
void OfferDownloadForPrivateMatch(const BundleBits& required) {
    using QM::Text;
    DialogDefinition_General(true, Text::Get("STR_USER_ERROR_MATCH_INVITE_NO_CONTENT_TITLE"), "",
                             Text::Get("STR_USER_ERROR_RECENT_BATTLE_NO_CONENT_BODY"), Text::Get("STR_BUTTON_NOT_NOW"),
                             Text::Get("STR_BUTTON_DOWNLOAD_NOW"), false)
        .EnqueueNow([required](const DialogChoice& choice) {
            if (choice == "button1") MatchContent::Get().RequestToDownloadBundleSet(required, true);
        });
}

}  // namespace

void UIDialog_PrivateMatchmaker::Describe(engine::TypeBuilder<UIDialog_PrivateMatchmaker>& type) {
    type.Class<UIDialog>("UIDialog_PrivateMatchmaker");
    ENGINE_FIELDS(m_messageText, m_spinnerObject, m_dismissButton);
}

void UIDialog_PrivateMatchmaker::Setup(const DialogDefinition_Base<>& definition) {
    using Self = UIDialog_PrivateMatchmaker;
    constexpr float c_timeoutWithoutSetting = 30;
    UIDialog::Setup(definition);
    const auto* const invitation = dynamic_cast<const DialogDefinition_PrivateMatchmaker*>(&definition);
    if (!invitation) return;
    ServerMessageProvider::AddServerMessageListener({this, &Self::OnServerMessage});
    Messaging::AddListener(Messages::OnMatchmakingStateUpdate, this, &Self::OnMatchmakingStateUpdate);
    const PrivateMatchmakingTimeout* const timeout = PropertyProvider::PrivateMatchmakingTimeout();
    // The countdown runs for both roles, 30 seconds where the provider has no setting.
    m_timeoutCounter = timeout ? timeout->timeoutSeconds : c_timeoutWithoutSetting;
    m_targetPlayerId = invitation->TargetPlayerId;
    m_remoteEventId.clear();

    if (invitation->DialogContext == DialogDefinition_PrivateMatchmaker::Context::Recipient) {
        return SetUIState(UIState::Accepted);
    }
    SetUIState(UIState::Pending);
    if (!GameServerBackend::IsSignedIn()) return;
    // The number ties the answer to this invitation. If it was sent as 1 and then cancelled, the
    // counter has moved on to 2 or more when the answer arrives, so the event it names is
    // withdrawn and not shown. The invited player's ID is copied because the dialog itself may be
    // gone by then.
    const auto onAnswer = [self = engine::Ref(this), number = ++m_invitation,
                           invited = m_targetPlayerId](const services::BackendAnswer& answer) {
        if (self && self->m_invitation == number) return self->OnInvitationAnswered(answer);
        WithdrawInvitation(EventIdOf(answer), invited);  // it was cancelled before the backend could name it
    };
    GSRequestTracker::Send(Matchmaking_RequestPrivateUnrankedMatchRequest(m_targetPlayerId, true), onAnswer);
}

void UIDialog_PrivateMatchmaker::SetUIState(UIState state) {
    constexpr const char* c_messages[] = {"STR_DIALOG_PRIVATE_INVITE_PENDING", "STR_DIALOG_PRIVATE_INVITE_ACCEPTED",
                                          "STR_DIALOG_PRIVATE_INVITE_REFUSED", "STR_DIALOG_PRIVATE_INVITE_TIMEDOUT",
                                          "STR_DIALOG_PRIVATE_INVITE_FAILED"};
    // Relies on the order of UIState: Refused and those after it are final.
    const bool isFinal = state >= UIState::Refused;
    // One final state doesn't replace another: a countdown that runs out after a refusal leaves
    // the refusal's text. Pending and Accepted do pass, so Setup can start over from a final
    // state.
    if (isFinal && m_uiState >= UIState::Refused) return;
    m_uiState = state;
    m_messageText->SetText(QM::Text::Get(c_messages[static_cast<int>(state)]));
    m_spinnerObject->SetActive(!isFinal);
    m_dismissButton->SetStringID(isFinal ? "STR_OK" : "STR_CANCEL");
    m_dismissButton->SetInteractable(state != UIState::Accepted);
    if (isFinal) OwnPresence::Set("FE");
    // Whether the other player is in a game matters only while their answer is awaited.
    if (state == UIState::Pending) {
        Messaging::AddListener(Messages::OnSocialPlayerUpdate, this, &UIDialog_PrivateMatchmaker::OnSocialPlayerUpdate);
    } else {
        Messaging::RemoveListener(Messages::OnSocialPlayerUpdate, this,
                                  &UIDialog_PrivateMatchmaker::OnSocialPlayerUpdate);
    }
}

void UIDialog_PrivateMatchmaker::OnUpdate() {
    if (m_timeoutCounter < 0) return;
    m_timeoutCounter -= engine::Clock::UnscaledDeltaTime();
    // Reached once, as the check above then stops the clock. Acceptance doesn't stop it, so an
    // accepted match that hasn't connected in time ends as TimedOut.
    if (m_timeoutCounter < 0) SetUIState(UIState::TimedOut);
}

void UIDialog_PrivateMatchmaker::OnInvitationAnswered(const services::BackendAnswer& answer) {
    if (!IsCurrentlyVisible()) return;
    m_remoteEventId = EventIdOf(answer);
    if (!answer.HasErrors()) return;
    // An answer with errors has left the ID empty, so the closing has no invitation to withdraw.
    CloseSelfIfVisible();
    TellWhyNot(answer);
}

void UIDialog_PrivateMatchmaker::OnServerMessage(const services::ScriptMessage& message) {
    if (message.ExtCode() != "privateMatchAcknowledgement") return;
    const auto push = TryReadRecord<MatchmakingPrivateUnrankedMatchMessage>(message.body);
    if (!push || !push->data) return;
    if (!push->data->accepted) return OnRefused(*push->data);
    MatchmakingManager::Instance()->BeginMatch(LockstepManager::Mode::Multiplayer,
                                               MatchmakingManager::MatchEntryPoint::RemotePvpUnranked,
                                               push->data->matchGroup);
    SetUIState(UIState::Accepted);
}

void UIDialog_PrivateMatchmaker::OnRefused(const MatchmakingPrivateUnrankedMatch& refusal) {
    // Comes first because it writes the general text, which the two content cases then overwrite.
    // Only content lacking on the inviter's side brings the offer to download.
    SetUIState(UIState::Refused);
    const auto compatibility = static_cast<BundleCompatibility>(refusal.bundleCompatibility);
    if (compatibility == BundleCompatibility::InvitedLacksContent) {
        m_messageText->SetText(QM::Text::Get("STR_USER_ERROR_MATCH_INVITE_WAS_RECEIVED_THEIR"));
    } else if (compatibility == BundleCompatibility::InviterLacksContent) {
        m_messageText->SetText(QM::Text::Get("STR_USER_ERROR_MATCH_INVITE_WAS_RECEIVED_YOUR"));
        OfferDownloadForPrivateMatch(refusal.bundlesRequired);
    }
}

void UIDialog_PrivateMatchmaker::OnSocialPlayerUpdate(const std::string& playerId) {
    if (playerId != m_targetPlayerId) return;
    const SocialPlayerPtr player = SocialDataStore::Instance()->GetPlayer(playerId);
    if (player && player->IsInGame()) SetUIState(UIState::Refused);
}

void UIDialog_PrivateMatchmaker::OnMatchmakingStateUpdate(MatchmakingState state) {
    // Falling back to Idle counts as a failure, unless another final state came first.
    if (state == MatchmakingState::Idle) SetUIState(UIState::Failed);
    if (state == MatchmakingState::Connected) CloseSelfIfVisible();
}

void UIDialog_PrivateMatchmaker::OnButtonPress(const std::string& /*buttonID*/) {
    if (m_uiState != UIState::Pending) return;
    // Raising the counter makes an answer still on its way withdraw its event. A known ID is
    // withdrawn here and emptied by the exchange, so a second call from OnDismiss doesn't send it
    // again.
    ++m_invitation;
    WithdrawInvitation(std::exchange(m_remoteEventId, {}), m_targetPlayerId);
}

void UIDialog_PrivateMatchmaker::OnDismiss() {
    using Self = UIDialog_PrivateMatchmaker;
    UIDialog::OnDismiss();
    OnButtonPress({});  // the back key closes it without the button
    // Below 0 the countdown rests, so a dismissed dialog can't time out.
    m_timeoutCounter = -1;
    ServerMessageProvider::RemoveServerMessageListener({this, &Self::OnServerMessage});
    Messaging::RemoveListener(Messages::OnMatchmakingStateUpdate, this, &Self::OnMatchmakingStateUpdate);
    Messaging::RemoveListener(Messages::OnSocialPlayerUpdate, this, &Self::OnSocialPlayerUpdate);
}
