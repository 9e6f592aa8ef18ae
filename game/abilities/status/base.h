#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "game/sim/entities/entity_handle.h"
#include "game/units/attacks/tick_manager.h"
#include "game/units/health/status_effects.h"
#include "game/units/stats/unit_stat_modifier.h"

class EffectGroup;

// The unit that an effect acts on. It may lack any of the parts.
struct StatusEffectVictim {
    UnitBase& unit;
    LockstepAttackable* attackable;
    AttackComponentBase* attackComponent;
    MoveComponentBase* moveComponent;
};

// What one source contributes to an effect.
struct StatusEffectDataContainer {
    Fixed score;  // among the effect's entries, from its beginning
    Fixed timeRemaining;
    Fixed totalDamage = Fixed::One;  // over the whole duration; where the effect multiplies: the multiplier
    Fixed tickDamage;
    Fixed duration;
    Fixed tickRate = Fixed::One;
    EntityHandle sourceEntity;
};

// One kind of status effect on one unit. It keeps an entry for each source; the one with the highest score acts.
class StatusEffectBase {
public:
    StatusEffectBase(const StatusEffectData& data, const StatusEffectVictim& victim);
    virtual ~StatusEffectBase();
    StatusEffectBase(const StatusEffectBase&) = delete;

    virtual bool IsEntityValid() const { return true; }  // whether it can take hold of the unit
    void Initialize(bool showVFX);                       // after the first AddEffect
    void Cleanup();
    virtual void LockstepSimulate(Fixed timestep);

    // From the same source, only the time begins anew.
    void AddEffect(Fixed damage, Fixed duration, Fixed tickRate, StatusEffectCalcType valueType,
                   LockstepEntity* sourceEntity);
    void RemoveEffect(const LockstepEntity& sourceEntity);
    virtual bool IsEffectActive() const;

protected:
    // --- What the kinds differ in
    virtual void Begin() {}
    virtual void End() {}
    virtual void OnTick(const StatusEffectDataContainer& /*active*/) {}
    virtual Fixed CalculateScore(const StatusEffectDataContainer& entry) const = 0;
    virtual void UpdateStatModifier();  // after each change of the entries
    virtual void PlayVFX();             // by the unit's size, for as long as the effect was to last

    const StatusEffectDataContainer* ActiveEntry() const;  // the later of equals; none without entries
    Fixed LongestTimeRemaining() const;
    void ApplyTickHit(Fixed damage);
    void UpdateHealthBarVisuals();

    // --- Visuals
    static constexpr float c_ownLength = -1;  // of the effect group
    const std::string& VFXForSize() const;
    const std::string& FirstVFXForSize() const;  // a larger one where the fitting one is missing
    void PlayOnUnit(const std::string& effectGroup, float duration);

    const StatusEffectData& m_data;
    const StatusEffectVictim m_victim;
    UnitStatModifier::Handle m_appliedModifier;  // follows the entries
    std::shared_ptr<EffectGroup> m_activeEffectGroup;

private:
    static constexpr float c_vfxMediumHeight = 3;
    static constexpr float c_vfxLargeHeight = 6;

    bool Refresh(LockstepEntity* sourceEntity, Fixed duration);
    StatusEffectDataContainer MakeEntry(Fixed damage, Fixed duration, Fixed tickRate,
                                        StatusEffectCalcType valueType) const;
    float HeightOfUnit() const;

    UnitStatModifier m_statModifier;
    std::optional<TickManager::TickInstance> m_tick;
    std::vector<StatusEffectDataContainer> m_entries;
};
