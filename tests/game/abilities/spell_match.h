/*
 * Provides a running match in which spells can be cast at victims without any game content.
 * Template puts an object together from component types, Set writes its fields by name, and Place
 * or Cast spawns it with owner, faction and definition. The match also registers itself as the
 * global source of units and stats, so game code that asks for a unit by id is served from
 * prepared. SpellTest holds one such match per test and resets the process afterwards.
 */
#pragma once

#include <gtest/gtest.h>

#include <map>

#include "engine/base/reset.h"
#include "engine/shown/new_asset.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/targeting/targeting_component.h"
#include "tests/game/sim/shared_stats.h"
#include "tests/game/sim/test_match.h"

// Fractions without floating point: Hundredths(25) is a quarter.
constexpr Fixed Hundredths(int number) {
    return Fixed::CreateFromHundredths(number);
}

// An arena for spells and their victims. Every entity has the same stats, and the data of one definition.
class SpellMatch : public TestMatch, public UnitSource {
public:
    SpellMatch() {
        // The source is in place before the match starts and is withdrawn in the destructor, so
        // the global pointer never outlives this object.
        UnitSource::Set(this);
        Start();
    }
    ~SpellMatch() override { UnitSource::Set(nullptr); }

    template <class Entity, class... Parts>
    engine::SceneObject& Template(const std::string& name) {
        // Templates of the same name would share a pool.
        engine::SceneObject& made = engine::ObjectLife::NewOwnTemplate(name + std::to_string(++templates));
        engine::ObjectLife::AddTemplateComponent(made, engine::TypeInfo::Of<Entity>());
        (engine::ObjectLife::AddTemplateComponent(made, engine::TypeInfo::Of<Parts>()), ...);
        return made;
    }
    // As content would.
    template <class Part, class T>
    static void Set(engine::SceneObject& object, std::string_view field, const T& value) {
        Part& part = *object.GetComponent<Part>();
        // An unknown field name or a value that can't be written fails the test. The ASSERT leaves
        // just this function, though, so the test itself runs on with the field unset.
        const engine::MemberInfo* const member = part.Type().FindMember(field);
        ASSERT_TRUE(member && member->write(part, engine::ToValue(value))) << field;
    }
    // Wires the object's targeting component to enemies of every kind.
    template <class Part>
    static void AimAtEnemies(engine::SceneObject& object) {
        auto& priority = engine::NewAsset<BaseTargetingPriority>();
        Set<TargetingComponent>(object, "m_targetingPriority", engine::Ref<BaseTargetingPriority>(priority));
        Set<Part>(object, "m_targetingComponent",
                  engine::Ref<TargetingComponent>(*object.GetComponent<TargetingComponent>()));
    }

    template <class Entity = LockstepEntity>
    Entity& Place(engine::SceneObject& original, MatchPlayer& owner, Fixed x, Fixed z,
                  LockstepEntity* parent = nullptr) {
        return static_cast<Entity&>(Entities().SpawnInternal(original, parent, FixedVec3(x, Fixed(), z),
                                                             EntitySpawnType::Default, [&](LockstepEntity& entity) {
                                                                 // Called from within SpawnInternal, so owner,
                                                                 // faction and definition are set before Place
                                                                 // returns. The definition is passed by address and
                                                                 // belongs to the match.
                                                                 entity.SetPlayer(&owner);
                                                                 entity.SetFaction(owner.Faction(), true, false);
                                                                 entity.ApplyUnitDefinition(&definition);
                                                             }));
    }
    // Cast by the local player.
    template <class Spell = LockstepEntity>
    Spell& Cast(engine::SceneObject& spell, Fixed x = {}, Fixed z = {}, LockstepEntity* caster = nullptr) {
        return Place<Spell>(spell, local, x, z, caster);
    }
    LockstepEntity& PlaceEnemy(Fixed x, Fixed z) { return Place(enemy, remote, x, z); }

    std::unique_ptr<EntityStats> CreateStats(LockstepEntity&, UnitStatsInfoPtr) const override {
        return std::make_unique<SharedStats>(stats);
    }
    // Serves the ids put into prepared and returns null for others. The unit goes to the local
    // player, and the height of place is dropped.
    LockstepEntity* SpawnUnit(const std::string& unitId, LockstepEntity* parent, FixedVec3 place, EntitySpawnType, int,
                              UnitStatsInfoPtr, const StatsData_Container*) override {
        const auto found = prepared.find(unitId);
        return found == prepared.end() ? nullptr : &Place(*found->second, local, place.x, place.z, parent);
    }

    int templates = 0;
    std::map<UnitStatType, Fixed> stats{{UnitStatType::Health, Fixed(100)}};
    UnitDefinition definition{std::make_shared<QM::QMDataObject>(R"({"unitId": "someone"})")};
    std::map<std::string, engine::SceneObject*> prepared;
    // Has to stay below templates, which Template counts up while this member is being
    // initialised.
    engine::SceneObject& enemy = Template<TestEntity, LockstepAttackable>("enemy");
};

class SpellTest : public testing::Test {
protected:
    // The reset comes first; match is destroyed after this body and then withdraws itself as unit
    // source.
    ~SpellTest() override { engine::ResetProcess(); }
    static int HealthOf(const LockstepEntity& entity) { return LockstepAttackable::Of(entity)->CurrentHP().IntValue(); }

    SpellMatch match;
};
