#include "game/match/surroundings/auto_refetch_provider.h"

#include "engine/time/clock.h"

void RefetchSchedule::Begin() {
    m_currentRetryDelay = c_retryDelayInitial;
    m_fetchesThisPeriod = 0;
}

// After a period that used up its fetches, the next one allows a single fetch.
void RefetchSchedule::AdvancePeriod() {
    const int period = static_cast<int>(engine::Clock::SinceStart() / c_period);
    if (period == m_currentPeriod) return;
    m_currentPeriod = period;
    m_fetchesThisPeriod = m_fetchesThisPeriod >= c_allowableFetches ? c_allowableFetches - 1 : 0;
}

bool RefetchSchedule::TakeFetch() {
    if (m_fetchesThisPeriod >= c_allowableFetches) return false;
    ++m_fetchesThisPeriod;
    return true;
}

bool RefetchSchedule::IsRetryDue() {
    if (engine::Clock::SinceStart() < m_timeToRetryAt) return false;
    m_retryIsPending = false;
    return true;
}

void RefetchSchedule::QueueRetry(float delayFactor) {
    m_retryIsPending = true;
    m_timeToRetryAt = engine::Clock::SinceStart() + m_currentRetryDelay;
    m_currentRetryDelay *= delayFactor;
}

void RefetchSchedule::RetryNow() {
    m_timeToRetryAt = engine::Clock::SinceStart();
    m_currentRetryDelay = c_retryDelayInitial;
}
