#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/player/catalogue/unit_stat_type.h"
#include "game/sim/entities/entity_component.h"

class AttackComponentBase;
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

    // Who is in the zone now. A list of its own: what a hit sets off may ask the zone again.
    std::vector<LockstepEntity*> TargetsInZone() const;
    // Of the spell, or of its caster where the attack component takes its numbers from there. 0 when absent.
    Fixed DamageStat(UnitStatType type) const;
    void HealCaster(Fixed healthPerVictim, std::size_t victims);

    bool m_effectEnabled = false;
    TargetZone* m_targetZone = nullptr;                  // the spell's; maybe none
    engine::Ref<AttackComponentBase> m_attackComponent;  // likewise: its damage goes through this

private:
    std::string m_audioOnEnable;
    float m_audioFadeOutLength = 1;  // seconds
};
