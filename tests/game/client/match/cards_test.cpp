#include <gtest/gtest.h>

#include "game/units/movement/charge.h"
#include "game/units/projectiles/bullet_manager.h"
#include "game/units/projectiles/projectile_unit.h"
#include "tests/game/client/match/card_field.h"

namespace {

int Wounds(const UnitBase& unit) {
    if (!unit.IsAttackable()) return 0;  // it has left
    return unit.Attackable()->m_initialHP.IntValue() - unit.Attackable()->m_currentHP.IntValue();
}
bool Has(UnitBase& unit, StatusEffectType effect) {
    const std::vector<StatusEffectType> effects = unit.GetStatusEffectManager()->GetCurrentStatusEffects();
    return std::ranges::find(effects, effect) != effects.end();
}
Fixed DistanceFrom(const UnitBase& unit, FixedVec3 place) {
    return (unit.Position.Current() - place).MagnitudeXZ();
}

struct Deed {
    const char* deck;
    const char* card;
    bool (*happens)(CardField& field);  // what the card is there for
};

constexpr Deed c_deeds[] = {
    {"A", "uFootman",
     [](CardField& field) {
         UnitBase& foe = field.Foe(0, 2);
         field.PlayUnit("uFootman", 0, 0);
         return field.Until([&] { return Wounds(foe) == 40; });
     }},
    {"A", "uLancer",
     [](CardField& field) {
         UnitBase& foe = field.Foe(0, 16);
         UnitBase& lancer = field.PlayUnit("uLancer", 0, -10);
         const auto* move = lancer.GetComponent<MoveComponentCharge>();
         return field.Until([&] { return move->BT_IsCharging(); }) && field.Until([&] { return Wounds(foe) == 90; });
     }},
    {"A", "uArcher",
     [](CardField& field) {
         UnitBase& foe = field.Foe(0, 6);
         UnitBase& archer = field.PlayUnit("uArcher", 0, 0);
         return field.Until([&] { return field.Count("pArrow") > 0; }) &&
                field.Until([&] { return Wounds(foe) == 35 && DistanceFrom(archer, foe.Position.Current()) > 3; });
     }},
    {"3", "uGunner",
     [](CardField& field) {
         UnitBase& foe = field.Foe(0, 6);
         field.PlayUnit("uGunner", 0, 0);
         return field.Until([&] { return Wounds(foe) == 24; });
     }},
    {"A", "uDrake",
     [](CardField& field) {
         UnitBase& foe = field.Foe(0, 3);
         UnitBase& drake = field.PlayUnit("uDrake", 0, 0);
         return field.Until([&] { return drake.Position.Current().y > Fixed(3); }) &&
                field.Until([&] { return Has(foe, StatusEffectType::Poison); }) &&
                field.Until([&] { return Wounds(foe) > 60; });
     }},
    {"B", "uMortar",
     [](CardField& field) {
         UnitBase& foe = field.Foe(0, 8);
         UnitBase& neighbour = field.Foe(1, 8);
         field.PlayUnit("uMortar", 0, 0);
         return field.Until([&] { return Wounds(foe) > 0 && Wounds(neighbour) > 0 && foe.IsKnockedBack(); });
     }},
    {"B", "uMedic",
     [](CardField& field) {
         UnitBase& wounded = field.Friend("uGunner", 2, 0);
         field.PlayUnit("uMedic", 0, 0);
         wounded.Attackable()->m_currentHP = Fixed(100);
         return field.Until([&] { return Wounds(wounded) <= 60; });
     }},
    {"3", "uBulwark",
     [](CardField& field) {
         UnitBase& foe = field.Foe(0, 2);
         UnitBase& next = field.Foe(0, 3);
         field.PlayUnit("uBulwark", 0, 0);
         return field.Until([&] { return foe.IsTaunted() && next.IsTaunted(); }) &&
                field.Until([&] { return Wounds(foe) > 0; }) && Wounds(next) > 0;
     }},
    {"B", "uSquad",
     [](CardField& field) {
         field.Play("uSquad", 0, 0);
         return field.Until([&] { return field.Count("uGrunt") == 4; });
     }},
    {"A", "hCrusher",
     [](CardField& field) {
         UnitBase& hero = field.PlayUnit("hCrusher", 0, -4);
         field.Until([&] { return !hero.IsSpawning(); });
         UnitBase& foe = field.Foe(0, 4);
         UnitBase& neighbour = field.Foe(2, 4);
         CardField::UseAbility(hero, 0, 3);
         return field.Until([&] {
             return Has(foe, StatusEffectType::Stun) && Has(neighbour, StatusEffectType::Stun);
         }) && Wounds(foe) >= 120;
     }},
    {"B", "hRammer",
     [](CardField& field) {
         UnitBase& hero = field.PlayUnit("hRammer", 0, -8);
         field.Until([&] { return !hero.IsSpawning(); });
         UnitBase& foe = field.Foe(0, -2);
         const FixedVec3 start = hero.Position.Current();
         CardField::UseAbility(hero, 0, 2);
         return field.Until([&] { return Wounds(foe) >= 60 && DistanceFrom(hero, start) > 7; }, 90);
     }},
    {"3", "hCaller",
     [](CardField& field) {
         UnitBase& hero = field.PlayUnit("hCaller", 0, -8);
         if (!field.Until([&] { return field.Count("uGrunt") == 1; })) return false;
         CardField::UseAbility(hero, 0, -8);
         return field.Until([&] { return field.Count("uGrunt") == 4; }, 90) &&
                field.Until([&] { return field.Count("uGrunt") == 5; });
     }},
    {"A", "generalBrugnarr",
     [](CardField& field) {
         UnitBase& follower = field.Friend("uGrunt", 14, -20);
         UnitBase& foe = field.Foe(11, -14);
         field.Until([&] { return !follower.IsSpawning() && !foe.IsSpawning(); });
         CardField::UseAbility(field.General(), 0, 0);
         return field.Until([&] { return foe.IsKnockedBack() && Wounds(foe) > 60; }) &&
                field.Until([&] { return follower.AttackComponent()->IsModifierActive(); });
     }},
    {"B", "generalLordArgentor",
     [](CardField& field) {
         CardField::UseAbility(field.General(), 0, 0);
         return field.Until([&] { return field.Count("uGrunt") == 6; });
     }},
    {"generalVesperine uFootman", "generalVesperine",
     [](CardField& field) {
         UnitBase& foe = field.Foe(0, 0);
         field.Until([&] { return !foe.IsSpawning(); });
         field.General().Attackable()->m_currentHP = Fixed(2000);
         CardField::UseAbility(field.General(), 0, 0);
         return field.Until([&] { return Wounds(foe) > 100 && Wounds(field.General()) < 900; });
     }},
    {"generalDuskAugur uFootman", "generalDuskAugur",
     [](CardField& field) {
         UnitBase& foe = field.Foe(0, 0);
         UnitBase& another = field.Foe(-9, 9);
         field.Until([&] { return !foe.IsSpawning(); });
         CardField::UseAbility(field.General(), 0, 0);
         return field.Until([&] { return Wounds(foe) == 80 && Wounds(another) == 80; });
     }},
    {"generalVesperine heroThaloqSkyweaver", "heroThaloqSkyweaver",
     [](CardField& field) {
         UnitBase& hero = field.PlayUnit("heroThaloqSkyweaver", 0, -8);
         field.Until([&] { return !hero.IsSpawning(); });
         UnitBase& foe = field.Foe(3, 2);
         CardField::UseAbility(hero, 0, 1);
         return field.Until([&] { return Wounds(foe) >= 30 && DistanceFrom(foe, CardField::At(0, 1)) < Fixed(2); });
     }},
    {"B", "sBarrage",
     [](CardField& field) {
         const UnitBase& immoveable = *field.sides[1]->GetGeneralUnit();
         field.Play("sBarrage", 20, 20);
         return field.Until([&] { return Wounds(immoveable) == 180; });
     }},
    {"A", "sFrost",
     [](CardField& field) {
         UnitBase& foe = field.Foe(0, 2);
         field.Until([&] { return !foe.IsSpawning(); });
         field.Play("sFrost", 0, 0);
         return field.Until([&] { return foe.GetFreezeStyle() == FreezeStyle::Ice; }) &&
                field.Until([&] { return !foe.BT_IsFrozen() && Wounds(foe) > 0; });
     }},
    {"B", "sMire",
     [](CardField& field) {
         UnitBase& foe = field.Foe(0, 3);
         field.Until([&] { return !foe.IsSpawning(); });
         field.Play("sMire", 0, 0);
         return field.Until([&] { return Has(foe, StatusEffectType::Slow); }) &&
                field.Until([&] { return Wounds(foe) >= 48; });
     }},
    {"A", "sWave",
     [](CardField& field) {
         UnitBase& foe = field.Foe(2, 6);
         field.Until([&] { return !foe.IsSpawning(); });
         field.Play("sWave", 0, 0);
         return field.Until([&] { return Wounds(foe) == 120 && foe.IsKnockedBack(); });
     }},
};

class CardsTest : public testing::TestWithParam<Deed> {};

TEST_P(CardsTest, DoesWhatItIsPlayedForAndTheSameWayTwice) {
    std::vector<std::int32_t> first;
    for (int run = 0; run < 2; ++run) {
        {
            CardField field(GetParam().deck);
            EXPECT_TRUE(GetParam().happens(field));
            if (run == 0) first = field.hashes;
            EXPECT_EQ(field.hashes, first);
        }
        engine::ResetProcess();
    }
}
INSTANTIATE_TEST_SUITE_P(OfTheFirstMatch, CardsTest, testing::ValuesIn(c_deeds),
                         [](const auto& deed) { return std::string(deed.param.card); });

TEST(UnitAnimationTest, AModelThatWasHiddenGoesOnWhereItWas) {
    {
        CardField field("A");
        UnitBase& footman = field.PlayUnit("uFootman", 0, 0);
        engine::Animator& animator = *footman.GetAnimator();
        animator.Play("Locomotion", 0, 0.25);
        footman.StoreAnimatorState();
        animator.sceneObject().SetActive(false);
        animator.sceneObject().SetActive(true);
        EXPECT_NE(animator.CurrentState().hash, engine::NameHash("Locomotion"));
        footman.RestoreAnimatorState();
        EXPECT_EQ(animator.CurrentState().hash, engine::NameHash("Locomotion"));
        EXPECT_EQ(animator.CurrentState().normalizedTime, 0.25);
    }
    engine::ResetProcess();
}

TEST(UnitLoaderTest, PreparesPlayableDecksAndKnowsTheirLevels) {
    {
        CardField field("A");
        const auto prepares = [&](const std::string& deck) {
            QM::QMDataObject players(R"({"players": [{"peerId": 1, "deck": )" + deck + "}]}");
            return field.loader->InitOnlineGame(players);
        };
        EXPECT_FALSE(prepares(R"({"units": [{"unitId": "uFootman"}]})")) << "no general";
        EXPECT_FALSE(prepares(R"({"general": {"unitId": "generalBrugnarr"}, "units": [{"unitId": "uNobody"}]})"));
        EXPECT_TRUE(prepares(R"({"general": {"unitId": "generalBrugnarr"},
                                 "units": [{"unitId": "uArcher", "unitLevel": 3}]})"));
        EXPECT_TRUE(field.loader->GetUnitContainer("pArrow")) << "its archers shoot them";
        EXPECT_FALSE(field.loader->GetUnitContainer("uGunner"));
        EXPECT_EQ(field.loader->GetStatsForUnit(1, "uArcher", -1)->unitLevel, 3);
        EXPECT_EQ(field.loader->GetStatsForUnit(1, "uGunner", -1)->unitLevel, 1);
        EXPECT_EQ(field.loader->GetStatsForUnit(1, "uGunner", 5)->unitLevel, 5);
    }
    engine::ResetProcess();
}

}  // namespace
