#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/content/asset_bundle.h"
#include "game/tutorial/model/game_tutorial_data.h"
#include "game/tutorial/model/tutorial_model_types.h"
#include "game/ui/ui_types.h"

namespace {

using testing::ElementsAre;

class Lessons : public testing::Test {
protected:
    Lessons() {
        RegisterUITypes();
        RegisterTutorialModelTypes();
        engine::Content::Open();
        engine::AssetBundle::Open("lessons", {{"resources/lessons/first.json", R"({"asset": "TutorialSetData", "Set": {
            "m_shortName": "battle_FTUE_0", "m_saveID": 1, "m_steps": [
                {"m_trigger": "MessageSentToTutorials", "m_triggerData": ["SetupMatch"], "m_payload": "SetupMatchDeckOrder",
                 "m_payloadData": ["uFootman, uArcher"], "m_completion": "Auto"},
                {"m_trigger": "Auto", "m_payload": "DispatchMessage", "m_completion": "WaitForLockstepTime"}]}})"},
                                              {"resources/lessons/second.json", R"({"asset": "TutorialSetData", "Set": {
            "m_unlockCondition": {"m_requiredSets": ["resources/lessons/first"], "m_requiredSetMatchMode": "Any"}}})"}});
    }
    ~Lessons() override { engine::ResetProcess(); }

    TutorialSet& First() { return engine::Resources::Load<TutorialSetData>("lessons/first")->Set; }
};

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
    const std::weak_ptr<TutorialStep> first = step.ThisRun();
    EXPECT_EQ(first.lock().get(), &step);
    First().SetInternalIsComplete(false);
    step.MarkInProgress();
    EXPECT_TRUE(first.expired());
    EXPECT_FALSE(step.ThisRun().expired());
}

TEST_F(Lessons, SayWhatUnlocksThem) {
    const TutorialData lessons;
    EXPECT_THAT(lessons.GetUnlockDataLabels_Editor(1), ElementsAre("Name of Tutorial", "", ""));
    EXPECT_THAT(lessons.GetUnlockDataLabels_Editor(2), ElementsAre("", "", ""));
    EXPECT_THAT(lessons.GetUnlockDataLabels_Editor(3), testing::Each("?? not set up ??"));
}

TEST(SwitchedOn, IsTakenBackOnceAndTheLastFirst) {
    std::vector<std::string> takenBack;
    SwitchedOn on;
    const auto add = [&](const std::string& name, const std::string& way) {
        on.Add(name, [&, way] { takenBack.push_back(way); });
    };
    for (const char* name : {"lock", "line", "hand"}) add(name, name);
    add("lock", "lock again");
    on.TakeBack("line");
    on.TakeBack("line");
    on.Add("broken", [&] {
        add("late", "late");
        throw engine::Error("a part that can't be taken back");
    });
    on.TakeAllBack();
    EXPECT_THAT(takenBack, ElementsAre("line", "late", "lock again", "hand"));
    EXPECT_THAT(on.Names(), ElementsAre());
}

}  // namespace
