#pragma once

#include "game/units/kinds/unit_base.h"

// A unit that may be placed dormant: it stands there, as far as its options say out of the battle, until an activator
// on its object wakes it.
class UnitActivatable : public UnitBase {
public:
    static void Describe(engine::TypeBuilder<UnitActivatable>& type);

    // Flags: what a dormant unit is spared.
    enum class InactiveOptions : std::int32_t {
        None = 0,
        DisableCollisions = 1,  // with other units
        StopBeingAvoided = 2,
        NotTargetable = 4,
        Invincible = 8,
        StatusEffectImmune = 16,
        All = 31,
    };

    void Init(LockstepEntity* parent, FixedVec3 target) override;
    void OnFinishSpawn() override;
    int OnDeath() override;
    void OnStopBeingInactive() override;
    UnitActivatable* AsActivatable() override { return this; }

    bool FinishedActivating() const { return m_finishedActivating; }  // its waking animation has got that far
    void SetFinishedActivating() { m_finishedActivating = true; }
    bool TakesPart() const { return IsActivated() && m_finishedActivating; }  // can be targeted and thrown

private:
    void Apply(InactiveOptions options, bool dormant);
    void OnActivateAnimationFinished(const AnimationEventTimeLineData& event);

    bool m_triggerFlagsAfterSpawn = false;
    InactiveOptions m_optionsOnDeactivate = InactiveOptions::All;
    InactiveOptions m_optionsOnActivate = InactiveOptions::All;
    bool m_activateOnDeath = true;
    std::string m_vfxOnExitInactive;
    bool m_useIdleAlternative = true;

    bool m_onStopBeingInactiveTriggered = false;
    bool m_finishedActivating = false;
    TriggerToken m_activationListener = 0;
};
const engine::EnumTable& EnumTableOf(UnitActivatable::InactiveOptions);
