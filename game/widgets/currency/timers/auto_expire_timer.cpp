#include "game/widgets/currency/timers/auto_expire_timer.h"

#include "game/online/requests/server_time.h"
#include "game/widgets/currency/timers/time_left.h"
#include "game/widgets/parts.h"

void AutoExpireTimer::Describe(engine::TypeBuilder<AutoExpireTimer>& type) {
    type.Class<engine::Component>("AutoExpireTimer");
    ENGINE_FIELDS(m_timerRoot, m_activeTimerLabel, m_timer, m_expiredTimerLabel);
}

void AutoExpireTimer::SetupFromEndTime(QM::DateTime endTime) {
    if (!ServerTime::IsServerTimeValid()) return Hide();
    if (!IsStillAhead(endTime)) return ShowExpired();
    ShowTimer(endTime);
}

void AutoExpireTimer::SetupFromStoreItem(const ExpiryTimer& item) {
    if (const std::optional<QM::DateTime> expiryTime = item.GetExpiryTimeIfTimerIsActive())
        return ShowTimer(*expiryTime);
    if (item.GetExpiryTimerState() == ExpiryTimer::TimerState::TimerExpired) return ShowExpired();
    Hide();
}

void AutoExpireTimer::ShowTimer(QM::DateTime expiryTime) {
    m_expiryTime = expiryTime;
    m_timer->Stop();  // where the start is refused, it must not count towards an earlier end
    m_timer->Start(expiryTime);
    ShowLabels(true);
}

void AutoExpireTimer::ShowExpired() {
    m_expiryTime.reset();
    m_timer->Stop();
    ShowLabels(false);
}

void AutoExpireTimer::Hide() {
    m_expiryTime.reset();
    m_timer->Stop();
    ShowPart(m_timerRoot, false);
}

void AutoExpireTimer::ShowLabels(bool running) {
    ShowPart(m_activeTimerLabel, running);
    ShowPart(m_timer, running);
    ShowPart(m_expiredTimerLabel, !running);
    ShowPart(m_timerRoot, true);
}

void AutoExpireTimer::OnUpdate() {
    if (!m_expiryTime || !ServerTime::IsServerTimeValid()) return;
    if (!IsStillAhead(*m_expiryTime)) return ShowExpired();
    if (!m_timer->TimerIsRunningAndValid()) ShowTimer(*m_expiryTime);  // it was told before the clock was known
}
