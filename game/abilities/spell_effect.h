#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/sim/entity_component.h"
#include "game/units/attack_component_base.h"

class TargetZone;

// What a spell does to those in its target zone: a component on the spell's own object, in any number. The spell steps
// it before its own phases. Spells with phases switch it on and off; some kinds act without being asked.
class SpellEffect : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<SpellEffect>& type);

    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) final;
    void DeInit() final;

    // With the seconds until it will be switched off again.
    virtual void EnableEffect(bool enabled, std::optional<Fixed> duration = std::nullopt);
    virtual void ResetSpell() {}  // the spell begins another round of its phases
    bool IsEnabled() const { return m_effectEnabled; }

protected:
    // Once for each cast, with everything below in place.
    virtual void InitEffect() {}
    virtual void DeInitEffect() {}

    // Who is in the zone now. A list of its own: what a hit sets off may ask the zone again.
    std::vector<LockstepEntity*> TargetsInZone() const;
    LockstepEntity* Caster() const { return m_entity->Parent(); }  // none when it is gone
    // Of the spell, or of its caster where the attack component takes its numbers from there. 0 when absent.
    Fixed DamageStat(UnitStatType type) const;

    bool m_effectEnabled = false;
    engine::Ref<TargetZone> m_targetZone;                // on the spell's object
    engine::Ref<AttackComponentBase> m_attackComponent;  // likewise; every damage goes through it

private:
    std::string m_audioOnEnable;
    float m_audioFadeOutLength = 1;  // seconds
};
