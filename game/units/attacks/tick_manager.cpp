/*
 * Splits a total into ticks and runs a callback at a steady rate, optionally for a limited
 * duration. Time left over from a step carries into the next, so the rate doesn't drift with the
 * step length.
 */
#include "game/units/attacks/tick_manager.h"

#include "engine/fixed/lock_step_entity_hash.h"

TickManager::TickValue TickManager::CalculateTickValue(Fixed totalValue, Fixed duration, Fixed tickRate) {
    if (tickRate < c_shortestTickRate) return {-Fixed::One, -1};
    // A started interval counts as a whole tick: 5 seconds at a rate of 2 give 3 ticks, so a total
    // of 30 becomes 10 each.
    const int ticks = std::max(1, Fixed::Ceil(duration / tickRate));
    return {totalValue / ticks, ticks};
}

TickManager::TickInstance::TickInstance(Fixed tickRate, std::optional<Fixed> duration, std::function<void()> onTick,
                                        std::optional<Fixed> initialDelay)
    : m_tickRate(tickRate < c_shortestTickRate ? c_defaultTickRate : tickRate),
      m_tickTimer(initialDelay.value_or(Fixed())),
      m_tickDuration(duration),
      m_onTick(std::move(onTick)) {}

void TickManager::TickInstance::LockstepSimulate(Fixed timeStep, std::optional<Fixed> newTickRate) {
    // With 0.2 left and a step of 0.4, the duration falls to -0.2 and the timer advances by 0.2.
    if (m_tickDuration) {
        if (*m_tickDuration <= 0) return;
        *m_tickDuration = *m_tickDuration - timeStep;
        // Only the part of the step that still lay within the duration counts.
        if (*m_tickDuration <= 0) timeStep = Fixed::Max(Fixed(), *m_tickDuration + timeStep);
    }
    if (newTickRate) m_tickRate = *newTickRate;
    // One long step can tick several times: timer 0.1, rate 0.5 and step 1.2 give three ticks and
    // leave 0.4.
    m_tickTimer = m_tickTimer - timeStep;
    while (m_tickTimer <= 0) ForceTick(true);
}

void TickManager::TickInstance::ForceTick(bool updateTimer) {
    if (updateTimer) m_tickTimer = m_tickTimer + m_tickRate;
    m_onTick();
}

void TickManager::TickInstance::CalcHashForSyncCheck(LockStepEntityHash& hash) const {
    hash.Add(m_tickRate.RawValue ^ m_tickTimer.RawValue, EntitySyncHashID::TickInstance);
}
