/*
 * Checks what a general's ability triggers answer as enemy footmen join a skirmish. TriggerOf
 * loads a trigger from JSON and ties it to the bot's general, so both tests start the match before
 * calling it. They then place human units and ask the trigger directly; a unit counts as soon as
 * it is placed, without a frame in between.
 */
#include "game/units/kinds/general_unit.h"
#include "game/units/targeting/ai_trigger.h"
#include "tests/game/ai/skirmish.h"

namespace {

// As a general makes its own.
AITrigger& TriggerOf(Skirmish& match, const std::string& members) {
    // The members begin with the asset's name, which completes the first entry, and go on with its
    // fields.
    auto& trigger = match.Load<AITrigger>(R"({ "asset": )" + members + " }");
    trigger.Init(*match.Bot().GetGeneralUnit());
    trigger.SetInspectedFactionSet(EntityFactionSet::EverythingExcept(match.Bot().Faction()));
    return trigger;
}

}  // namespace

TEST(AbilityTriggers, TellWhatTheEnemyHasOnTheField) {
    // The general with 3000 and the tower with 2000 stand there from the start; a footman has 300.
    struct Row {
        const char* trigger;
        int footmen;  // at which it is worth it
    };
    // General and tower count as units, so 2 footmen make 4. Without those two, a health of 400
    // takes 2 footmen, as 300 is too little and 600 enough; 5200 takes one, as 5000 + 300 passes
    // it.
    const Row rows[] = {
        {R"("AITrigger_Bool")", 0},
        {R"("AITrigger_UnitCount", "m_requiredUnitCount": 4)", 2},
        {R"("AITrigger_UnitCountGeneralRadius", "m_requiredUnitCount": 2, "m_radius": 6)", 2},
        {R"("AITrigger_UnitCountGeneralRadius", "m_requiredUnitCount": 1, "m_radius": 6, "m_nearFriendlyGeneral": false)",
         0},
        {R"("AITrigger_CombinedEnemyHealthOnBattlefieldOverThreshold", "m_minimumCombinedHealthThreshold": 400,
            "m_ignoreGeneral": true, "m_ignoreTower": true)",
         2},
        {R"("AITrigger_CombinedEnemyHealthOnBattlefieldOverThreshold", "m_minimumCombinedHealthThreshold": 5200)", 1},
    };
    Skirmish match({});
    match.Start();
    std::vector<AITrigger*> triggers;
    for (const Row& row : rows) triggers.push_back(&TriggerOf(match, row.trigger));
    for (int footmen = 0; footmen < 4; ++footmen) {
        for (std::size_t i = 0; i < std::size(rows); ++i) {
            EXPECT_EQ(triggers[i]->IsTriggerSatisfied(), footmen >= rows[i].footmen) << rows[i].trigger << footmen;
        }
        match.Place(match.Human(), "uFootman", 10 + footmen, 24);  // before the opponent's general
    }
}

TEST(AbilityTriggers, ADeltaComparesWithTheLastAssessment) {
    Skirmish match({});
    match.Start();
    AITrigger& trigger =
        TriggerOf(match, R"("AITrigger_UnitCountDelta", "m_requiredUnitDelta": 2, "m_minReassessInterval": 0.5)");
    trigger.ResetTrigger();
    const auto place = [&](int count) {
        for (int i = 0; i < count; ++i) match.Place(match.Human(), "uFootman", 8 + i, 0);
    };
    place(1);
    EXPECT_FALSE(trigger.IsTriggerSatisfied());
    place(2);
    EXPECT_FALSE(trigger.IsTriggerSatisfied()) << "too soon, and nothing is counted";
    match.RunFrames(20);
    // 20 frames are 0.67 seconds, over the interval of 0.5. Had the early question counted the two
    // new footmen, the delta would be 0 here.
    EXPECT_TRUE(trigger.IsTriggerSatisfied());
    match.RunFrames(20);
    // Nothing was placed since the last assessment, so the delta is 0.
    EXPECT_FALSE(trigger.IsTriggerSatisfied());
}
