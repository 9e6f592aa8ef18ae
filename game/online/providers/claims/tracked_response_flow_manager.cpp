#include "game/online/providers/claims/tracked_response_flow_manager.h"

#include <algorithm>

#include "engine/base/guard.h"
#include "game/core/text/text.h"
#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/online/session/blocking_spinner.h"
#include "game/online/session/game_server_backend.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/input/pointer_input_module.h"

namespace {

void TellOfFailCode(const TrackedResponsesFlowStringIds& stringIds, const std::string& failCode) {
    TellOfClaimError(QM::Text::Get(stringIds.FriendlyError_Generic_Title),
                     QM::Text::Get(stringIds.FriendlyError_FailedWithCode_Body) + " " + failCode);
}

BlockingSpinner::Timing TimingOf(SpinnerAppearance appearance) {
    if (appearance == SpinnerAppearance::Imposing) return BlockingSpinner::c_imposing;
    if (appearance == SpinnerAppearance::VerySlowAndSubtle) return {3, 0.333f, 4};
    return {3, 0.67f, 2};
}

}  // namespace

void TellOfClaimError(const std::string& title, const std::string& body) {
    if (PointerInputModule_QM::IsInputRestricted()) return;
    UIDialogManager::Instance()->EnqueueInfoDialog(true, title, body);
}

TrackedResponseFlow::TrackedResponseFlow() : m_spinner(std::make_unique<BlockingSpinner>()) {}
TrackedResponseFlow::~TrackedResponseFlow() = default;

bool TrackedResponseFlow::Start(SpinnerAppearance spinnerMode, const TrackedResponsesFlowStringIds& stringIds,
                                Claim claim, bool showBlockingSpinner, bool blockAllInputWhilePending) {
    if (!MayStart(stringIds, claim.messageErrorsToPlayer)) return false;
    m_stringIds = stringIds;
    claim.playerId = GameServerBackend::Instance()->UserId();
    if (showBlockingSpinner) ShowBlockingDialog(stringIds.Spinner, spinnerMode);
    if (blockAllInputWhilePending) PointerInputModule_QM::SetBlockAllInput(true, &AsComponent());
    SendRequest(claim);
    return true;
}

bool TrackedResponseFlow::MayStart(const TrackedResponsesFlowStringIds& stringIds, bool messageErrorsToPlayer) const {
    const auto provider = TrackedResponsesProvider::Instance();
    if (!provider || (TrackedResponsesProvider::IsTracking() && !provider->HasEverHadKnownState())) {
        if (messageErrorsToPlayer) TellOfFailCode(stringIds, "NOT_INIT");
        return false;
    }
    if (TrackedResponsesProvider::IsTracking() && provider->AreTrackedResponsesPending(TrackedResponsePrefix())) {
        provider->RequestResolutionOnHomescreen();
        if (messageErrorsToPlayer) {
            ShowFriendlyErrorMessageToPlayer(stringIds.FriendlyError_Generic_Title,
                                             stringIds.FriendlyError_RequestPending_Body);
        }
        return false;
    }
    if (IsBusy() && messageErrorsToPlayer) ShowInternalErrorCodeMsgToPlayer("IN_PROGRESS");
    return !IsBusy();
}

void TrackedResponseFlow::SendRequest(const Claim& claim) {
    m_state = State::Requesting;
    GSRequestTracker::Send(claim.request, [this, claim, life = engine::Ref(&AsComponent())](const auto& answer) {
        if (life) OnAnswer(claim, answer);
    });
}

void TrackedResponseFlow::OnAnswer(const Claim& claim, const services::BackendAnswer& answer) {
    PointerInputModule_QM::SetBlockAllInput(false, &AsComponent());
    std::string rawError = answer.ErrorJson();
    if (!answer.HasErrors()) {
        try {
            const Outcome outcome = ReadAnswer(answer.body);
            ClearBlockingDialog();
            return Finish(claim, outcome);
        } catch (const engine::Error& error) {
            LogUnreadable(error);
            rawError = "got server response but scriptData failed to deserialize.";
        }
    }
    const bool mayHaveBeenGranted = ResolvesRefusals() || !answer.HasErrors() || GSRequestTracker::IsTimeout(answer);
    const auto words = [&](const std::string& body) {
        return FailureWords::Of(answer, {m_stringIds.FriendlyError_Generic_Title, body});
    };
    if (!mayHaveBeenGranted || !TrackedResponsesProvider::IsTracking())
        return AbortWithUnknownError(claim, rawError, words(m_stringIds.FriendlyError_Generic_Body));
    if (HasPlayerLeft(claim)) return Finish(claim, {.rawError = rawError});
    m_state = State::ResolvingError;
    AsComponent().StartRoutine(Resolve(claim, rawError, words(m_stringIds.FriendlyError_MissedServer_Body)));
}

// What the server keeps now may be another player's.
bool TrackedResponseFlow::HasPlayerLeft(const Claim& claim) {
    return GameServerBackend::Instance()->UserId() != claim.playerId;
}

void TrackedResponseFlow::AbortWithUnknownError(const Claim& claim, const std::string& rawError,
                                                const FailureWords& words) {
    ClearBlockingDialog();
    ResetToReadyState();
    if (claim.messageErrorsToPlayer) ShowFriendlyErrorMessageToPlayer(words.title, words.body);
    OnFailedForGood();
    claim.callback({.rawError = rawError});
}

engine::Routine TrackedResponseFlow::Resolve(Claim claim, std::string rawError, FailureWords wordsForNothing) {
    constexpr int c_longestResendWait = 3;  // seconds
    UpdateBlockingDialogText(m_stringIds.Spinner_Resolving);
    const auto provider = TrackedResponsesProvider::Instance();
    TrackedResponsesProvider::FreshState state;
    co_await engine::Until([&] { return HasPlayerLeft(claim) || state.FetchUntilKnown(); });
    if (HasPlayerLeft(claim)) {
        Finish(claim, {.rawError = rawError});
        co_return;
    }

    if (provider->AreTrackedResponsesPending(TrackedResponsePrefix())) {
        Messaging::Dispatch(Messages::OnServerMayKnowMore);  // such as the quests that the claim has counted for
        const auto pending = provider->PeekNextPendingResponse(TrackedResponsePrefix());
        Outcome outcome{.rawError = rawError};
        if (provider->PopTrackedResponseForImmediateOpening(pending)) {
            outcome = {true, pending->ResponsePayload, rawError, pending->ResponseId};
        }
        Finish(claim, outcome);
        co_return;
    }

    rawError = NothingPendingError() + rawError;
    if (claim.resendRequestIfPresumedMissedServer) {
        const float wait = static_cast<float>(std::min(c_longestResendWait, m_retryCount));
        if (wait > 0) co_await engine::RealSeconds{wait};
        if (m_state == State::ResolvingError && !HasPlayerLeft(claim)) {
            ++m_retryCount;
            SendRequest(claim);
            co_return;
        }
        rawError = "Failed to resend the request.";  // the flow was reset meanwhile, or the player has left
    }
    if (claim.messageErrorsToPlayer) ShowFriendlyErrorMessageToPlayer(wordsForNothing.title, wordsForNothing.body);
    OnFailedForGood();
    Finish(claim, {.rawError = rawError});
}

// A caller that raises an error leaves neither a spinner nor a busy flow.
void TrackedResponseFlow::Finish(const Claim& claim, const Outcome& outcome) {
    engine::Guarded(&AsComponent(), "handing over a claim", [&] { claim.callback(outcome); });
    ClearBlockingDialog();
    ResetToReadyState();
}

void TrackedResponseFlow::ResetToReadyState() {
    m_retryCount = 0;
    m_state = State::Ready;
}

void TrackedResponseFlow::ShowFriendlyErrorMessageToPlayer(const std::string& titleStrId,
                                                           const std::string& bodyStrId) const {
    TellOfClaimError(QM::Text::Get(titleStrId), QM::Text::Get(bodyStrId));
}

void TrackedResponseFlow::ShowInternalErrorCodeMsgToPlayer(const std::string& failCode) const {
    TellOfFailCode(m_stringIds, failCode);
}

void TrackedResponseFlow::ShowBlockingDialog(const std::string& bodyStringId, SpinnerAppearance spinnerAppearance) {
    m_spinner->Show(bodyStringId, TimingOf(spinnerAppearance));
}

void TrackedResponseFlow::UpdateBlockingDialogText(const std::string& newStringId) {
    m_spinner->SetText(newStringId);
}

void TrackedResponseFlow::ClearBlockingDialog() {
    m_spinner->Clear();
}
