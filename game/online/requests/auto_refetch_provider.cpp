/*
 * Decides frame by frame whether a fetch starts, and turns its answer into data or a planned
 * retry. Every fetch passes through TryFetch, which refuses a second one under way and those over
 * the rate limit. Retries are only noted with a time; FetchWhatIsDue sends them, and does so
 * before it asks whether data is due.
 */
#include "game/online/requests/auto_refetch_provider.h"

#include <utility>

#include "engine/time/clock.h"
#include "game/core/services/module_log.h"

void AutoRefetcher::FetchNow(bool retryIfFetchFails, bool queueRequestIfAlreadyFetching) {
    if (!AsProvider().ShouldRun()) return;
    m_autoRetryIfFetchFails = retryIfFetchFails;
    if (IsFetching() && queueRequestIfAlreadyFetching) return RetryAtOnce();
    m_currentRetryDelay = c_retryDelayInitial;
    m_retryIsPending = false;
    TryFetch(AutoRefetchProviderFetchReason::RequestedRefetch);
}

// The current delay is used first and lengthened afterwards: with a factor of 2, failures in a row
// wait 2, 4, then 8 seconds.
void AutoRefetcher::QueueLengtheningRetryAfterFailure(const std::string& message, float exponentialFactor) {
    QM::ModuleLog::Get("AutoRefetchProvider").Write(message);
    m_retryIsPending = true;
    m_timeToRetryAt = engine::Clock::SinceStart() + m_currentRetryDelay;
    m_currentRetryDelay *= exponentialFactor;
}

void AutoRefetcher::BeginFetching() {
    m_currentRetryDelay = c_retryDelayInitial;
    m_fetchState = State::Started;
    m_appJustUnpaused = false;
    m_fetchesThisSpamPeriod = 0;
    m_autoRetryIfFetchFails = true;
    const bool isFirst = !std::exchange(m_hasDoneFirstBegin, true);
    if (FetchOnEveryBegin() || (isFirst && FetchOnFirstBegin())) TryFetch(AutoRefetchProviderFetchReason::Begin);
}

void AutoRefetcher::FetchWhatIsDue() {
    AdvanceSpamPeriod();
    const bool justResumed = std::exchange(m_appJustUnpaused, false);
    if (m_fetchState == State::Stopped || IsFetching()) return;
    if (m_retryIsPending) {
        // The rest of the wait is skipped after a pause: the retry time becomes now, so the test
        // below lets it through in this same frame.
        if (justResumed) RetryAtOnce();
        if (engine::Clock::SinceStart() < m_timeToRetryAt) return;
        m_retryIsPending = false;
        TryFetch(AutoRefetchProviderFetchReason::RefetchAfterFail);
    } else if (FetchIsDue()) {
        m_currentRetryDelay = c_retryDelayInitial;
        TryFetch(AutoRefetchProviderFetchReason::FetchWasDue);
    }
}

void AutoRefetcher::EndFetching() {
    m_retryIsPending = false;
    m_fetchState = State::Stopped;
}

void AutoRefetcher::OnResumed() {
    m_fetchesThisSpamPeriod = 0;
    m_appJustUnpaused = true;
}

// After a period that used up its fetches, the next one allows a single fetch.
void AutoRefetcher::AdvanceSpamPeriod() {
    const int period = static_cast<int>(engine::Clock::SinceStart() / SpamCheckPeriod());
    if (period == m_currentSpamPeriod) return;
    m_currentSpamPeriod = period;
    const int allowed = SpamCheckAllowableFetches();
    // With 3 allowed, 3 used start the new period at 2, leaving room for one. Using that one makes
    // 3 again, so the next period is just as tight; a period that ends at 2 or less resets the
    // count to 0.
    m_fetchesThisSpamPeriod = m_fetchesThisSpamPeriod >= allowed ? allowed - 1 : 0;
}

void AutoRefetcher::TryFetch(AutoRefetchProviderFetchReason reason) {
    if (IsFetching() || m_fetchesThisSpamPeriod >= SpamCheckAllowableFetches()) return;
    m_autoRetryIfFetchFails = true;
    ++m_fetchesThisSpamPeriod;
    OnAboutToFetch(reason);
    // Set before sending, so that an answer arriving during the call is not overwritten by
    // Fetching afterwards.
    m_fetchState = State::Fetching;
    SendFetchRequest([this, life = engine::Ref<engine::Object>(&AsProvider())](const services::BackendAnswer& answer) {
        if (life) OnAnswer(answer);
    });
}

void AutoRefetcher::OnAnswer(const services::BackendAnswer& answer) {
    // Read now because the flag is cleared below before the data is parsed; an unreadable answer
    // can then still lead to a retry.
    const bool retries = m_autoRetryIfFetchFails;
    if (!answer.HasErrors() && answer.HasScriptData()) {
        m_fetchState = State::Fetched;
        m_autoRetryIfFetchFails = false;
        try {
            OnGotFetchData(answer.WholeJson());
            // Cleared only after the handler returns, so IsFirstFetchResult is still true inside
            // it, and stays true if it throws.
            m_isFirstFetchResult = false;
            return;
        } catch (const engine::Error& error) {
            LogUnreadable(error);
        }
    }
    OnGotFetchError();
    m_fetchState = State::Failed;
    if (retries) QueueLengtheningRetryAfterFailure(std::string(AsProvider().Type().ShortName()) + ": Fetch failed.", 2);
}

// Sends nothing itself: while a fetch is under way the note waits, and FetchWhatIsDue acts on it
// after the answer.
void AutoRefetcher::RetryAtOnce() {
    m_retryIsPending = true;
    m_currentRetryDelay = c_retryDelayInitial;
    m_timeToRetryAt = engine::Clock::SinceStart();
}
