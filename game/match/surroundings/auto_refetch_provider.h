#pragma once

#include "game/core/services/provider.h"
#include "game/sim/sync/base_request.h"

enum class FetchReason { Unknown, Begin, RefetchAfterFail, FetchWasDue, RequestedRefetch, AppFocusRefetch };

// When a data set of the backend is fetched: at the start, when it is due, when someone asks, and after a failure with
// a growing delay; never more than a few times in a few seconds. Times are game time.
class RefetchSchedule {
public:
    static constexpr float c_retryDelayInitial = 2;  // seconds
    static constexpr int c_allowableFetches = 3;     // in one period
    static constexpr float c_period = 3;             // seconds

    void Begin();
    bool IsRetryDue();
    bool TakeFetch();  // whether one more is allowed now
    void QueueRetry(float delayFactor);
    void RetryNow();
    void CancelRetry() { m_retryIsPending = false; }
    void ResetDelay() { m_currentRetryDelay = c_retryDelayInitial; }
    bool RetryIsPending() const { return m_retryIsPending; }
    void AdvancePeriod();
    void OnResumed() { m_fetchesThisPeriod = 0; }

private:
    bool m_retryIsPending = false;
    float m_currentRetryDelay = c_retryDelayInitial;
    float m_timeToRetryAt = -1;
    int m_currentPeriod = 0;
    int m_fetchesThisPeriod = 0;
};

// Base of a provider that keeps one data set of the backend fetched and fresh.
template <class T>
class AutoRefetchProvider : public QM::Provider<T> {
public:
    static void Describe(engine::TypeBuilder<AutoRefetchProvider>& type) {
        type.template Class<QM::Provider<T>>("AutoRefetchProvider");
    }

    bool IsFetching() const { return m_state == State::Fetching; }
    bool HasFetched() const { return m_state == State::Fetched; }
    bool HasFetchedOrFailed() const { return HasFetched() || m_state == State::Failed; }

    void BeginPerformOperation() override {
        m_schedule.Begin();
        m_state = State::Started;
        const bool isFirst = !std::exchange(m_hasDoneFirstBegin, true);
        if (FetchOnEveryBegin() || (isFirst && FetchOnFirstBegin())) TryFetch(FetchReason::Begin);
    }
    void PerformOperation() override {
        m_schedule.AdvancePeriod();
        if (m_state == State::Stopped || IsFetching()) return;
        if (m_schedule.RetryIsPending()) {
            if (m_schedule.IsRetryDue()) TryFetch(FetchReason::RefetchAfterFail);
        } else if (FetchIsDue()) {
            m_schedule.ResetDelay();
            TryFetch(FetchReason::FetchWasDue);
        }
    }
    void EndPerformOperation() override {
        m_schedule.CancelRetry();
        m_state = State::Stopped;
    }
    void OnApplicationPaused(bool paused) override {
        if (paused) return;
        m_schedule.OnResumed();
        if (m_schedule.RetryIsPending()) m_schedule.RetryNow();
    }

protected:
    virtual bool FetchOnFirstBegin() const = 0;
    virtual bool FetchOnEveryBegin() const = 0;
    virtual bool FetchIsDue() const = 0;  // asked each frame while no fetch is under way
    virtual void OnAboutToFetch(FetchReason reason) = 0;
    virtual void OnGotFetchError() = 0;
    virtual void OnGotFetchData(const QM::QMDataObjectPtr& scriptData) = 0;
    virtual void SendFetchRequest(RequestTracker::Callback handler) = 0;

private:
    enum class State { Stopped, Started, Fetching, Fetched, Failed };

    void TryFetch(FetchReason reason) {
        if (IsFetching() || !m_schedule.TakeFetch()) return;
        OnAboutToFetch(reason);
        m_state = State::Fetching;
        SendFetchRequest([self = engine::Ref<AutoRefetchProvider>(this)](const QM::QMDataObjectPtr& scriptData) {
            if (self) self->OnAnswer(scriptData);
        });
    }
    void OnAnswer(const QM::QMDataObjectPtr& scriptData) {
        m_state = scriptData ? State::Fetched : State::Failed;
        if (scriptData) return OnGotFetchData(scriptData);
        OnGotFetchError();
        m_schedule.QueueRetry(2);
    }

    State m_state = State::Stopped;
    bool m_hasDoneFirstBegin = false;
    RefetchSchedule m_schedule;
};
