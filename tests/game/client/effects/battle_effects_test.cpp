/*
 * Plays cards in a running battle and compares what is seen with what the simulation does: where a
 * spell's body is when it strikes, how a pooled model looks in its next life, and where hits,
 * beams and trails go. Units are placed with Ahead, and RunUntil waits for an event in the battle
 * where the exact moment matters. Several tests repeat for the other side or use the same object
 * twice, because mirrored directions and leftovers of a former use don't show in a single pass.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <limits>
#include <optional>
#include <set>

#include "game/abilities/general/vesperine_life_drain_view.h"
#include "game/battleview/effects/pooled_vfx.h"
#include "game/battleview/effects/weapon_trail.h"
#include "game/battleview/views/arena/portal.h"
#include "game/camera/components/view/explosion.h"
#include "game/match/arena/capture_point.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/spawning/gameplay_space.h"
#include "tests/game/client/effects/cast_battle.h"

namespace {

using testing::IsEmpty;

// Of the nearest of a spell's bodies in sight whose name begins so; copies are named after their original.
float GroundDistance(const LockstepEntity& spell, std::string_view body, const LockstepEntity& victim) {
    // Stays infinite if no part bears the name, so the caller's upper bound fails instead of
    // passing on nothing.
    float nearest = std::numeric_limits<float>::infinity();
    for (const engine::Transform* part : spell.sceneObject().GetComponentsBelow<engine::Transform>()) {
        const engine::Vec3 way = part->Position() - victim.transform().Position();
        // The prefix "Diver" also fits an object called Divers, which is not a body itself and
        // would spoil the distance.
        const bool isBody = part->Name().starts_with(body) && part->Name() != "Divers";
        // Height is left out, so a body straight above its victim is at distance 0.
        if (isBody) nearest = std::min(nearest, Length(engine::Vec2{way.x, way.z}));
    }
    return nearest;
}

TEST(SpellViews, ABodyIsWhereItsSpellFirstStrikesWhoeverCastsAndWhoeverWatches) {
    struct Case {
        const char* card;
        const char* body;
        int victimAhead;  // of the spell's middle
        float reach;      // the bats bite only with their next tick
    };
    const Case cases[] = {
        {"sWave", "Crest", 4, 3},        {"sSkull", "Head", 0, 0.5f}, {"sStomp", "Foot", 0, 1},
        {"sPhoenix", "Flight", 4, 2.5f}, {"sBats", "Flock", 3, 4},    {"sDivers", "Diver", 0, 3},
        {"sBarrage", "Shell", 0, 2.5f},  {"sMire", "Mushroom", 0, 1}, {"sPhantoms", "Pool", 0, 1},
    };
    for (const int viewer : {0, 1}) {
        CastBattle battle({.playerIdx = viewer,
                           .otherCards = {"sWave", "sSkull", "sStomp", "sPhoenix", "sBats", "sDivers", "sBarrage",
                                          "sMire", "sPhantoms"}});
        for (const int caster : {0, 1}) {
            for (const Case& spell : cases) {  // the second side gets the first one's objects from the pool
                SCOPED_TRACE(testing::Message() << spell.card << " of " << caster << " seen by " << viewer);
                // The victim belongs to the other side but is placed as the caster sees it. The
                // spell is cast 2 ahead, so the victim of sWave, with 4 more, stands 6 ahead.
                UnitBase& victim = battle.Dummy(1 - caster, CastBattle::Ahead(caster, 2 + spell.victimAhead));
                const EntityHandle cast = CastBattle::Cast(caster, spell.card, CastBattle::Ahead(caster, 2));
                battle.RunUntil([&] {
                    // A dummy starts with 5000 health. Freezing and confusion count as a strike
                    // too, for spells that do no damage at first.
                    return victim.Attackable()->m_currentHP < Fixed(5000) ||
                           victim.GetFreezeStyle() != FreezeStyle::None || victim.IsConfused;
                });
                EXPECT_LT(GroundDistance(*cast.Get(), spell.body, victim), spell.reach);
                victim.Destroy();
                // Waits until the spell itself is gone, so that its objects are free before the
                // next cast.
                battle.RunUntil([&] { return !cast; });
            }
        }
        battle.Run(3);
        EXPECT_EQ(CastBattle::FreeEffects().ChildCount(), 0);
        EXPECT_THAT(battle.errors, IsEmpty());
    }
}

TEST(BattleEffects, EachLifeOfAModelStartsAsItWasMade) {
    CastBattle battle({.otherCards = {"uMedic", "hBomber"}});
    std::set<const LockstepEntity*> lived;
    std::optional<float> aura;
    // The flag is set in the middle of a pass, but the pass still runs to its end, so the reused
    // models go through all the checks.
    for (bool again = false; !again;) {
        LockstepEntity& medic = CastBattle::Cast(0, "uMedic", CastBattle::Ahead(0, -8));
        LockstepEntity& bomber = CastBattle::Cast(0, "hBomber", CastBattle::Ahead(0, -5));
        // A single & on purpose: with && a new medic would cut the line short and the bomber would
        // not be recorded. The loop ends once the pool hands out both objects again.
        again = !lived.insert(&medic).second & !lived.insert(&bomber).second;
        battle.Run(1);
        const float size = medic.sceneObject().FindChild("Aura")->transform().LocalScale().x;
        // The first life has no predecessor and is compared with itself. Later ones must match it
        // exactly at the same age of one second.
        EXPECT_EQ(size, aura.value_or(size));
        aura = size;
        const engine::SceneObject& body = *bomber.sceneObject().FindChild("Model/Body");
        EXPECT_TRUE(body.IsActive());
        LockstepAttackable::Of(medic)->Kill();
        LockstepAttackable::Of(bomber)->Kill();
        battle.Run(0.6f);
        EXPECT_FALSE(body.IsActive()) << "he has blown himself up";
        battle.Run(2);
    }
    EXPECT_GT(aura, 1);
}

TEST(BattleEffects, AHitIsShownOnTheSideThatItComesFrom) {
    CastBattle battle({.playerIdx = 1});
    const UnitBase& victim = battle.Dummy(0, CastBattle::Ahead(0, 3));
    const engine::Vec3 feet = victim.transform().Position();
    for (const float side : {-1.0f, 1.0f}) {
        // Asked from 9 units away on either side of the victim, and measured from its feet.
        const engine::Vec3 hit =
            LockstepAttackable::Of(victim)->GetImpactWorldPositionClosestTo(feet + engine::Vec3{0, 0, 9 * side}) - feet;
        // Multiplying by side turns both directions into one check: -0.5 on the side of -1 counts
        // as 0.5.
        EXPECT_GT(hit.z * side, 0.3f);
        EXPECT_LT(Length(hit), 1.5f);
    }
}

TEST(BattleEffects, AStatusEffectGoesBackToItsPoolWithItsVictim) {
    CastBattle battle({.otherCards = {"sSkull"}});
    UnitBase& victim = battle.Dummy(1, CastBattle::Ahead(0, 0));
    CastBattle::Cast(0, "sSkull", CastBattle::Ahead(0, 0));
    battle.Run(2);
    // Held by a Ref, because the flames hang below the victim and have to be looked at after it is
    // destroyed.
    const engine::Ref flames = victim.sceneObject().GetComponentBelow<SpawnedPoolableVFX>();
    ASSERT_TRUE(flames && flames->IsPlaying());

    victim.Destroy();
    battle.Run(3);
    // They must have moved from the victim to the pool's root in time; otherwise they would have
    // gone with its object.
    EXPECT_EQ(flames->transform().Parent(), flames->GetPool()->GetRootTransform());
    EXPECT_THAT(battle.errors, IsEmpty());
}

TEST(BattleEffects, AShellsStonesFlyAndItsExplosionServesAgain) {
    CastBattle battle({.otherCards = {"uMortar"}});
    battle.Dummy(1, CastBattle::Ahead(0, 4));
    CastBattle::Cast(0, "uMortar", CastBattle::Ahead(0, -4));
    const auto explosion = [] { return CastBattle::FreeEffects().GetComponentBelow<QM::ExplosionVfx>(); };
    battle.RunUntil(explosion);
    const engine::Ref first = explosion();
    const engine::Ref stone = first->sceneObject().GetComponentBelow<ExplosionVfxDebris>();
    // Both passes watch the same explosion object. In the second one the stone has to start near
    // its origin again, although the first left it more than 1.5 away.
    for (int use = 0; use < 2; ++use) {
        battle.RunUntil([&] { return first->IsActiveAndEnabled(); });
        EXPECT_LT(Length(stone->transform().LocalPosition()), 1);
        battle.Run(0.3f);
        EXPECT_GT(Length(stone->transform().LocalPosition()), 1.5f);
        battle.RunUntil([&] { return !first->IsActiveAndEnabled(); });
    }
    EXPECT_THAT(battle.errors, IsEmpty());
}

TEST(BattleEffects, AHerosWeaponLeavesAWholeArcThatFades) {
    for (const int viewer : {0, 1}) {
        CastBattle battle({.playerIdx = viewer, .otherCards = {"hCrusher"}});
        battle.Dummy(1, CastBattle::Ahead(0, 2));
        // Inactive objects are searched too, since the trail need not be shown before the first
        // blow.
        const auto* const trail = CastBattle::Cast(0, "hCrusher", CastBattle::Ahead(0, -1))
                                      .sceneObject()
                                      .GetComponentBelow<WeaponTrail>(engine::Inactive::Include);
        auto& arc = *trail->GetComponent<engine::MeshRenderer>();
        battle.RunUntil([&] { return arc.IsActiveAndEnabled() && arc.OwnMaterial()->GetVector("_UVControl").x == 1; });
        // RunUntil answers the seconds it took, which bounds the time from the full arc to its
        // end.
        EXPECT_LT(battle.RunUntil([&] { return !trail->IsPlaying(); }), 0.4f);
    }
}

TEST(BattleEffects, DrainBeamsTakeTurnsAndReachTheirVictims) {
    CastBattle battle({.playerIdx = 1, .general = "generalVesperine"});
    const std::vector<LifeDrainVictim> victims{{battle.Dummy(0, CastBattle::Ahead(1, -8)), {}},
                                               {battle.Dummy(0, CastBattle::Ahead(1, 5, 15)), {}}};
    battle.Run(2);
    // Each call shows one beam: the first goes to victim 0 and the second to victim 1. If a beam
    // is missing, at() throws.
    for (int beam = 0; beam < 2; ++beam) {
        CastBattle::OwnGeneral().GetComponent<VesperineLifeDrain_View>()->ProcessVictims(CastBattle::OwnGeneral(),
                                                                                         nullptr, victims);
        const engine::Transform& ray =
            CastBattle::FreeEffects().GetComponentsBelow<LifeDrainBeam>().at(beam)->transform();
        // The local point one unit ahead is the far end of the ray, whose length lies in its
        // scale. Only the ground distance to the victim counts.
        const engine::Vec3 miss = ray.TransformPoint({0, 0, 1}) - victims[beam].m_entityRef->transform().Position();
        EXPECT_LT(Length(engine::Vec2{miss.x, miss.z}), 0.1f);
        battle.Run(0.2f);
    }
    battle.Run(2);
    EXPECT_EQ(CastBattle::FreeEffects().ChildCount(), 0);
}

TEST(BattleEffects, TheGateOpensAndItsPortalTakesTheColourOfWhoClaimsIt) {
    CastBattle battle({.playerIdx = 1});
    const engine::SceneObject& portal =
        engine::Ref(CastBattle::Cameras().sceneObject().Parent()->GetComponentBelow<PortalRuneVisualManager>())
            ->sceneObject();
    EXPECT_LT(portal.FindChild("Bars/Grid")->transform().LocalPosition().y, -4);
    const auto color = [&] { return portal.GetComponent<engine::Renderer>()->OwnMaterial()->MainColor(); };
    const engine::Color neutral = color();
    for (const int side : {0, 1}) {
        Messaging::Dispatch(Messages::OnPointOwnershipChange, CastBattle::Match().GetPlayer(side));
        battle.Run(0.5f);
        EXPECT_NE(color(), neutral);
        // Seen by player 1, a claim by side 0 shows more red than blue, and one by side 1 does
        // not.
        EXPECT_EQ(color().r > color().b, side == 0);
        battle.Run(3);
        // Three and a half seconds after the claim the colour must be exactly the first one again,
        // which also gives the second side a clean start.
        EXPECT_EQ(color(), neutral);
    }
}

}  // namespace
