#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/content/content.h"
#include "engine/fixed/fixed.h"
#include "engine/types/type_info.h"
#include "game/player/catalogue/unit_stat_type.h"

class AttackComponentBase;
class LockstepAttackable;
class LockstepEntity;
class MoveComponentBase;
class UnitBase;

// What may act on a unit for a while. Content stores the numbers below.
enum class StatusEffectType {
    Poison,
    Slow,
    Burn,
    Freeze,
    Stun,
    Taunt,
    Rage,
    Heal,
    DmgBuff,
    Count,  // of those above
    Fear,
    Rooted,
    Confuse,
    BrugnarrBuff,
};
const engine::EnumTable& EnumTableOf(StatusEffectType);

// What the value of an application means.
enum class StatusEffectCalcType { None, Tick, Total };
const engine::EnumTable& EnumTableOf(StatusEffectCalcType);

// One status effect as designers describe it.
struct StatusEffectData {
    static void Describe(engine::TypeBuilder<StatusEffectData>& type);

    // Which stats of the applying entity give its numbers.
    struct ValueData {
        static void Describe(engine::TypeBuilder<ValueData>& type);

        UnitStatType DamageStatType = UnitStatType::Health;
        UnitStatType DurationStatType = UnitStatType::Health;
        UnitStatType TickRateStatType = UnitStatType::Health;
        UnitStatType RangeStatType = UnitStatType::Health;
        StatusEffectCalcType ValueCalcType = StatusEffectCalcType::None;
    };

    struct VisualData {
        static void Describe(engine::TypeBuilder<VisualData>& type);

        bool EnableBarTint = false;
        engine::Color BarFillTint;
        engine::Color SecondaryBarFillTint;
        std::string VFXSmallString;  // effect groups, by the size of the unit
        std::string VFXMediumString;
        std::string VFXLargeString;
    };

    // What appliers add, such as sounds. It stays for every later use of this effect.
    void SetCustomData(const std::string& key, engine::Value value) { m_customData[key] = std::move(value); }
    engine::Value GetCustomData(const std::string& key) const;  // empty when never set

    std::string m_effectName;
    StatusEffectType m_statusEffectType = StatusEffectType::Poison;
    ValueData m_valueData;
    VisualData m_visualData;

private:
    std::map<std::string, engine::Value> m_customData;
};

// The status effects that a match knows.
class StatusEffectCollection : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<StatusEffectCollection>& type);

    // The first of that type. None, with one line in the log, when it isn't there.
    StatusEffectData* GetEffectDataForType(StatusEffectType type);
    static StatusEffectData* DataForType(StatusEffectType type);  // in the collection of the present match

    std::vector<StatusEffectData> m_statusEffectData;

private:
    std::set<StatusEffectType> m_missing;  // and reported
};

// How strong one application is, by the stats of whoever applies it. A stat that is absent counts 0.
struct StatusEffectStrength {
    static StatusEffectStrength Of(const LockstepEntity& applier, const StatusEffectData& data);

    Fixed damage;
    Fixed duration;
    Fixed tickRate;
};

// The status effects on one unit. The abilities subsystem implements it; until then nothing ever takes hold.
class UnitStatusEffects {
public:
    virtual ~UnitStatusEffects() = default;

    virtual void LockstepSimulate(Fixed /*timeStep*/) {}
    virtual void Cleanup() {}  // ends them all
    virtual void AddStatusEffect(StatusEffectData& /*data*/, Fixed /*damage*/, Fixed /*duration*/, Fixed /*tickRate*/,
                                 bool /*showVFX*/, LockstepEntity* /*sourceEntity*/) {}
    void AddStatusEffect(StatusEffectData& data, const StatusEffectStrength& strength, LockstepEntity* sourceEntity) {
        AddStatusEffect(data, strength.damage, strength.duration, strength.tickRate, true, sourceEntity);
    }
    virtual void RemoveStatusEffect(StatusEffectType /*type*/) {}
    // Only what that source applied. What others applied goes on.
    virtual void RemoveStatusEffect(StatusEffectType /*type*/, const LockstepEntity& /*sourceEntity*/) {}
    virtual std::vector<StatusEffectType> GetCurrentStatusEffects() const { return {}; }  // below Count, ascending

    bool Enabled = true;  // while false, no new one is accepted

    // Made anew in each life of a unit, which may lack any of the parts.
    using Creator = std::unique_ptr<UnitStatusEffects> (*)(UnitBase& unit, LockstepAttackable* attackable,
                                                           AttackComponentBase* attackComponent,
                                                           MoveComponentBase* moveComponent);
    static std::unique_ptr<UnitStatusEffects> Create(UnitBase& unit, LockstepAttackable* attackable,
                                                     AttackComponentBase* attackComponent,
                                                     MoveComponentBase* moveComponent);
    static void SetCreator(Creator creator);  // null: back to those that do nothing
};
