#pragma once

#include <any>
#include <functional>
#include <memory>
#include <string>

#include "engine/time/routine.h"
#include "game/core/services/provider.h"
#include "game/online/providers/claims/tracked_response_types.h"
#include "game/online/requests/failure_words.h"
#include "game/online/requests/request_tracker.h"

class BlockingSpinner;

struct TrackedResponsesFlowStringIds {
    std::string Spinner = "STR_GACHACLAIM_CLAIMING";
    std::string Spinner_Resolving = "STR_GACHACLAIM_RESOLVING";
    std::string FriendlyError_Generic_Title = "STR_GACHACLAIM_ERROR_GENERIC_TITLE";
    std::string FriendlyError_Generic_Body = "STR_GACHACLAIM_ERROR_GENERIC";
    std::string FriendlyError_RequestPending_Body = "STR_GACHACLAIM_ERROR_PENDING_CLAIM";
    std::string FriendlyError_FailedWithCode_Body = "STR_GACHACLAIM_ERROR_FAILED";
    std::string FriendlyError_MissedServer_Body = "STR_GACHACLAIM_ERROR_DIDNT_COMPLETE";
};

// In words that are localised already. Says nothing while a lesson restricts what the player may tap.
void TellOfClaimError(const std::string& title, const std::string& body);

enum class SpinnerAppearance { Imposing, SlowAndSubtle, VerySlowAndSubtle };

// One claim or purchase at a time, whatever its payload. When the answer is lost it asks the server what it holds, and
// hands that over, sends the request again or gives up; so it does without a word when the player logs out meanwhile.
class TrackedResponseFlow {
public:
    static inline const TrackedResponsesFlowStringIds s_defaultStrings;

    virtual bool IsBusy() const { return m_state != State::Ready; }
    void ResetToReadyState();

protected:
    TrackedResponseFlow();
    ~TrackedResponseFlow();

    virtual std::string TrackedResponsePrefix() const = 0;
    // Whether a refusal, too, may hide something that the server keeps for the player.
    virtual bool ResolvesRefusals() const { return false; }
    virtual std::string NothingPendingError() const { return "No Tracked Response found on the server. raw="; }
    virtual void OnFailedForGood() {}  // just before the caller hears of it

    void ShowFriendlyErrorMessageToPlayer(const std::string& titleStrId, const std::string& bodyStrId) const;
    void ShowInternalErrorCodeMsgToPlayer(const std::string& failCode) const;
    void ShowBlockingDialog(const std::string& bodyStringId, SpinnerAppearance spinnerAppearance);
    void UpdateBlockingDialogText(const std::string& newStringId);
    void ClearBlockingDialog();

private:
    template <class, class, class>
    friend class TrackedResponseFlowManager;
    enum class State { Ready, Requesting, ResolvingError };

    struct Outcome {
        bool success = false;
        std::any payload = {};
        std::string rawError = {};
        std::string trackingId = {};
    };
    struct Claim {
        services::BackendRequest request;
        std::function<void(const Outcome&)> callback;
        bool messageErrorsToPlayer = false;
        bool resendRequestIfPresumedMissedServer = false;
        std::string playerId = {};  // who claims
    };

    virtual engine::Component& AsComponent() = 0;
    virtual Outcome ReadAnswer(const services::Json& answer) const = 0;  // raises an error when it can't

    bool Start(SpinnerAppearance spinnerMode, const TrackedResponsesFlowStringIds& stringIds, Claim claim,
               bool showBlockingSpinner, bool blockAllInputWhilePending);
    bool MayStart(const TrackedResponsesFlowStringIds& stringIds, bool messageErrorsToPlayer) const;
    void SendRequest(const Claim& claim);
    void OnAnswer(const Claim& claim, const services::BackendAnswer& answer);
    static bool HasPlayerLeft(const Claim& claim);
    void AbortWithUnknownError(const Claim& claim, const std::string& rawError, const FailureWords& words);
    engine::Routine Resolve(Claim claim, std::string rawError, FailureWords wordsForNothing);
    void Finish(const Claim& claim, const Outcome& outcome);

    State m_state = State::Ready;
    TrackedResponsesFlowStringIds m_stringIds;
    int m_retryCount = 0;
    std::unique_ptr<BlockingSpinner> m_spinner;
};

// Base of the provider of one kind of claim. Who has shown the rewards of a good outcome tells
// TrackedResponsesProvider::MarkTrackedResponseAsResolved.
template <class ManagerType, class ResponseType, class DataType>
class TrackedResponseFlowManager : public QM::Provider<ManagerType>, public TrackedResponseFlow {
public:
    static void Describe(engine::TypeBuilder<TrackedResponseFlowManager>& type) {
        type.template Class<QM::Provider<ManagerType>>("TrackedResponseFlowManager");
    }
    using CallbackDelegate = std::function<void(bool success, const DataType* scriptData, const std::string& rawError,
                                                const std::string& trackingId)>;
    using SimpleClaimOrPurchaseHandler = std::function<void(bool success, const DataType* data)>;

    // True: the request was sent, and the callback runs exactly once, later. False: refused, and it never runs.
    bool StartPurchaseOrClaim(SpinnerAppearance spinnerMode, const TrackedResponsesFlowStringIds& stringIds,
                              const BaseRequest& request, CallbackDelegate callback, bool messageErrorsToPlayer,
                              bool showBlockingSpinner, bool resendRequestIfPresumedMissedServer,
                              bool blockAllInputWhilePending) {
        const auto told = [callback = std::move(callback)](const Outcome& outcome) {
            if (!callback) return;
            callback(outcome.success, std::any_cast<DataType>(&outcome.payload), outcome.rawError, outcome.trackingId);
        };
        return Start(spinnerMode, stringIds,
                     {request.Request(), told, messageErrorsToPlayer, resendRequestIfPresumedMissedServer},
                     showBlockingSpinner, blockAllInputWhilePending);
    }

    // Most have nothing to do but to answer.
    bool ShouldRun() const override { return true; }
    void BeginPerformOperation() override {}
    void PerformOperation() override {}
    void EndPerformOperation() override {}

    // An override calls it.
    void OnCreated() override {
        QM::Provider<ManagerType>::OnCreated();
        TrackedResponseTypes::RegisterTypeMappings<DataType>(
            TrackedResponsePrefix(), [self = engine::Ref<TrackedResponseFlowManager>(this)](const std::any& payload) {
                return self && self->HandleHomescreenTrackedResponseResolution(std::any_cast<const DataType&>(payload));
            });
    }

protected:
    // Shows a result that was found pending at home. True: go on with the next one.
    virtual bool HandleHomescreenTrackedResponseResolution(const DataType& responseObject) = 0;

private:
    engine::Component& AsComponent() final { return *this; }
    Outcome ReadAnswer(const services::Json& answer) const final {
        const ResponseType response = ReadRecord<ResponseType>(answer);
        const DataType* const payload = response.TrackedPayload();
        if (!payload) return {.success = true};
        return {.success = true, .payload = *payload, .trackingId = payload->trackedResponseId};
    }
};
