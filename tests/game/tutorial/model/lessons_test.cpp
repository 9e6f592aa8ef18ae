/*
 * Checks the parts of the lesson model that need no running manager. A fixture serves two small
 * lessons from a bundle held in memory, and tests read step kinds, follow the runs of a step, and
 * ask for the texts an editor shows for each kind number. The last test needs no fixture: it
 * follows SwitchedOn, which keeps named ways to undo things and runs them in reverse.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>

#include "engine/base/reset.h"
#include "engine/content/asset_bundle.h"
#include "game/tutorial/model/game_tutorial_data.h"
#include "game/tutorial/model/tutorial_model_types.h"
#include "game/ui/ui_types.h"

namespace {

using testing::ElementsAre;

// Sets up the types and the content for each test and resets the process afterwards, so no test
// sees the lessons or registrations of another.
class Lessons : public testing::Test {
protected:
    Lessons() {
        RegisterUITypes();
        RegisterTutorialModelTypes();
        engine::Content::Open();
        // Lessons refer to each other by the path without .json, "resources/lessons/first",
        // whereas First leaves out the leading "resources/" too. The second lesson shows the form
        // used in m_requiredSets.
        engine::AssetBundle::Open("lessons", {{"resources/lessons/first.json", R"({"asset": "TutorialSetData", "Set": {
            "m_shortName": "battle_FTUE_0", "m_saveID": 1, "m_steps": [
                {"m_trigger": "MessageSentToTutorials", "m_triggerData": ["SetupMatch"], "m_payload": "SetupMatchDeckOrder",
                 "m_payloadData": ["uFootman, uArcher"], "m_completion": "Auto"},
                {"m_trigger": "Auto", "m_payload": "DispatchMessage", "m_completion": "WaitForLockstepTime"}]}})"},
                                              {"resources/lessons/second.json", R"({"asset": "TutorialSetData", "Set": {
            "m_unlockCondition": {"m_requiredSets": ["resources/lessons/first"], "m_requiredSetMatchMode": "Any"}}})"}});
    }
    ~Lessons() override { engine::ResetProcess(); }

    // Callers rely on getting the same set each time: the test of runs holds a step from one call
    // and resets its set through another.
    TutorialSet& First() { return engine::Resources::Load<TutorialSetData>("lessons/first")->Set; }
};

// Kinds from both enums are plain numbers in a step, so one step can pair a payload of
// PayloadType_Game with a completion of CompletionType_QM. The reader has to find each name in the
// right one.
TEST_F(Lessons, CallTheKindsOfTheirStepsByName) {
    ASSERT_EQ(First().Steps().size(), 2u);
    EXPECT_EQ(PayloadType_Game(First().Steps()[0].PayloadType()), PayloadType_Game::SetupMatchDeckOrder);
    EXPECT_EQ(CompletionType_QM(First().Steps()[0].CompletionType()), CompletionType_QM::Auto);
    EXPECT_EQ(PayloadType_QM(First().Steps()[1].PayloadType()), PayloadType_QM::DispatchMessage);
    EXPECT_EQ(CompletionType_Game(First().Steps()[1].CompletionType()), CompletionType_Game::WaitForLockstepTime);
}

TEST_F(Lessons, ARunEndsWithItsStepAndIsNotTheNextOne) {
    TutorialStep& step = First().Steps()[0];
    step.MarkInProgress();
    // Whoever waits for something on behalf of a step can hold this and learn from its expiry that
    // the run is over, even if the same step is in progress again.
    const std::weak_ptr<TutorialStep> first = step.ThisRun();
    EXPECT_EQ(first.lock().get(), &step);
    First().SetInternalIsComplete(false);
    step.MarkInProgress();
    EXPECT_TRUE(first.expired());
    EXPECT_FALSE(step.ThisRun().expired());
}

TEST_F(Lessons, SayWhatTheirTextsMean) {
    using Labels = TutorialData_QM::Labels;
    // How often it appears depends on the question: three times for triggers and unlocks, twice
    // for payloads, once for completions and conditions.
    const std::string unknown = "?? not set up ??";
    const TutorialData lessons;
    const auto triggers = [&](int kind) { return lessons.GetTriggerDataLabels_Editor(kind); };
    const auto unlocks = [&](int kind) { return lessons.GetUnlockDataLabels_Editor(kind); };
    const auto payloads = [&](int kind) { return lessons.GetPayloadDataLabels_Editor(kind); };
    const auto completions = [&](int kind) { return lessons.GetCompletionDataLabels_Editor(kind); };
    const auto conditions = [&](int kind) { return lessons.GetSetAutocompleteConditionDataLabels_Editor(kind); };
    // An empty list means a known kind that takes no data, which differs from a list of unknowns.
    // Numbers belong to their own question: 53 is unknown as a trigger but known as a completion.
    const struct {
        std::function<Labels(int)> labelsOf;
        int kind;
        Labels expected;
    } cases[] = {
        {triggers, 1, {"FE Panel ID"}},
        {triggers, 5, {}},
        {triggers, 6, {unknown, unknown, unknown}},
        {triggers, 51, {"Screen Name"}},
        {triggers, 53, {unknown, unknown, unknown}},  // nothing raises it
        {unlocks, 1, {"Name of Tutorial"}},
        {unlocks, 2, {}},
        {unlocks, 3, {unknown, unknown, unknown}},
        {payloads, 0, {}},
        {payloads, 4, {"Battle Tut ID", "Freeze time? (yes/no)"}},
        {payloads, 55, {}},
        {payloads, 300716, {"Unit to equip", "Unit to replace", "Enforce replacement?"}},
        {payloads, 9274, {unknown, unknown}},
        {completions, 7, {}},
        {completions, 8, {"Time to wait: "}},
        {completions, -1, {unknown}},
        {completions, 53, {}},
        {completions, 10027, {"Required count", "Unit ID", "Time limit (s)"}},
        {conditions, 50, {"Inventory Units Count"}},
        {conditions, 0, {unknown}},
    };
    for (const auto& [labelsOf, kind, expected] : cases) EXPECT_EQ(labelsOf(kind), expected) << kind;
    // The qualified call passes by the override: the base answers 0 with an empty list, the
    // derived class with one unknown.
    EXPECT_EQ(lessons.TutorialData_QM::GetSetAutocompleteConditionDataLabels_Editor(0), Labels());
}

// Not every payload has a default: 53 gives a warning, 2 isn't configured, and numbers such as 5
// and 9452 are reported as unknown.
TEST_F(Lessons, SayWhatEndsAStepByDefault) {
    const std::pair<int, const char*> cases[] = {
        {1, "Dismiss Any Dialog"},    {2, "NOT CONFIGURED"},       {3, "Specified Button Clicked"},
        {4, "Tap Anywhere"},          {5, "UNKNOWN PAYLOAD TYPE"}, {53, "WARNING: no default"},
        {54, "Complete Immediately"}, {191817, "Battle Victory"},  {9452, "UNKNOWN PAYLOAD TYPE"},
    };
    for (const auto& [payload, expected] : cases)
        EXPECT_EQ(TutorialData().GetDefaultCompletionString_Editor(payload), expected) << payload;
}

TEST(SwitchedOn, IsTakenBackOnceAndTheLastFirst) {
    std::vector<std::string> takenBack;
    SwitchedOn on;
    const auto add = [&](const std::string& name, const std::string& way) {
        // The way is copied because it runs long after this call has ended; the list is shared, so
        // the order across all entries shows.
        on.Add(name, [&, way] { takenBack.push_back(way); });
    };
    for (const char* name : {"lock", "line", "hand"}) add(name, name);
    // Replaces the first "lock" and moves it to the end, so it is taken back before "hand" and the
    // old way never runs.
    add("lock", "lock again");
    on.TakeBack("line");
    on.TakeBack("line");
    // Adds an entry while everything is being taken back and then fails. "late" must still be
    // undone, as the newest, and the error must stop neither the rest nor the removal of "broken".
    on.Add("broken", [&] {
        add("late", "late");
        throw engine::Error("a part that can't be taken back");
    });
    on.TakeAllBack();
    EXPECT_THAT(takenBack, ElementsAre("line", "late", "lock again", "hand"));
    EXPECT_THAT(on.Names(), ElementsAre());
}

}  // namespace
