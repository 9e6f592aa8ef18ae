/*
 * Holds a simulated amount, which growth caps at the maximum and spending stops at zero, beside a
 * pending sum that LocallyConsumeResources raises. ConsumeResources lowers both together, so a
 * cost announced beforehand isn't subtracted twice from what Available reports. The pending sum
 * stays out of the sync hash because it differs between clients. ApplyUnitDefinition has to run
 * before Init for its rate to count, since Init copies GainRate.
 */
#include "game/sim/entities/resource_bar.h"

#include "game/player/catalogue/unit_definition.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/host/match_host.h"

void LockstepResourceBar::Describe(engine::TypeBuilder<LockstepResourceBar>& type) {
    type.Class<engine::Component>("LockstepResourceBar");
    ENGINE_FIELDS(InitialValue, MaxValue, GainRate);
}

void LockstepResourceBar::Init(LockstepEntity&) {
    m_currentValue.Init(InitialValue);
    m_currentGainRate = GainRate;
    m_gainRateMultiplier = Fixed::One;
}

void LockstepResourceBar::ApplyUnitDefinition(const UnitDefinition* definition) {
    if (!definition || !definition->ResourceBarDef()) return;
    MaxValue = definition->ResourceBarDef()->GetFixed("resourceMax", Fixed::CreateFromInt(3));
    GainRate = definition->ResourceBarDef()->GetFixed("resourceRegenRate", Fixed::CreateFromFloat(0.01f));
}

void LockstepResourceBar::LockstepSimulate(Fixed timeStep) {
    const MatchHost& match = MatchHost::Get();
    if (!match.HasIntroFinished() || LockstepManager::MatchHasEnded()) return;
    // Comes ahead of the gain check, so it also runs in steps where growth is switched off.
    m_currentValue.BeforeSimulate();
    if (!match.ResourceGainEnabled()) return;
    const Fixed gained = timeStep * (m_currentGainRate * m_gainRateMultiplier);
    m_currentValue.Current = Fixed::Clamp(m_currentValue.Current + gained, Fixed::Zero, MaxValue);
}

std::int32_t LockstepResourceBar::CalcHashForSyncCheck() const {
    return m_currentValue.Current.RawValue ^ m_currentGainRate.RawValue;
}

void LockstepResourceBar::AddResources(Fixed amount) {
    m_currentValue.Current = Fixed::Min(m_currentValue.Current + amount, MaxValue);
}

void LockstepResourceBar::ConsumeResources(Fixed amount) {
    if (m_ignoreResourceCost) return;
    // With 5 held, 3 pending and a cost of 3, Available is 2 both before and after. On a client
    // that never announced the cost the pending sum is already zero, and without the floor it
    // would turn negative and inflate Available.
    m_currentValue.Current = Fixed::Max(m_currentValue.Current - amount, Fixed::Zero);
    m_pendingSpending = Fixed::Max(m_pendingSpending - amount, Fixed::Zero);
}

void LockstepResourceBar::LocallyConsumeResources(Fixed amount) {
    if (!m_ignoreResourceCost) m_pendingSpending = m_pendingSpending + amount;
}

void LockstepResourceBar::LocallyRefundResources(Fixed amount) {
    if (!m_ignoreResourceCost) m_pendingSpending = Fixed::Max(m_pendingSpending - amount, Fixed::Zero);
}

void LockstepResourceBar::SetNoResourceCost(bool free) {
    m_ignoreResourceCost = free;
    if (!free) return;
    // Pending costs are dropped too, because ConsumeResources no longer settles them while the
    // flag is set.
    m_currentValue.Current = MaxValue;
    m_pendingSpending = Fixed::Zero;
}
