#pragma once

#include "game/units/attacks/attack_over_time_component.h"
#include "game/units/health/status_effects.h"

// For units that strike by their behaviour tree: whom one hits also takes a status effect. A shot has an
// AttackWithStatusEffectComponent.
class AttackOverTimeWithStatusEffectComponent : public AttackOverTimeComponent {
public:
    static void Describe(engine::TypeBuilder<AttackOverTimeWithStatusEffectComponent>& type);

protected:
    void OnApplyDamage(LockstepEntity& victim) override;

private:
    StatusEffectType m_statusEffectType = StatusEffectType::Poison;
    bool m_applyStatusEffectToObjectives = true;  // towers and generals
    std::string m_audioStatusOn;
    std::string m_audioStatusOff;
};
