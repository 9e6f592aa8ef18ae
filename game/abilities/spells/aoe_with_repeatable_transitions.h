#pragma once

#include "game/abilities/spells/aoe_with_transitions.h"

// Opens, acts and closes as often as its stats say, and fades once.
class SpellAOEWithRepeatableTransitions : public SpellAOEWithTransitions {
public:
    static void Describe(engine::TypeBuilder<SpellAOEWithRepeatableTransitions>& type);

    void Init(LockstepEntity* parent, FixedVec3 target) override;

protected:
    void OnSpellStateChange_Outro() override;

private:
    void Repeat();

    bool m_reverseTargetZoneOnRepeat = false;  // of boxes
    int m_activateAmount = 0;
    int m_timesActivated = 0;
};
