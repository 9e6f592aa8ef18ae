#pragma once

#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <map>

#include "engine/base/reset.h"
#include "engine/engine.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/movement/base.h"
#include "game/units/targeting/unit_targeting_component.h"
#include "game/units/units_types.h"
#include "tests/game/sim/test_match.h"

// An attack that only says what the test wants it to.
class PretendedAttack : public AttackComponentBase {
public:
    static void Describe(engine::TypeBuilder<PretendedAttack>& type) {
        type.Class<AttackComponentBase>("PretendedAttack");
    }
    bool IsTargetCloseEnoughToAttack() const override { return isClose; }
    LockstepEntity* GetUnitUnderAttack() const override { return victim; }

    bool isClose = false;
    LockstepEntity* victim = nullptr;
};

// A content file; with a definition, a card.
struct TestContent {
    std::string name;
    std::string json;
    std::string definition;  // the members of its object
};

// A flat arena without walls, with a commander at each end.
class UnitArena : public UnitSource {
public:
    explicit UnitArena(const std::vector<TestContent>& content) {
        std::filesystem::create_directories(m_folder);
        for (const TestContent& file : content) {
            std::ofstream(m_folder / (file.name + ".json")) << file.json;
            const std::string definition = R"({"unitId": ")" + file.name + "\", " + file.definition + "}";
            if (!file.definition.empty())
                m_definitions.emplace(file.name, UnitDefinition(std::make_shared<QM::QMDataObject>(definition)));
        }
        RegisterUnitsTypes();
        engine::TypeRegistry::Add<PretendedAttack>();
        engine::Content::Open(m_folder);
        UnitSource::Set(this);
        match.Start();
        near = &PlaceCommander(match.local, -20, Fixed::Zero);
        far = &PlaceCommander(match.remote, 20, Fixed::Half);
    }
    ~UnitArena() override {
        UnitSource::Set(nullptr);
        engine::ResetProcess();
        std::filesystem::remove_all(m_folder);
    }

    // Of the parent's side, and ready to move.
    UnitBase& Place(const std::string& id, LockstepEntity& parent, int x, int z) {
        UnitBase& unit = *SpawnUnit(id, &parent, At(x, z), EntitySpawnType::Default, 0, nullptr, nullptr)->AsUnit();
        unit.OnFinishSpawn();
        if (unit.HasMoveComponent()) unit.MoveComponent()->SetAllowedToMove(true);
        return unit;
    }
    static FixedVec3 At(int x, int z) { return {Fixed::CreateFromInt(x), Fixed(), Fixed::CreateFromInt(z)}; }
    static PretendedAttack& AttackOf(UnitBase& unit) { return static_cast<PretendedAttack&>(*unit.AttackComponent()); }

    LockstepEntity* SpawnUnit(const std::string& unitId, LockstepEntity* parent, FixedVec3 place, EntitySpawnType type,
                              int, UnitStatsInfoPtr, const StatsData_Container*) override {
        auto& original = dynamic_cast<engine::SceneObject&>(*engine::Content::Load(unitId));
        return &match.Entities().SpawnInternal(original, parent, place, type, [&](LockstepEntity& entity) {
            entity.ApplyUnitDefinition(&m_definitions.at(unitId));
        });
    }

    TestMatch match;
    LockstepEntity* near;  // looks towards +z, as player 0 does
    LockstepEntity* far;

private:
    LockstepEntity& PlaceCommander(TestPlayer& player, int z, Fixed heading) {
        return match.Entities().SpawnInternal(*match.idlerTemplate, nullptr, At(0, z), EntitySpawnType::Default,
                                              [&](LockstepEntity& commander) {
                                                  commander.SetPlayer(&player);
                                                  commander.SetFaction(player.Faction(), true, false);
                                                  commander.Orientation.Init(heading);
                                              });
    }

    const std::filesystem::path m_folder =
        std::filesystem::temp_directory_path() / ("unit_arena_" + std::to_string(getpid()));
    std::map<std::string, UnitDefinition> m_definitions;
};
