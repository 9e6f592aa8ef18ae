#pragma once

#include <optional>
#include <string>

#include "game/sim/entity_component.h"

class TargetZone;

// One thing that a spell does to those in its area. It lies on the spell's own object; the spell switches it on at the
// start of one phase and off at that of a later one.
class SpellEffect : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<SpellEffect>& type);

    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void DeInit() override;

    virtual void ResetSpell() {}  // a repeatable spell begins anew
    // With the seconds until it will be switched off; without them when it is.
    virtual void EnableEffect(bool enabled, std::optional<Fixed> duration);

protected:
    virtual void InitEffect(LockstepEntity& /*entity*/, const UnitDefinition* /*unitDef*/) {}  // the last step of Init
    virtual void DeInitEffect() {}

    bool m_effectEnabled = false;
    TargetZone* m_targetZone = nullptr;  // the spell's; maybe none

private:
    std::string m_audioOnEnable;
    float m_audioFadeOutLength = 1;  // seconds
};
