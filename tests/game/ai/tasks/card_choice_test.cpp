#include "game/ai/opponent/ai_definition.h"
#include "tests/game/ai/skirmish.h"

namespace {

using Names = std::vector<std::string>;

constexpr const char* c_rebuild = R"("BT_Corvane_AI_RebuildAppealMap")";
constexpr const char* c_chooseSingle = R"("BT_Corvane_AI_RebuildAppealMap", "BT_Corvane_AI_ChooseCardSingle")";
constexpr const char* c_chooseCombo = R"("BT_Corvane_AI_RebuildAppealMap", "BT_Corvane_AI_SortCombos",
                                         "BT_Corvane_AI_TrimCombos", "BT_Corvane_AI_ChooseCardsAndPositionForCombo")";

// The grunt calls for fighters most, for archers less, for runners least; nothing calls for a healer.
const std::vector<Skirmish::File> c_fourCards = {
    Knows("uGrunt", R"("m_appealSettings": [{ "m_category": "Melee", "m_appealScore": 3 },
        { "m_category": "Ranged", "m_appealScore": 2 }, { "m_category": "MovesFast", "m_appealScore": 1 }])"),
    Knows("uFootman", R"("m_unitCategories": "Melee")"), Knows("uArcher", R"("m_unitCategories": "Ranged")"),
    Knows("uLancer", R"("m_unitCategories": "MovesFast")"),
    Knows("uGunner", R"("m_unitCategories": "Heals", "m_placeUnitWithZeroAppeal": false)")};

std::vector<Skirmish::File> operator+(std::vector<Skirmish::File> files, const std::vector<Skirmish::File>& more) {
    files.insert(files.end(), more.begin(), more.end());
    return files;
}

// The combos that the opponent knows, each a list of members.
std::vector<Skirmish::File> Combos(const std::vector<std::string>& combos, float trim = 0) {
    std::string list;
    for (const std::string& members : combos) {
        list += (list.empty() ? "" : ", ") + (R"({ "m_comboMembers": [)" + members + "] }");
    }
    return {{"ai/combos", R"({ "asset": "AIComboList", "m_comboList": [)" + list + "] }"},
            Definition(1, trim, R"(, "m_knownCombos": "ai/combos")")};
}
std::string Member(const std::string& category) {
    return R"({ "m_category": ")" + category + R"(" })";
}

}  // namespace

TEST(ChoosingACard, TheBiasSaysHowGoodTheChoiceIs) {
    const std::pair<float, const char*> rows[] = {{1, "uFootman"}, {0.5f, "uArcher"}, {0, "uLancer"}};
    for (const auto& [bias, card] : rows) {
        Skirmish match(c_fourCards + std::vector{Definition(bias)});
        match.Start();
        match.Place(match.Human(), "uGrunt", 11, 0);
        ASSERT_TRUE(match.Do(c_chooseSingle));
        EXPECT_EQ(match.ChosenCards(), Names{card}) << "bias " << bias;
        EXPECT_EQ(match.Decision().m_chosenPosition, match.At(11, 1));  // the tile's centre
    }
}

TEST(ChoosingACard, AForcedSeedForcesTheCard) {
    const Skirmish::File anyBias{"resources/ai/standard", R"({ "asset": "AIDefinition",
        "m_singleCardAppealBias": { "rangeStart": 0, "rangeEnd": 1 } })"};
    Skirmish match(c_fourCards + std::vector{anyBias});
    match.Start();
    match.Place(match.Human(), "uGrunt", 11, 0);
    const std::pair<std::uint32_t, const char*> rows[] = {{1, "uArcher"}, {3, "uFootman"}, {4, "uLancer"}};
    for (const auto& [seed, card] : rows) {
        QM::PresentationRandom().Seed(seed);
        ASSERT_TRUE(match.Do(c_chooseSingle));
        EXPECT_EQ(match.ChosenCards(), Names{card}) << "seed " << seed;
    }
}

TEST(ChoosingACard, OnAnEmptyFieldWhatNeedsEnemiesWaits) {
    const std::string sensitive = R"(, "m_unitIsTimeSensitive": true)";
    struct Row {
        bool othersToo;
        const char* enemy;
        const char* card;
    };
    for (const Row& row : {Row{false, "", "uArcher"}, Row{false, "uGrunt", "uFootman"},
                           Row{false, "uFootman", "uFootman"}, Row{true, "", "uFootman"}}) {
        const std::string others = row.othersToo ? sensitive : "";
        Skirmish match({Definition(1), Knows("uFootman", R"("m_unitCategories": "Melee")" + sensitive),
                        Knows("uArcher", R"("m_unitCategories": "Ranged")" + others),
                        Knows("general", R"("m_appealSettings": [{ "m_category": "Melee", "m_appealScore": 1 }])")});
        match.config.m_botInitData.botDeck = DeckData("generalBrugnarr", {"uFootman", "uArcher"});
        match.Start();
        if (*row.enemy) match.Place(match.Human(), row.enemy, 11, 0);
        ASSERT_TRUE(match.Do(c_chooseSingle));
        EXPECT_EQ(match.ChosenCards(), Names{row.card}) << row.othersToo << row.enemy;
    }
}

TEST(ChoosingACombo, TheBestOnesAreTrimmedAwayWithHalvesToEven) {
    struct Row {
        std::size_t known, left;
    };
    for (const Row& row : {Row{5, 3}, Row{7, 3}, Row{0, 0}}) {
        Skirmish match(Combos(std::vector<std::string>(row.known, Member("Melee")), 0.5f));
        match.Start();
        ASSERT_TRUE(match.Do(std::string(c_rebuild) + R"(, "BT_Corvane_AI_SortCombos", "BT_Corvane_AI_TrimCombos")"));
        EXPECT_EQ(match.Decision().m_sortedCombos.size(), row.left) << row.known;
    }
}

TEST(ChoosingACombo, TheMostAppealingThatTheHandCanPlay) {
    // Of 10 resources: both fighters (3 and 4) count against the budget, though only one is played.
    const std::vector<Skirmish::File> cards = {
        Knows("uGrunt", R"("m_appealSettings": [{ "m_category": "AoE", "m_appealScore": 2 },
            { "m_category": "Ranged", "m_appealScore": 1 }])"),
        Knows("uFootman", R"("m_unitCategories": "Melee")"), Knows("uLancer", R"("m_unitCategories": "Melee")"),
        Knows("uArcher", R"("m_unitCategories": "Ranged")"), Knows("uGunner", R"("m_unitCategories": "AoE")")};
    const std::string fighter = Member("Melee"), archer = Member("Ranged"), gunner = Member("AoE");
    struct Row {
        std::vector<std::string> combos;
        float trim;
        Names last;  // the last card of the choice; none when there is none
    };
    const Row rows[] = {{{archer, gunner}, 0, {"uGunner"}},           {{archer, gunner}, 0.5f, {"uArcher"}},
                        {{archer, Member("Flying")}, 0, {"uArcher"}}, {{fighter + ", " + archer}, 0, {"uArcher"}},
                        {{fighter + ", " + gunner}, 0, {}},           {{archer + ", " + archer}, 0, {}}};
    for (const Row& row : rows) {
        Skirmish match(cards + Combos(row.combos, row.trim));
        match.Start();
        EXPECT_FALSE(match.Do(c_chooseCombo)) << "there is nobody to fight";
        match.Place(match.Human(), "uGrunt", 11, 0);
        EXPECT_EQ(match.Do(c_chooseCombo), !row.last.empty()) << row.combos.front();
        const Names chosen = match.ChosenCards();
        EXPECT_EQ(chosen.empty() ? Names() : Names{chosen.back()}, row.last) << row.combos.front();
    }
}

TEST(ChoosingACombo, AHeroAlsoStandsForItsAbilityAndIsPaidForOnce) {
    Skirmish match(std::vector{Knows("hCrusher", R"("m_unitCategories": "HighCost", "m_abilityCategories": "AoE")")} +
                   Combos({Member("HighCost") + ", " + Member("AoE")}));
    match.config.m_botInitData.botDeck = DeckData("generalBrugnarr", {"hCrusher", "uArcher"});
    match.Start();
    match.Place(match.Human(), "uGrunt", 11, 12);
    ASSERT_TRUE(match.Do(c_chooseCombo));
    EXPECT_EQ(match.ChosenCards(), (Names{"hCrusher", "hCrusher"}));
    const Fixed before = match.Bot().Deck()->ResourceBar()->Available();
    EXPECT_LT(before, Fixed(7));  // the hero costs 5, its ability 2
    EXPECT_TRUE(match.Do(R"("BT_Corvane_AI_WaitForResources")", 0)) << before.ToString();
}

TEST(Combos, AreOrderedByAppealAndNeverEqual) {
    AICombo good, better, other;
    good.m_latestAppeal = 1;
    better.m_latestAppeal = 3.5f;
    EXPECT_EQ(good.CompareTo(better), 2);
    EXPECT_EQ(better.CompareTo(good), -2);
    EXPECT_EQ(good.CompareTo(good), 1);
    other.m_comboMembers = {{AICategory::Melee, Fixed(1), Fixed(2)}};
    EXPECT_EQ(good, better);
    EXPECT_NE(good, other);
    EXPECT_EQ(good.Hash(), better.Hash());
    EXPECT_NE(good.Hash(), other.Hash());
}

TEST(PickingACard, TakesTheNamedSlotOrAnyOne) {
    Skirmish match({});
    match.Start();
    for (const int index : {2, 9}) {
        const engine::BehaviourTree& tree =
            match.Begin(R"({ "task": "BT_Corvane_AI_PickACard", "m_index": )" + std::to_string(index) + " }");
        const int picked = *tree.FindVariable<int>("NextCardToPlay");
        EXPECT_TRUE(index == 2 ? picked == 2 : picked >= 0 && picked < PlayerDeck::c_numCardSlots) << picked;
    }
    EXPECT_TRUE(match.Do(R"("BT_Corvane_AI_SetPositionToPlayCard")"));
}
