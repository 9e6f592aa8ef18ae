#include "game/units/health/lockstep_attackable.h"
#include "tests/game/ai/skirmish.h"

namespace {

constexpr const char* c_chooseSpell = R"("BT_Corvane_AI_ChooseSpell")";
constexpr const char* c_aimSpell = R"("BT_Corvane_AI_AimSpell")";

// An opponent who has one spell in his hand, and can pay for it.
class SpellSkirmish : public Skirmish {
public:
    SpellSkirmish(const std::string& spell, const std::string& effect)
        : Skirmish({Definition(1), Knows(spell, R"("m_abilityCategories": ")" + effect + "\"")}) {
        config.m_botInitData.botDeck = DeckData("generalBrugnarr", {spell, "uArcher", "uLancer", "uDrake"});
        Start();
        Bot().Deck()->ResourceBar()->AddResources(Fixed(10));
    }
    static float FromAim(FixedVec3 place) { return (Decision().m_chosenPosition - place).MagnitudeXZ().FloatValue(); }
};

}  // namespace

TEST(CastingASpell, WaitsForACrowdAndFollowsIt) {
    SpellSkirmish match("sFrost", "AoE");
    EXPECT_FALSE(match.Do(c_chooseSpell)) << "there is nobody";
    LockstepEntity& loner = match.Place(match.Human(), "uFootman", -11, 0);
    EXPECT_FALSE(match.Do(c_chooseSpell)) << "a single one isn't worth it";
    std::vector<LockstepEntity*> crowd;
    for (const int x : {9, 11, 13}) crowd.push_back(&match.Place(match.Human(), "uFootman", x, 0));
    ASSERT_TRUE(match.Do(c_chooseSpell));
    EXPECT_EQ(match.ChosenCards(), std::vector<std::string>{"sFrost"});
    EXPECT_LT(match.FromAim(match.At(11, 0)), 2);

    for (const int x : {-9, -13}) match.Place(match.Human(), "uFootman", x, 0);
    LockstepAttackable::Of(*crowd.front())->Kill();
    LockstepAttackable::Of(*crowd.back())->Kill();
    ASSERT_TRUE(match.Do(c_aimSpell));
    EXPECT_LT(match.FromAim(loner.Position.Current()), 2) << "the crowd is elsewhere by now";
}

TEST(CastingASpell, LooksPastThoseWhomItCantMeet) {
    SpellSkirmish match("sStomp", "AoE");
    for (const int x : {9, 11, 13}) match.Place(match.Human(), "uDrake", x, 0);
    EXPECT_FALSE(match.Do(c_chooseSpell)) << "they fly";
    for (const int x : {-9, -11, -13}) match.Place(match.Human(), "uFootman", x, 0);
    ASSERT_TRUE(match.Do(c_chooseSpell));
    EXPECT_LT(match.FromAim(match.At(-11, 0)), 2);
}

TEST(CastingASpell, HealsTheOpponentsOwnWounded) {
    SpellSkirmish match("sVinecloud", "Heals");
    LockstepAttackable::Of(match.Place(match.Human(), "uFootman", -11, 0))->SetCurrentHealth(Fixed(20));
    std::vector<LockstepEntity*> friends;
    for (const int x : {10, 12}) friends.push_back(&match.Place(match.Bot(), "uFootman", x, 0));
    EXPECT_FALSE(match.Do(c_chooseSpell)) << "nobody is wounded";
    for (LockstepEntity* one : friends) LockstepAttackable::Of(*one)->SetCurrentHealth(Fixed(100));
    ASSERT_TRUE(match.Do(c_chooseSpell));
    EXPECT_LT(match.FromAim(match.At(11, 0)), 3);
}
