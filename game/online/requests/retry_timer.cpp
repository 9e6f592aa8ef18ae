#include "game/online/requests/retry_timer.h"

#include <algorithm>
#include <iterator>

#include "engine/base/process_state.h"
#include "engine/time/clock.h"

namespace {

struct SignIns {
    int count = 0;
};

int CurrentSignIn() {
    return engine::ProcessState<SignIns>().count;
}

}  // namespace

void RetryTimer::OnSignedIn() {
    ++engine::ProcessState<SignIns>().count;
}

void RetryTimer::OnFailure() {
    constexpr double c_pauses[] = {2, 4, 8, 16, 30};  // seconds
    if (std::exchange(m_session, CurrentSignIn()) != CurrentSignIn()) m_failures = 0;
    m_dueAt = engine::Clock::SinceStartUnscaled() + c_pauses[m_failures];
    m_failures = std::min<int>(m_failures + 1, std::size(c_pauses) - 1);
}

bool RetryTimer::TakeIfDue() {
    if (!m_dueAt || (m_session == CurrentSignIn() && engine::Clock::SinceStartUnscaled() < *m_dueAt)) return false;
    m_dueAt.reset();
    return true;
}
