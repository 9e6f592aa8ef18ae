#pragma once

#include "engine/objects/component.h"
#include "game/sim/entities/interpolation.h"

class LockstepEntity;
class UnitDefinition;

// The resource that a player spends on cards: it grows by itself from the end of the intro to the end of the match.
// A card's cost is taken from the simulated value when its command runs, on every client; until then this client alone
// counts it as pending.
class LockstepResourceBar : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<LockstepResourceBar>& type);

    void Init(LockstepEntity& entity);
    void ApplyUnitDefinition(const UnitDefinition* definition);
    void LockstepSimulate(Fixed timeStep);
    std::int32_t CalcHashForSyncCheck() const;

    void AddResources(Fixed amount);
    void ConsumeResources(Fixed amount);
    void LocallyConsumeResources(Fixed amount);
    void LocallyRefundResources(Fixed amount);
    void SetGainRateMultiplier(Fixed multiplier) { m_gainRateMultiplier = multiplier; }
    void SetNoResourceCost(bool free);

    Fixed Available() const { return m_currentValue.Current - m_pendingSpending; }
    Fixed AvailableIgnoringPendingSpending() const { return m_currentValue.Current; }
    float AvailableInterpolated() const { return m_currentValue.Interpolated() - m_pendingSpending.FloatValue(); }
    float GetResourceBarValue() const { return Available().FloatValue(); }
    Fixed Prev() const { return m_currentValue.Prev - m_pendingSpending; }

    Fixed InitialValue;
    Fixed MaxValue = Fixed::One;
    Fixed GainRate = Fixed::One;  // a second

private:
    Fixed m_currentGainRate;
    Fixed m_gainRateMultiplier = Fixed::One;
    Fixed m_pendingSpending;
    LockstepScalar m_currentValue;
    bool m_ignoreResourceCost = false;
};
