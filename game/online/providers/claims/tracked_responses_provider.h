#pragma once

#include <any>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "game/online/providers/claims/tracked_response_types.h"
#include "game/online/requests/auto_refetch_provider.h"
#include "game/online/requests/retry_timer.h"

class BaseScreen;

// Knows which results the server still keeps for the player, shows those left over at home, and tells the server what
// the player has seen, until it confirms.
class TrackedResponsesProvider : public AutoRefetchProvider<TrackedResponsesProvider> {
public:
    static void Describe(engine::TypeBuilder<TrackedResponsesProvider>& type);
    static constexpr const char* c_storedSettingsKey = "TrRsResolved";

    struct TrackedResponse {
        std::string ResponseId;
        std::any ResponsePayload;  // the kind's record; services::Json for a purchase
    };

    bool ResponseTrackingEnabled() const { return m_responseTrackingEnabled; }
    static bool IsTracking() { return HasInstance() && Instance()->ResponseTrackingEnabled(); }
    bool IsServerStateKnown() const { return m_pendingByPrefix.has_value(); }
    bool HasEverHadKnownState() const { return m_hasEverHadKnownState; }

    // For whoever must know what the server keeps from now on, such as the result of a request whose answer was lost.
    class FreshState {
    public:
        // For each frame until it is true: then no pause between two requests is longer than a RetryTimer's.
        bool FetchUntilKnown();

    private:
        bool m_isRequested = false;
    };

    bool AreTrackedResponsesPending(std::string_view prefix) const;
    bool AreTrackedResponsesOfAnyTypePending() const;  // of the three built-in kinds
    std::vector<TrackedResponse> PendingResponses(std::string_view prefix) const;
    // None while one of the kind is being shown.
    std::optional<TrackedResponse> PeekNextPendingResponse(std::string_view prefix) const;
    bool PopTrackedResponseForImmediateOpening(const std::optional<TrackedResponse>& peeked);

    // The player has seen it.
    void MarkTrackedResponseAsResolved(const std::string& trackedResponseId);
    void MarkTrackedResponseAsResolved(std::string_view prefix, const std::string& trackedResponseId);
    void OnBeginOpeningGacha(const std::string& /*gachaId*/) {}
    void OnFinishOpeningGacha(const std::string& id) { MarkTrackedResponseAsResolved(id); }
    void OnClosePurchaseSuccessDialog(const std::string& id) { MarkTrackedResponseAsResolved(id); }
    void OnLeaveCometScreenUncleanly() { InvalidateStateAndRefetch(); }

    void RequestResolutionOnHomescreen() { m_resolveOnHomeScreen = true; }
    void InvalidateStateAndRefetch();

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override;
    void OnCreated() override;

    bool DEBUG_RunBootLogicNow = false;

protected:
    bool FetchOnFirstBegin() const override { return m_responseTrackingEnabled; }
    bool FetchOnEveryBegin() const override { return m_responseTrackingEnabled; }
    bool FetchIsDue() const override { return m_responseTrackingEnabled && !IsServerStateKnown(); }
    void OnAboutToFetch(AutoRefetchProviderFetchReason /*fetchReason*/) override { m_pendingByPrefix.reset(); }
    void OnGotFetchError() override { m_retryForWaiting.OnFailure(); }
    void OnGotFetchData(const std::string& responseJSON) override;
    void SendFetchRequest(GSRequestTracker::Callback handler) override;

private:
    using Pending = std::map<std::string, std::vector<TrackedResponse>, std::less<>>;

    void OnScreenShown(BaseScreen* screen);
    void OnScreenHiding(BaseScreen* screen);
    void OnReloadGame();
    bool IsSettledOnHomeScreenWithData() const;
    void OnSettled();

    void RecoverLeftovers();
    void RecoverPurchase(const TrackedResponse& purchase);
    void RecoverChest(const TrackedResponse& chest);
    void RecoverDailyLoginReward(const TrackedResponse& reward);
    void RecoverClaims();
    void ResolveEarly(const std::string& id);

    void ResolveOnServer(const std::string& id);
    void OnResolveAnswered(const std::string& id, bool confirmed);
    void RemovePending(const std::string& id);
    void LoadResolvedIds();
    void StoreResolvedIds() const;

    std::optional<Pending> m_pendingByPrefix;  // none while the server's state is not known
    RetryTimer m_retryForWaiting;              // the base's own pauses grow without end
    std::set<std::string, std::less<>> m_prefixesBeingProcessed;
    std::set<std::string> m_earlyResolvedTrackedResponses;
    std::vector<std::string> m_previouslyResolvedResponseIds;  // not confirmed yet; survives a restart
    std::vector<std::string> m_failedToResolveIds;
    bool m_responseTrackingEnabled = false;
    bool m_hasEverHadKnownState = false;
    engine::Ref<engine::Object> m_shownHomeScreen;
    bool m_settledOnHomeScreenWithData = false;
    bool m_resolveOnHomeScreen = true;
};
