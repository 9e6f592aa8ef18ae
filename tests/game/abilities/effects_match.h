/*
 * Sets up a lockstep match in which tests build units out of components in code. The match object
 * installs itself as the global unit source and battle host, so game code that asks for stats,
 * definitions, status effects or summoned units is answered from the fields here. A test makes a
 * template, adjusts its fields by name, then places units made from it and applies effects to
 * them. One stats map, one level and one definition serve the placed units.
 */
#pragma once

#include <map>

#include "engine/base/reset.h"
#include "engine/shown/new_asset.h"
#include "game/abilities/abilities_types.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/health/status_effects.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/movement/ground.h"
#include "game/units/movement/lockstep_collider.h"
#include "game/units/spawning/battle_host.h"
#include "game/units/targeting/unit_targeting_component.h"
#include "tests/game/sim/shared_stats.h"
#include "tests/game/sim/test_match.h"

// A match that knows every status effect, and units made of the parts that a test names. All have 100 health and the
// same stats.
class EffectsMatch : public TestMatch, public UnitSource, public BattleHost {
public:
    // Both globals are set before Start(), so that anything which asks for them while the match
    // starts already finds this object.
    EffectsMatch() {
        UnitSource::Set(this);
        BattleHost::Set(this);
        RegisterAbilitiesTypes();
        // Walks the enum by its numbers, from 0 up to and including BrugnarrBuff. A type added
        // after BrugnarrBuff gets no entry until this bound is moved.
        for (int type = 0; type <= static_cast<int>(StatusEffectType::BrugnarrBuff); ++type) {
            StatusEffectData& data = m_effects.m_statusEffectData.emplace_back();
            data.m_statusEffectType = static_cast<StatusEffectType>(type);
            data.m_valueData = {.DamageStatType = UnitStatType::AttackDamage,
                                .DurationStatType = UnitStatType::Duration,
                                .TickRateStatType = UnitStatType::PassiveTickRate,
                                .RangeStatType = UnitStatType::AttackRange,
                                .ValueCalcType = StatusEffectCalcType::Total};
        }
        Start();
    }
    // The globals would otherwise point to a dead object. The TestMatch base is destroyed after
    // this body, so by then neither global is set.
    ~EffectsMatch() override {
        BattleHost::Set(nullptr);
        UnitSource::Set(nullptr);
    }

    template <class Unit, class... Parts>
    engine::SceneObject& Template(const std::string& name) {
        engine::SceneObject& made = engine::ObjectLife::NewOwnTemplate(name);
        engine::ObjectLife::AddTemplateComponent(made, engine::TypeInfo::Of<Unit>());
        engine::ObjectLife::AddTemplateComponent(made, engine::TypeInfo::Of<LockstepAttackable>());
        engine::ObjectLife::AddTemplateComponent(made, engine::TypeInfo::Of<LockstepCollider>());
        (engine::ObjectLife::AddTemplateComponent(made, engine::TypeInfo::Of<Parts>()), ...);
        // Has to come after the parts are added, because the targeting component is itself one of
        // the optional Parts. Units aim at enemies unless a test calls SetTargets again.
        if (made.GetComponent<TargetingComponent>()) SetTargets(made, BaseTargetingPriority::TargetFactionsEnum::Enemy);
        return made;
    }
    // A field of one component that names another on the same object.
    template <class Owner, class Part>
    static void Link(engine::SceneObject& object, std::string_view field) {
        // Both components must already be on the object, as the results of GetComponent are
        // dereferenced unchecked. Call it on what Template returned.
        Set<Owner>(object, field, engine::Ref<engine::Object>(*object.GetComponent<Part>()));
    }
    template <class Owner, class T>
    static void Set(engine::SceneObject& object, std::string_view field, T value) {
        Owner& part = *object.GetComponent<Owner>();
        // Fields are found by their reflected name at run time. An unknown name or a value that
        // the field refuses throws with the field's name, so a typing error can't leave a default
        // in place unnoticed.
        const engine::MemberInfo* const member = part.Type().FindMember(field);
        if (!member || !member->write(part, engine::ToValue(value))) throw engine::Error(std::string(field));
    }
    static void SetTargets(engine::SceneObject& object, BaseTargetingPriority::TargetFactionsEnum side) {
        // Each call makes its own asset, so one template's choice of targets doesn't change
        // another's.
        auto& priority = engine::NewAsset<UnitTargetingPriority>();
        priority.TargetFactions = side;
        Set<TargetingComponent>(object, "m_targetingPriority", engine::Ref<engine::Object>(priority));
    }

    // Ready to fight.
    template <class Unit = UnitBase>
    Unit& Place(engine::SceneObject& original, MatchPlayer& player, int x = 0, LockstepEntity* parent = nullptr) {
        const FixedVec3 place{Fixed(x), {}, {}};
        // The cast is unchecked: Unit must be the class, or a base of the class, that the template
        // was made with.
        auto& unit = static_cast<Unit&>(
            Entities().SpawnInternal(original, parent, place, EntitySpawnType::Default, [&](LockstepEntity& entity) {
                entity.SetPlayer(&player);
                entity.SetFaction(player.Faction(), true, false);
                entity.ApplyUnitDefinition(&definition);
            }));
        // Health is set by hand after the spawn, so it is 100 whatever the stats map says.
        // OnFinishSpawn comes last, when owner, faction, definition and health are in place.
        LockstepAttackable::Of(unit)->SetInitialHealth(Fixed(100), true);
        unit.OnFinishSpawn();
        return unit;
    }
    static Fixed HealthOf(const LockstepEntity& unit) { return LockstepAttackable::Of(unit)->CurrentHP(); }

    // The value is the total, or the multiplier.
    void Apply(StatusEffectType type, UnitBase& victim, Fixed value, Fixed seconds, LockstepEntity* source = nullptr) {
        // The type must be one that the constructor registered, since the data found for it is
        // dereferenced unchecked.
        victim.GetStatusEffectManager()->AddStatusEffect(*m_effects.GetEffectDataForType(type), value, seconds,
                                                         Fixed::One, true, source);
    }

    StatusEffectCollection* GetStatusEffectCollection() const override { return &m_effects; }
    std::unique_ptr<EntityStats> CreateStats(LockstepEntity&, UnitStatsInfoPtr) const override {
        return std::make_unique<StatsAtLevel>(*this);
    }
    const UnitDefinition* GetUnitDefinition(const std::string& unitId) const override {
        return unitId == "legend" ? &legend : &definition;
    }
    // The legend, with a rarity of 3, can reach level 10, and a unit of rarity 0 level 20.
    int GetMaxLevel(const UnitDefinition& unit) const override { return unit.Rarity() == 0 ? 20 : 10; }
    int AllocateUnitGroupIdx() override { return ++m_groups; }
    LockstepEntity* SpawnUnit(const std::string& unitId, LockstepEntity* parent, FixedVec3 place, EntitySpawnType type,
                              int, UnitStatsInfoPtr, const StatsData_Container*) override {
        // An id that the test didn't list spawns nothing and gives null. Unlike Place, this sets
        // no player, faction or health itself.
        const auto found = summoned.find(unitId);
        if (found == summoned.end()) return nullptr;
        return &Entities().SpawnInternal(*found->second, parent, place, type,
                                         [&](LockstepEntity& unit) { unit.ApplyUnitDefinition(&definition); });
    }

    std::map<std::string, engine::SceneObject*> summoned;  // by its id: heroes call a "summon", groups an "imp"
    std::map<UnitStatType, Fixed> stats;
    int level = 1;  // of all units
    UnitDefinition definition{std::make_shared<QM::QMDataObject>(
        R"({"unitId": "someone", "unitData": {"spawnUnitId": "summon", "unitIdToSpawn": "imp"}, "behaviourMove": {"movementSpeed": 4},
            "behaviourTargetter": {"aggroRange": 5}})")};
    UnitDefinition legend{std::make_shared<QM::QMDataObject>(R"({"unitId": "legend", "rarity": 3})")};

private:
    struct StatsAtLevel : SharedStats {
        explicit StatsAtLevel(const EffectsMatch& match) : SharedStats(match.stats), level(match.level) {}
        UnitStatsInfoPtr GetStatsInfo() const override {
            return std::make_shared<UnitStatsInfo>(UnitStatsInfo{"someone", level});
        }
        // A reference, not a copy: when a test changes the match's level, units that are already
        // placed report the new one at the next GetStatsInfo.
        const int& level;
    };

    // Initialised before the constructor's body runs, which fills it. Being a reference, it can be
    // handed out as a mutable pointer from a const method.
    StatusEffectCollection& m_effects = engine::NewAsset<StatusEffectCollection>();
    int m_groups = 0;
};
