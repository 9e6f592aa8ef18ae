/*
 * Tests two pieces of the arena: a crystal that shows an effect and disappears once its health is
 * used up, and a lane link whose sync hash has to depend on the lane it leads to. The fixture adds
 * the piece to a given template and spawns it for the remote player at x 3, while Effects records
 * what is shown.
 */
#include <gtest/gtest.h>

#include "game/sim/host/battle_presentation.h"
#include "game/units/attacks/attack_info.h"
#include "game/units/kinds/resource_crystal.h"
#include "game/units/movement/lane_link_entity.h"
#include "tests/game/units/bodies.h"

namespace {

class ArenaPieces : public BodiesTest<Bodies> {
protected:
    struct Effects : BattleLooks {
        // Registered for as long as it lives, so a test has to create it before the piece can show
        // anything.
        Effects() { BattleLooks::Set(this); }
        ~Effects() override { BattleLooks::Set(nullptr); }
        void ShowEffect(const engine::SceneObject& effect, engine::Vec3 place) override {
            last = effect.Name();
            lastPlace = place;
            ++count;
        }
        std::string last;
        engine::Vec3 lastPlace;
        int count = 0;
    };

    template <class Piece>
    Piece& Place(engine::SceneObject& original) {
        engine::ObjectLife::AddTemplateComponent(original, engine::TypeInfo::Of<Piece>());
        return static_cast<Piece&>(
            match.Entities().SpawnInternal(original, nullptr, FixedVec3(Fixed(3), {}, {}), EntitySpawnType::Default,
                                           [this](auto& spawned) { spawned.SetPlayer(&match.remote); }));
    }
};

TEST_F(ArenaPieces, ACrystalBreaksWithTheBlowThatTakesItsLastHealth) {
    Effects effects;
    engine::SceneObject& original = engine::ObjectLife::NewOwnTemplate("crystal");
    engine::ObjectLife::AddTemplateComponent(original, engine::TypeInfo::Of<LockstepAttackable>());
    auto& crystal = Place<ResourceCrystal>(original);
    ASSERT_TRUE(crystal.Type()
                    .FindMember("m_destroyFX")
                    ->write(crystal, engine::Ref<engine::Object>(engine::ObjectLife::NewOwnTemplate("splinters"))));
    match.HealthOf(crystal).SetInitialHealth(Fixed(100), true);
    // Turns false once the entity is gone, so it can still be asked when the crystal reference may
    // no longer be used.
    const EntityHandle handle = crystal;

    match.HealthOf(crystal).ApplyAttack(AttackInfo(nullptr, Fixed(60), HitFXStyle::Normal));
    match.RunFrames(1);
    EXPECT_TRUE(handle);
    EXPECT_EQ(effects.count, 0);
    // The first blow left 40 of 100, so this one takes more than there is.
    match.HealthOf(crystal).ApplyAttack(AttackInfo(nullptr, Fixed(60), HitFXStyle::Normal));
    match.RunFrames(1);
    EXPECT_FALSE(handle);
    EXPECT_EQ(effects.count, 1);
    EXPECT_EQ(effects.last, "splinters");
    // One above the place where the crystal was spawned.
    EXPECT_EQ(effects.lastPlace, (engine::Vec3{3, 1, 0}));
}

TEST_F(ArenaPieces, TwoClientsWhoseLanesForkOtherwiseDiffer) {
    auto& fork = Place<LaneLinkEntity>(engine::ObjectLife::NewOwnTemplate("fork"));
    const auto hash = [&] {
        LockStepEntityHash all;
        fork.CalcHashForSyncCheck(all);
        return all.OverallHash();
    };
    const std::int32_t before = hash();
    fork.SetActiveOutLaneIndex(1);
    // If the lane index were left out of the hash, two clients that disagree about the fork would
    // still compare as equal.
    EXPECT_NE(hash(), before);
}

}  // namespace
