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

int NextBlow(CardField& field, const UnitBase& victim) {
    const int before = Wounds(victim);
    field.Until([&] { return Wounds(victim) != before; });
    return Wounds(victim) - before;
}
bool Comes(CardField& field, const char* unitId, int count = 1) {
    return field.Until([&] { return field.Count(unitId) == count; });
}
bool Goes(CardField& field, const char* unitId) {
    return field.Until([&] { return field.Count(unitId) == 0; }, 600);
}
bool Gets(CardField& field, UnitBase& unit, StatusEffectType effect) {
    return field.Until([&] { return Has(unit, effect); });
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
         const UnitBase& foe = field.Dummy(0, 6);
         field.PlayUnit("uGunner", 0, 0);
         return field.Until([&] { return Wounds(foe) > 0; }) && Wounds(foe) < 40 &&
                field.Until([&] { return Wounds(foe) > 250; }) && NextBlow(field, foe) > 70;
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
         const UnitBase& struck = field.Dummy(13, -11);
         const UnitBase& beyond = field.Dummy(9, -11);
         CardField::UseAbility(field.General(), 0, 0);
         return field.Until([&] { return Wounds(struck) >= 130 && Wounds(beyond) > 0; }) && Wounds(beyond) <= 60 &&
                field.Until([&] { return field.Count("abilityHammer") == 0; });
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
         return field.Until([&] { return Wounds(foe) >= 30 && DistanceFrom(foe, CardField::At(0, 1)) < Fixed(2); }) &&
                field.Until([&] { return field.Count("pBeam") > 0; }) && NextBlow(field, foe) > 0;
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
    {"5", "sWave",
     [](CardField& field) {
         UnitBase& foe = field.Foe(2, 6);
         field.Until([&] { return !foe.IsSpawning(); });
         field.Play("sWave", 0, 0);
         return field.Until([&] { return Wounds(foe) == 120 && foe.IsKnockedBack(); });
     }},
    {"6", "sSkull",
     [](CardField& field) {
         UnitBase& foe = field.Dummy(0, 2);
         field.Play("sSkull", 0, 0);
         return Gets(field, foe, StatusEffectType::Burn) && Goes(field, "sSkull") &&
                field.Until([&] { return Wounds(foe) > 120; });
     }},
    {"6", "sStomp",
     [](CardField& field) {
         UnitBase& foe = field.Dummy(0, 0);
         field.Play("sStomp", 0, 0);
         return Goes(field, "sStomp") && Wounds(foe) == 3 * 70;
     }},
    {"5", "sPhoenix",
     [](CardField& field) {
         UnitBase& first = field.Dummy(0, -7);
         UnitBase& last = field.Dummy(0, 7);
         UnitBase& aside = field.Dummy(5, 0);
         field.Play("sPhoenix", 0, 0);
         return Gets(field, first, StatusEffectType::Freeze) && !Has(last, StatusEffectType::Freeze) &&
                Gets(field, last, StatusEffectType::Freeze) && !Has(aside, StatusEffectType::Freeze);
     }},
    {"4", "sBats",
     [](CardField& field) {
         UnitBase& foe = field.Foe(0, 0);
         field.Play("sBats", 0, 0);
         return field.Until([&] { return foe.IsKnockedBack(); }) &&
                field.Until([&] { return foe.GetFreezeStyle() == FreezeStyle::Fear; }) &&
                field.Until([&] { return Wounds(foe) >= 60; });
     }},
    {"8", "sPhantoms",
     [](CardField& field) {
         UnitBase& foe = field.Foe(0, 2);
         UnitBase& comrade = field.Foe(1, 2);
         field.Play("sPhantoms", 0, 0);
         return field.Until([&] { return foe.IsConfused && Wounds(comrade) > 0; }) &&
                field.Until([&] { return !foe.IsConfused; });
     }},
    {"8", "sDivers",
     [](CardField& field) {
         UnitBase& foe = field.Dummy(0, 0);
         field.Play("sDivers", 0, 0);
         return Goes(field, "sDivers") && Wounds(foe) == 4 * 70;
     }},
    {"5", "sRings",
     [](CardField& field) {
         UnitBase& foe = field.Dummy(0, 2);
         UnitBase& next = field.Dummy(6, 6);
         field.Play("sRings", 0, 0);
         return Goes(field, "sRings") && Wounds(foe) == 3 * 110 && Wounds(next) == 2 * 110;
     }},
    {"7", "sVinecloud",
     [](CardField& field) {
         UnitBase& wounded = field.Friend("uFootman", 0, 4);
         wounded.Attackable()->m_currentHP = Fixed(100);
         field.Play("sVinecloud", 0, 0);
         return field.Until([&] { return Wounds(wounded) == 70; }) && Goes(field, "sVinecloud");
     }},
    {"7", "uBallista",
     [](CardField& field) {
         UnitBase& foe = field.Dummy(0, 8);
         UnitBase& behind = field.Dummy(0, 11);
         UnitBase& ballista = field.PlayUnit("uBallista", 0, 0);
         return field.Until([&] { return Wounds(foe) == 42 && Wounds(behind) == 32; }) &&
                Has(behind, StatusEffectType::Slow) && DistanceFrom(ballista, CardField::At(0, 0)) < Fixed(1);
     }},
    {"A", "uReveller",
     [](CardField& field) {
         UnitBase& foe = field.Dummy(0, 6);
         UnitBase& neighbour = field.Dummy(1, 6);
         UnitBase& reveller = field.PlayUnit("uReveller", 0, 0);
         return field.Until([&] { return Fixed::Abs(reveller.Position.Current().x) > Fixed::Half; }) &&
                field.Until([&] { return Wounds(foe) > 40 && Wounds(neighbour) > 40; });
     }},
    {"8", "uAssassin",
     [](CardField& field) {
         UnitBase& foe = field.Dummy(0, 6);
         field.Play("uAssassin", 0, 0);
         if (!Goes(field, "uAssassin") || Wounds(foe) != 260) return false;
         field.PlayUnit("uAssassin", -20, -20).SetMovementOverridden(true);
         return Goes(field, "uAssassin");
     }},
    {"4", "uBrood",
     [](CardField& field) {
         field.Dummy(0, 3);
         UnitBase& mother = field.PlayUnit("uBrood", 0, 0);
         if (!Comes(field, "uBroodling")) return false;
         LockstepAttackable::Of(mother)->Kill();
         return Comes(field, "uBroodling", 4);
     }},
    {"5", "hRanger",
     [](CardField& field) {
         UnitBase& left = field.Dummy(-2, 8);
         UnitBase& right = field.Dummy(2, 8);
         UnitBase& hero = field.PlayHero("hRanger", 0, 0);
         CardField::UseAbility(hero, 0, 8);
         return field.Until([&] { return field.Count("pDart") > 1; }) &&
                field.Until([&] { return Wounds(left) >= 70 && Wounds(right) >= 70; });
     }},
    {"7", "hSweeper",
     [](CardField& field) {
         UnitBase& foe = field.Dummy(2, 9);
         UnitBase& behind = field.Dummy(0, -9);
         UnitBase& hero = field.PlayHero("hSweeper", 0, 0);
         CardField::UseAbility(hero, 0, 8);
         return Gets(field, foe, StatusEffectType::Slow) && Wounds(foe) == 130 && Wounds(behind) == 0;
     }},
    {"6", "hVorrash",
     [](CardField& field) {
         UnitBase& foe = field.Dummy(0, 10);
         UnitBase& hero = field.PlayHero("hVorrash", 0, 0);
         CardField::UseAbility(hero, 0, 8);
         return NextBlow(field, foe) == 170 && Wounds(hero) == 100 &&
                DistanceFrom(hero, CardField::At(0, 8)) < Fixed(1);
     }},
    {"5", "hBlinker",
     [](CardField& field) {
         UnitBase& foe = field.Dummy(0, 12);
         UnitBase& hero = field.PlayHero("hBlinker", 0, 0);
         CardField::UseAbility(hero, 0, 10);
         return Gets(field, foe, StatusEffectType::Freeze) && Wounds(foe) >= 80 &&
                DistanceFrom(hero, CardField::At(0, 10)) < Fixed(1);
     }},
    {"6", "hBrute",
     [](CardField& field) {
         UnitBase& foe = field.Dummy(0, 12);
         UnitBase& hero = field.PlayHero("hBrute", 0, 0);
         if (hero.Position.Current().y < Fixed(3)) return false;
         CardField::UseAbility(hero, 0, 8);
         return NextBlow(field, foe) == 170 && hero.Position.Current().y < Fixed(1) && Goes(field, "abilityFissure") &&
                field.Until([&] { return hero.Position.Current().y > Fixed(1); });
     }},
    {"7", "hCleric",
     [](CardField& field) {
         UnitBase& foe = field.Dummy(0, 7);
         UnitBase& hero = field.PlayHero("hCleric", 0, -2);
         UnitBase& wounded = field.Friend("uFootman", 0, 2);
         wounded.SetMovementOverridden(true);
         wounded.Attackable()->m_currentHP = Fixed(100);
         CardField::UseAbility(hero, 0, 5);
         return field.Until([&] { return Wounds(wounded) == 60; }) && Wounds(foe) >= 90 &&
                Gets(field, wounded, StatusEffectType::DmgBuff) && !Has(foe, StatusEffectType::DmgBuff);
     }},
    {"6", "hBomber",
     [](CardField& field) {
         UnitBase& foe = field.Dummy(0, 3);
         UnitBase& hero = field.PlayHero("hBomber", 0, 0);
         CardField::UseAbility(hero, 0, 0);
         if (!Goes(field, "hBomber") || Wounds(foe) < 280) return false;
         LockstepAttackable::Of(field.Friend("hBomber", 0, 1))->Kill();
         return NextBlow(field, foe) == 110;
     }},
    {"4", "hLeaper",
     [](CardField& field) {
         UnitBase& foe = field.Dummy(0, 14);
         UnitBase& hero = field.PlayHero("hLeaper", 0, 0);
         CardField::UseAbility(hero, 0, 12);
         return field.Until([&] { return hero.Position.Current().y > Fixed(3); }) &&
                Gets(field, foe, StatusEffectType::Slow) && NextBlow(field, foe) == 55;
     }},
    {"7", "hMiner",
     [](CardField& field) {
         UnitBase& hero = field.PlayHero("hMiner", 0, 0);
         hero.Attackable()->m_currentHP = Fixed(100);
         CardField::UseAbility(hero, 0, 0);
         if (!field.Until([&] { return hero.Attackable()->m_currentHP > Fixed(380); })) return false;
         LockstepResourceBar& power = *field.sides[0]->Deck()->ResourceBar();
         power.SetNoResourceCost(false);
         power.ConsumeResources(power.Available());
         Fixed before = power.Available();
         return field.Until([&] {
             const Fixed now = power.Available();
             return now - std::exchange(before, now) > Fixed::Half;
         });
     }},
    {"6", "hBerserker",
     [](CardField& field) {
         UnitBase& foe = field.Dummy(0, 2);
         UnitBase& hero = field.PlayHero("hBerserker", 0, 0);
         if (!Gets(field, foe, StatusEffectType::Burn)) return false;
         CardField::UseAbility(hero, 0, 0);
         return Gets(field, hero, StatusEffectType::DmgBuff) &&
                hero.AttackComponent()->GetDamageAmount(foe) == Fixed(90);
     }},
    {"5", "hWarden",
     [](CardField& field) {
         UnitBase& hero = field.PlayHero("hWarden", 0, 0);
         UnitBase& foe = field.Dummy(0, 8);
         CardField::UseAbility(hero, 0, 8);
         if (!Gets(field, foe, StatusEffectType::Poison) || !foe.MovementOverridden()) return false;
         return field.Until([&] { return !foe.MovementOverridden(); }) && Wounds(foe) > 120 &&
                Goes(field, "abilityRoots");
     }},
    {"7", "hComet",
     [](CardField& field) {
         UnitBase& foe = field.Dummy(19, 17);
         const UnitBase& immoveable = *field.sides[1]->GetGeneralUnit();
         field.Play("hComet", 20, 12);
         return Comes(field, "abilityPoolOfAOE", 4) && Goes(field, "hComet") && Goes(field, "abilityPoolOfAOE") &&
                Wounds(foe) >= 200 && Wounds(immoveable) == 0;
     }},
    {"8", "hTrundle",
     [](CardField& field) {
         UnitBase& foe = field.Dummy(4, 0);
         UnitBase& hero = field.PlayHero("hTrundle", 0, 0);
         hero.Attackable()->m_currentHP = Fixed(400);
         const auto before = Wounds(hero);
         CardField::UseAbility(hero, 0, 0);
         return field.Until([&] { return Wounds(foe) >= 110; }) && field.Until([&] { return Wounds(hero) < before; });
     }},
    {"4", "hMirewen",
     [](CardField& field) {
         UnitBase& hero = field.PlayHero("hMirewen", 0, -10);
         if (!Comes(field, "uGuard", 2)) return false;
         field.RunRecorded(90);
         if (DistanceFrom(field.Any("uGuard"), hero.Position.Current()) > Fixed(2)) return false;
         hero.SetMovementOverridden(true);
         CardField::UseAbility(hero, 0, 0);
         field.RunRecorded(75);
         const FixedVec3 place = hero.Position.Current();
         UnitBase& foe = field.Dummy(place.x.IntValue(), place.z.IntValue() + 8);  // on their way
         hero.Freeze(FreezeStyle::Ice);
         if (NextBlow(field, foe) == 0) return false;
         LockstepAttackable::Of(hero)->Kill();
         return Goes(field, "uGuard");
     }},
    {"4", "hHaldor",
     [](CardField& field) {
         UnitBase& foe = field.Dummy(0, 8);
         UnitBase& hero = field.PlayHero("hHaldor", 0, -2);
         CardField::UseAbility(hero, 0, 6);
         const int share = NextBlow(field, foe) * 100 / foe.Attackable()->m_initialHP.IntValue();
         return share >= 34 && share <= 35;
     }},
    {"4", "hOozrik",
     [](CardField& field) {
         UnitBase& hero = field.PlayHero("hOozrik", 0, -10);
         if (!Comes(field, "abilityOozeTrail", 3)) return false;
         const int ahead = hero.Position.Current().z.IntValue() + 9;
         UnitBase& foe = field.Dummy(0, ahead);
         CardField::UseAbility(hero, 0, ahead);
         return Gets(field, foe, StatusEffectType::Slow) && NextBlow(field, foe) == 16;
     }},
    {"8", "hSapper",
     [](CardField& field) {
         UnitBase& hero = field.PlayHero("hSapper", 0, 0);
         CardField::UseAbility(hero, -9, 0);
         if (!Comes(field, "abilityMine")) return false;
         field.RunRecorded(150);
         const UnitBase& foe = field.Foe(-10, 0);
         return NextBlow(field, foe) == 200 && Goes(field, "abilityMine");
     }},
    {"8", "hAlchemist",
     [](CardField& field) {
         UnitBase& foe = field.Dummy(0, 10);
         UnitBase& hero = field.PlayHero("hAlchemist", 0, -1);
         hero.Attackable()->m_currentHP = Fixed(100);
         CardField::UseAbility(hero, 0, 9);
         return Comes(field, "pFlask") && NextBlow(field, foe) >= 70 &&
                field.Until([&] { return hero.Attackable()->m_currentHP >= Fixed(160); }) && Goes(field, "pFlask");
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

// By hand one reaches a little past its edge, but a forged command aims anywhere: distances would overflow, and no unit
// step any more.
TEST(CommandTest, ABattleGoesOnWhenSomebodyAimsFarBeyondTheArena) {
    {
        CardField field("generalBrugnarr hLeaper hBrute hRammer hVorrash");
        for (const char* card : {"hLeaper", "hBrute", "hRammer", "hVorrash"}) {
            CardField::UseAbility(field.PlayHero(card, 0, 0), 1000, 0);
            field.RunRecorded(60);
            const UnitBase& next = field.Friend("uFootman", -8, 0);
            EXPECT_TRUE(field.Until([&] { return !next.IsSpawning(); })) << card;
        }
    }
    engine::ResetProcess();
}

// The direction is what counts there, also where the finger is past the arena's edge.
TEST(CommandTest, AChargeThatIsAimedPastTheEdgeKeepsItsDirection) {
    {
        CardField field("generalBrugnarr hRammer");
        UnitBase& hero = field.PlayHero("hRammer", 0, 0);
        CardField::UseAbility(hero, 50, 10);
        ASSERT_TRUE(field.Until([&] { return hero.Position.Current().x > 2; }));
        const FixedVec3 early = hero.Position.Current();
        ASSERT_TRUE(field.Until([&] { return hero.Position.Current().x > 7; }));
        const FixedVec3 way = hero.Position.Current() - early;
        EXPECT_NEAR((way.z / way.x).FloatValue(), 0.2f, 0.02f);
    }
    engine::ResetProcess();
}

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
        field.LoadUnits();
        EXPECT_TRUE(field.loader->GetUnitContainer("pArrow")) << "its archers shoot them";
        EXPECT_FALSE(field.loader->GetUnitContainer("uGunner"));
        EXPECT_EQ(field.loader->GetStatsForUnit(1, "uArcher", -1)->unitLevel, 3);
        EXPECT_EQ(field.loader->GetStatsForUnit(1, "uGunner", -1)->unitLevel, 1);
        EXPECT_EQ(field.loader->GetStatsForUnit(1, "uGunner", 5)->unitLevel, 5);
    }
    engine::ResetProcess();
}

}  // namespace
