#pragma once

#include <functional>
#include <string>

#include "game/units/kinds/unit_base.h"

// A unit that charges: its impact is a hit of its own.
class UnitCharge : public UnitBase {
public:
    static void Describe(engine::TypeBuilder<UnitCharge>& type);

    // Strikes the current target. The charge attack has no timeline: the callback runs before this returns.
    void TriggerChargeAttack(const std::function<void()>& onAttackTimelineEnded);

protected:
    void InitAnimations() override;

private:
    std::string m_audioID_chargeImpactId;
};
