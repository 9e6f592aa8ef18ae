#pragma once

#include <string>

#include "game/core/services/installed.h"
#include "game/core/services/provider.h"
#include "game/online/requests/request_tracker.h"

enum class AutoRefetchProviderFetchReason {
    Unknown,
    Begin,
    RefetchAfterFail,
    FetchWasDue,
    RequestedRefetch,
    AppFocusRefetch
};

// Whether data may be fetched: signed in, compatible, and not reloading. The version check hands it in.
class FetchGate : public QM::Installed<FetchGate> {
public:
    virtual ~FetchGate() = default;
    virtual bool IsOpen() const { return false; }
};

// When a data set of the backend is fetched: at the start, when it is due, when someone asks, and after a failure with
// a growing delay; never more than a few times in a few seconds. Times are game time.
class AutoRefetcher {
public:
    static constexpr float c_retryDelayInitial = 2;  // seconds

    bool IsFetching() const { return m_fetchState == State::Fetching; }
    bool HasFetched() const { return m_fetchState == State::Fetched; }
    bool HasFetchedOrFailed() const { return HasFetched() || m_fetchState == State::Failed; }
    bool FetchRetryIsPending() const { return m_retryIsPending; }

    // What the rate limit refuses is dropped: who must have a fetch looks at IsFetching and asks again.
    void FetchNow(bool retryIfFetchFails, bool queueRequestIfAlreadyFetching);
    void CancelAnyPendingRetries() { m_retryIsPending = false; }
    void QueueLengtheningRetryAfterFailure(const std::string& message, float exponentialFactor);

protected:
    ~AutoRefetcher() = default;

    virtual bool FetchOnFirstBegin() const = 0;
    virtual bool FetchOnEveryBegin() const = 0;
    virtual int SpamCheckAllowableFetches() const { return 3; }
    virtual float SpamCheckPeriod() const { return 3; }  // seconds
    virtual bool FetchIsDue() const = 0;                 // asked each frame while no fetch is under way
    virtual void OnAboutToFetch(AutoRefetchProviderFetchReason fetchReason) = 0;
    virtual void OnGotFetchError() = 0;
    virtual void OnGotFetchData(const std::string& responseJSON) = 0;  // an error raised here fails the fetch
    virtual void SendFetchRequest(GSRequestTracker::Callback handler) = 0;

    bool IsFirstFetchResult() const { return m_isFirstFetchResult; }

private:
    template <class>
    friend class AutoRefetchProvider;
    enum class State { Stopped, Started, Fetching, Fetched, Failed };

    virtual QM::Provider<>& AsProvider() = 0;
    void BeginFetching();
    void FetchWhatIsDue();
    void EndFetching();
    void OnResumed();
    void AdvanceSpamPeriod();
    void TryFetch(AutoRefetchProviderFetchReason reason);
    void OnAnswer(const services::BackendAnswer& answer);
    void RetryAtOnce();

    State m_fetchState = State::Stopped;
    bool m_isFirstFetchResult = true;
    bool m_hasDoneFirstBegin = false;
    bool m_autoRetryIfFetchFails = false;
    bool m_retryIsPending = false;
    float m_currentRetryDelay = c_retryDelayInitial;
    float m_timeToRetryAt = -1;
    int m_currentSpamPeriod = 0;
    int m_fetchesThisSpamPeriod = 0;
    bool m_appJustUnpaused = false;
};

// Base of a provider that keeps one data set of the backend fetched and fresh.
template <class T>
class AutoRefetchProvider : public QM::Provider<T>, public AutoRefetcher {
public:
    static void Describe(engine::TypeBuilder<AutoRefetchProvider>& type) {
        type.template Class<QM::Provider<T>>("AutoRefetchProvider");
    }

    bool ShouldRun() const override { return FetchGate::Get().IsOpen(); }
    // Overrides of these call them.
    void BeginPerformOperation() override { BeginFetching(); }
    void PerformOperation() override { FetchWhatIsDue(); }
    void EndPerformOperation() override { EndFetching(); }
    void OnApplicationPaused(bool paused) override {
        if (!paused) OnResumed();
    }

private:
    QM::Provider<>& AsProvider() final { return *this; }
};
