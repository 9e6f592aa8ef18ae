#pragma once

#include <vector>

#include "game/sim/entities/entity_component.h"
#include "game/units/health/status_effects.h"

// Puts one kind of status effect on units. Its strength comes from the stats of whoever applies it, so that it grows
// with the card's level.
class StatusEffectApply_Base : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<StatusEffectApply_Base>& type);

    virtual void ApplyStatusEffect() = 0;

    // What `source` applied ends; the same effect from others goes on.
    void RemoveStatusEffect(const LockstepEntity& source, const std::vector<EntityHandle>& unitsToRemove) const;
    void RemoveStatusEffect(const LockstepEntity& source, UnitBase& unitToRemove) const;

    StatusEffectData* EffectData() const;  // none when the match doesn't know the effect

protected:
    void ApplyStatusEffectToUnit(LockstepEntity& sourceEntity, UnitBase& targetUnit) const;

private:
    StatusEffectType m_statusEffectType = StatusEffectType::Poison;
};
