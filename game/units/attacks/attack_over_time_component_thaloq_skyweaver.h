#pragma once

#include "game/units/attacks/attack_over_time_component.h"

class RotatingOrbsComponent;

// Shots leave from whichever of the circling orbs is nearest to the target.
class AttackOverTimeComponent_ThaloqSkyweaver : public AttackOverTimeComponent {
public:
    static void Describe(engine::TypeBuilder<AttackOverTimeComponent_ThaloqSkyweaver>& type);

protected:
    void AttackTargetAttackable() override;

private:
    engine::Ref<RotatingOrbsComponent> m_rotatingOrbs;
};
