/*
 * Checks how units look during a running battle: the materials they are drawn with, the keywords
 * switched on in those, and the light that falls on figures. Each test starts a WatchedBattle,
 * runs it past the intro, causes one event and reads the looks, either at once or after a stretch
 * of battle time. MaterialsOf collects the materials for the tests that look at units.
 */
#include <gtest/gtest.h>

#include "engine/shown/models/renderer.h"
#include "game/match/surroundings/match_units.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/unit_tower.h"
#include "tests/game/client/camera/watched_battle.h"

namespace {

// Of all that is drawn of it: not of the model for augmented reality, which has a scale of 0.
std::vector<engine::Ref<engine::Material>> MaterialsOf(const LockstepEntity& entity) {
    std::vector<engine::Ref<engine::Material>> all;
    for (const engine::MeshRenderer* part : entity.sceneObject().GetComponentsBelow<engine::MeshRenderer>()) {
        if (part->transform().LossyScale() == engine::Vec3{}) continue;
        std::ranges::copy(part->DrawnMaterials(), std::back_inserter(all));
    }
    return all;
}

TEST(WatchedLooks, ATowerIsDrawnOnceInItsSidesColourAndFlashesThere) {
    // The battle is watched from either seat, since the colour depends on who is the local player
    // and not on the player's index.
    for (const int playerIdx : {0, 1}) {
        WatchedBattle battle({.playerIdx = playerIdx});
        battle.RunPastIntro();
        int towers = 0;
        for (LockstepEntity* entity : LockstepManager::Instance()->EntityManager()->GetEntities()) {
            if (!dynamic_cast<UnitTower*>(entity)) continue;
            ++towers;
            // The hit comes before the materials are read, and no frame runs between, so the flash
            // has to start with the attack.
            LockstepAttackable::Of(*entity)->ApplyAttack(AttackInfo(nullptr, Fixed(1), HitFXStyle::Normal));
            const auto materials = MaterialsOf(*entity);
            // A tower that was drawn twice would bring more than these two: its own material and
            // the one of its side.
            ASSERT_EQ(materials.size(), 2u);
            EXPECT_EQ(materials[1]->Name(), entity->Player()->IsLocalPlayer() ? "side_ally" : "side_enemy");
            EXPECT_TRUE(materials[0]->IsKeywordEnabled("ENABLE_HITFLASH"));
            EXPECT_FALSE(materials[0]->IsKeywordEnabled("ENABLE_DISSOLVE"));
        }
        // Also keeps the loop from passing because it found no tower.
        EXPECT_EQ(towers, 2);
        EXPECT_TRUE(battle.errors.empty());
    }
}

TEST(WatchedLooks, WhoComesOutOfTheGateIsSeenWithoutASpawn) {
    WatchedBattle battle({});
    battle.RunPastIntro();
    const LockstepEntity& unit =
        *battle.Match().GetUnitLoader()->SpawnUnit("uFootman", &battle.Deck(), {Fixed(-13), Fixed(), Fixed(-1)},
                                                   EntitySpawnType::RiftdoorSpawner, -1, nullptr, nullptr);
    // No time has passed since the spawn, so the effect must be there from the first moment. After
    // 1.2 seconds it has to be over.
    EXPECT_TRUE(MaterialsOf(unit).at(0)->IsKeywordEnabled("ENABLE_DISSOLVE"));
    battle.Run(1.2f);
    EXPECT_FALSE(MaterialsOf(unit).at(0)->IsKeywordEnabled("ENABLE_DISSOLVE"));
}

TEST(WatchedLooks, TheLightOfAGeneralsAbilityGoesAgainThoughItsRigStays) {
    WatchedBattle battle({});
    battle.RunPastIntro();
    const auto light = [] { return engine::GlobalShaderValues().GetVector("_CharacterLightColor"); };
    // Taken before the ability as the measure for both checks: darker by more than 0.1 after half
    // a second, and exactly the same again two seconds later.
    const engine::Vec4 day = light();
    BattleShots::Get().PlayGeneralAbilityCamera(battle.EnemyGeneral());
    battle.Run(0.5f);
    EXPECT_LT(light().x, day.x - 0.1f);
    battle.Run(2);
    EXPECT_EQ(light(), day);
}

}  // namespace
