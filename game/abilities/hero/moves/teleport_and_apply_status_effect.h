#pragma once

#include <string>

#include "game/abilities/hero/moves/teleport.h"
#include "game/units/attacks/attack_info.h"
#include "game/units/kinds/unit_base.h"

// Teleports, then hurts those around the hero and puts a status effect on them when the animation says so.
class HeroAbilityCompTeleportAndApplyStatusEffect : public HeroAbilityCompTeleport {
public:
    static void Describe(engine::TypeBuilder<HeroAbilityCompTeleportAndApplyStatusEffect>& type);

    void Init(HeroUnit& hero) override;
    void OnCompleted() override;
    void OnDisabled() override { StopListening(); }  // the hero left in the middle of it

private:
    void OnTimelineTrigger(const AnimationEventTimeLineData& event);
    void StopListening();

    KnockbackStrength m_knockbackStrength = KnockbackStrength::None;
    std::string m_freezeTriggerString;

    UnitBase::TriggerToken m_triggerListener = 0;
};
