#include "game/match/arena/arena.h"
#include "game/match/territory/territory_grid.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/hero_unit.h"
#include "tests/game/ai/skirmish.h"

namespace {

constexpr const char* c_play = R"("BT_Corvane_AI_PlayCards")";

// An opponent with a deck of its own and as much as it needs to play it.
class RichSkirmish : public Skirmish {
public:
    explicit RichSkirmish(const std::vector<std::string>& deck, const std::vector<File>& files = {Definition(1)})
        : Skirmish(files) {
        config.m_botInitData.botDeck = DeckData("generalBrugnarr", deck);
        Start();
        Bot().Deck()->ResourceBar()->AddResources(Fixed(10));
    }

    void Choose(FixedVec3 position,
                std::vector<ArtificialIntelligence_BehaviourTree::BTAIData::CardWithPosition> cards) {
        Decision().m_chosenPosition = position;
        Decision().m_chosenCards = std::move(cards);
    }
    // Where the card's unit first stood.
    FixedVec3 PlaceOf(PlayerDeck::CardSlot& slot) {
        auto& card = dynamic_cast<LockstepAction_Spawn&>(*slot.SpawnAction());
        engine::BehaviourTree& tree = Begin(c_play);
        for (int i = 0; i < 60 && !card.SpawnedUnit().Get(); ++i) {
            RunFrames(1);
            tree.Tick();
        }
        return card.SpawnedUnit().Get()->Position.Current();
    }
    static bool IsOwnGround(FixedVec3 place) {
        const TerritoryGrid& grid = *Match().GetArena()->GetTerritoryGrid();
        return grid.IsPointInTerritory({place.x.FloatValue(), place.z.FloatValue()}, grid.GetTerritoryInfo(Bot()));
    }
};

float Distance(FixedVec3 a, FixedVec3 b) {
    return (a - b).MagnitudeXZ().FloatValue();
}

}  // namespace

// The opponent plays from the far side: its units advance towards -z.
TEST(PlayingCards, OffsetsTurnIntoTheDirectionOfTheAdvance) {
    const std::pair<FixedVec2, FixedVec3> rows[] = {
        {{Fixed(0), Fixed(0)}, Skirmish::At(11, 4)},
        {{Fixed(0), Fixed(3)}, Skirmish::At(11, 1)},
        {{Fixed(2), Fixed(0)}, Skirmish::At(9, 4)},
    };
    for (const auto& [offset, expected] : rows) {
        RichSkirmish match({"sFrost", "uArcher"});
        match.Choose(match.At(11, 4), {{&match.Slot(0), offset}});
        EXPECT_LT(Distance(match.PlaceOf(match.Slot(0)), expected), 0.1f) << offset;
    }
}

TEST(PlayingCards, ATroopIsPlayedWhereTheWayBackEntersTheTerritory) {
    RichSkirmish match({"uFootman", "uArcher"});
    match.Choose(match.At(11, -12), {{&match.Slot(0), {}}});
    const FixedVec3 place = match.PlaceOf(match.Slot(0));
    EXPECT_TRUE(match.IsOwnGround(place)) << place;
    EXPECT_FALSE(match.IsOwnGround(place - FixedVec3(Fixed(), Fixed(), Fixed(2)))) << place;
}

TEST(PlayingCards, ATroopStaysWhereItsWishLiesInTheTerritory) {
    RichSkirmish match({"uFootman", "uArcher"});
    match.Choose(match.At(13, 14), {{&match.Slot(0), {}}});
    EXPECT_LT(Distance(match.PlaceOf(match.Slot(0)), match.At(13, 14)), 0.01f);
}

TEST(PlayingCards, OneAfterAnotherUntilASlotIsFoundEmpty) {
    for (const double frame : {Skirmish::c_usualFrame, Skirmish::c_slowFrame}) {
        RichSkirmish match({"uFootman", "uArcher", "uLancer", "uGunner"});
        constexpr int c_bonusSlot = 4;  // nothing was won yet
        match.Choose(
            match.At(11, 14),
            {{&match.Slot(0), {}}, {&match.Slot(1), {}}, {&match.Slot(c_bonusSlot), {}}, {&match.Slot(2), {}}});
        engine::BehaviourTree& tree = match.Begin(c_play);
        EXPECT_EQ(match.played.size(), 1u);
        for (int i = 0; i < 60 && tree.IsRunning(); ++i) {
            const bool isConfirmed = !match.Slot(0).ActionPending();
            tree.Tick();
            EXPECT_TRUE(isConfirmed || match.played.size() == 1);
            match.RunFrames(1, frame);
        }
        EXPECT_TRUE(match.Succeeded(tree)) << frame;
        EXPECT_EQ(match.played, (std::vector<std::string>{"uFootman", "uArcher"}));
    }
}

TEST(PlayingCards, AnAbilityOutOfReachIsPassedOver) {
    RichSkirmish match({"hCrusher", "uArcher"});
    match.Choose(match.At(11, 14), {{&match.Slot(0), {}}});
    ASSERT_TRUE(match.Do(c_play));
    ASSERT_TRUE(match.Slot(0).IsHeroAbility());
    const FixedVec3 hero = match.Slot(0).Hero()->Position.Current();
    match.Choose(match.At(11, -20), {{&match.Slot(0), {}}});
    EXPECT_TRUE(match.Do(c_play));
    EXPECT_EQ(match.played.size(), 1u);
    match.Choose(hero, {{&match.Slot(0), {}}});
    EXPECT_TRUE(match.Do(c_play));
    EXPECT_EQ(match.played.size(), 2u);
}

TEST(PlayingCards, AnAbilityForItsOwnHeroFindsIt) {
    RichSkirmish match({"hCaller", "uArcher"});
    match.Choose(match.At(11, 14), {{&match.Slot(0), {}}});
    ASSERT_TRUE(match.Do(c_play));
    const HeroUnit& hero = *match.Slot(0).Hero();
    match.Choose(match.At(11, 18), {{&match.Slot(0), {}}});
    engine::BehaviourTree& tree = match.Begin(c_play);
    const FixedVec3 asked = hero.Position.Current();
    while (!hero.IsHeroAbilityTriggered() && tree.IsRunning()) match.RunFrames(1);
    EXPECT_LT(Distance(hero.GetAbilityParams().m_targetPos, asked), 0.01f);
}

TEST(PlayingCards, AnAbilityAlongAFriendNeedsItsHeroOnTheLine) {
    // The friend is the opponent's tower at 11, 17; the hero stands on the way to it, 10 off.
    const std::pair<FixedVec3, std::optional<FixedVec3>> rows[] = {
        {Skirmish::At(11, 12), Skirmish::At(11, 14)},  // pulled to the ability's size, 3
        {Skirmish::At(11, 15), Skirmish::At(11, 15)},
        {Skirmish::At(16, 17), std::nullopt}};
    std::stringstream definitions;
    definitions << std::ifstream(engine::Content::DefaultFolder() / "resources/units/definitions.json").rdbuf();
    const std::string usual = R"("targetSize": 4, "targetArea": "AroundHero")";
    std::string changed = definitions.str();
    changed.replace(changed.find(usual), usual.size(), R"("targetSize": 3, "targetArea": "NearFriendlyUnit")");
    for (const auto& [desired, expected] : rows) {
        RichSkirmish match({"hCrusher", "uArcher"}, {Definition(1), {"resources/units/definitions", changed}});
        match.Choose(match.At(11, 7), {{&match.Slot(0), {}}});
        ASSERT_TRUE(match.Do(c_play));
        const HeroUnit& hero = *match.Slot(0).Hero();
        match.Choose(desired, {{&match.Slot(0), {}}});
        ASSERT_TRUE(match.Do(c_play));
        EXPECT_EQ(match.played.size(), expected ? 2u : 1u) << desired;
        if (!expected) continue;
        EXPECT_LT(Distance(hero.GetAbilityParams().m_targetPos, *expected), 0.1f) << desired;
    }
}

TEST(PlayingCards, TheWaitForAnAbilityEndsWithItsHero) {
    RichSkirmish match({"hCrusher", "uArcher"});
    match.Choose(match.At(11, 14), {{&match.Slot(0), {}}});
    ASSERT_TRUE(match.Do(c_play));
    match.Bot().Deck()->ResourceBar()->ConsumeResources(Fixed(10));
    engine::BehaviourTree& tree = match.Begin(R"("BT_Corvane_AI_WaitForResources")");
    EXPECT_TRUE(tree.IsRunning());
    LockstepAttackable::Of(*match.Slot(0).Hero())->Kill();
    match.RunFrames(2);
    tree.Tick();
    EXPECT_FALSE(tree.IsRunning());
    EXPECT_FALSE(match.Succeeded(tree));
}
