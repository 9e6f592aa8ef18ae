#pragma once

#include <functional>
#include <optional>

#include "engine/fixed/fixed.h"
#include "game/player/catalogue/ticks.h"

class LockStepEntityHash;

// Effects over time: what one tick of them does, what all ticks do together, and the clock that calls them. In seconds.
class TickManager : public Ticks {
public:
    struct TickValue {
        Fixed value;
        int totalAmountOfTicks;
    };
    // At least one tick. -1 for both when the rate is below the shortest.
    static TickValue CalculateTickValue(Fixed totalValue, Fixed duration, Fixed tickRate);

    class TickInstance;
};

// Calls back once every tick, for a while or for ever. Its owner steps it for as long as it wants ticks.
class TickManager::TickInstance {
public:
    TickInstance(Fixed tickRate, std::function<void()> onTick, std::optional<Fixed> initialDelay = std::nullopt)
        : TickInstance(tickRate, std::nullopt, std::move(onTick), initialDelay) {}
    TickInstance(Fixed tickRate, std::optional<Fixed> duration, std::function<void()> onTick,
                 std::optional<Fixed> initialDelay = std::nullopt);

    // Without an initial delay the first tick comes at once. A new tick rate must be above 0.
    void LockstepSimulate(Fixed timeStep, std::optional<Fixed> newTickRate = std::nullopt);
    void ForceTick(bool updateTimer);
    void UpdateDuration(std::optional<Fixed> newDuration) { m_tickDuration = newDuration; }

    Fixed TickRate() const { return m_tickRate; }
    Fixed TickTimer() const { return m_tickTimer; }                   // until the next tick
    std::optional<Fixed> Duration() const { return m_tickDuration; }  // what is left of it; none: for ever

    void CalcHashForSyncCheck(LockStepEntityHash& hash) const;

private:
    static constexpr Fixed c_defaultTickRate = Fixed::CreateRaw(410);

    Fixed m_tickRate;
    Fixed m_tickTimer;
    std::optional<Fixed> m_tickDuration;
    std::function<void()> m_onTick;
};
