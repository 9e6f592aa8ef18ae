#include "game/core/components/value_tweener.h"

#include <algorithm>

#include "engine/time/clock.h"

namespace QM {

void ValueTweener::Setup(float duration, bool loop, bool bounce) {
    m_rate = 1 / std::max(0.0001f, duration);
    m_loop = loop;
    m_bounce = bounce;
}

void ValueTweener::Start() {
    m_value = 0;
    m_change = m_rate;
}

void ValueTweener::Start(float newDuration) {
    Setup(newDuration, m_loop, m_bounce);
    Start();
}

void ValueTweener::Stop() {
    m_value = 0;
    m_change = 0;
}

void ValueTweener::Forward() {
    if (m_change <= 0) m_change = m_rate;
}

void ValueTweener::Backward() {
    if (m_change >= 0) m_change = -m_rate;
}

void ValueTweener::Update(bool realTime) {
    if (!IsActive()) return;
    m_value += m_change * (realTime ? engine::Clock::UnscaledDeltaTime() : engine::Clock::DeltaTime());
    // By direction: a frame that took no time doesn't end what has just started.
    const float end = m_change > 0 ? 1.0f : 0.0f;
    if (m_change > 0 ? m_value < end : m_value > end) return;
    m_value = end;
    BounceLoopStop();
}

void ValueTweener::BounceLoopStop() {
    if (m_loop) {
        if (m_bounce) {
            Reverse();
        } else {
            m_value = 0;
        }
    } else if (!m_bounce || m_value == 0) {
        m_change = 0;  // with a bounce it stays at 1 until its owner turns it back
    }
}

}  // namespace QM
