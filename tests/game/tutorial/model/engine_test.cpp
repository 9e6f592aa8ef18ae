/*
 * Runs the tutorial engine on lessons written as JSON and checks what it does in reply to
 * messages, taps and passing frames. Teach writes the set files and the list naming them, then
 * makes a Teacher that loads them. Happens and Frame drive it, and the fixture's listeners write
 * what the engine sends into one list in order of arrival. Heard hands that list over and empties
 * it, so an expectation covers just what came since the call before. Progress and unlocked
 * features are checked through StoredSettings keys as well.
 */
#include "engine/device/input.h"
#include "engine/device/stored_settings.h"
#include "game/core/messages/application_messages.h"
#include "game/core/services/time_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/tutorial/model/progress/unlockable_features.h"
#include "game/tutorial/model/tutorial_messages.h"
#include "game/tutorial/model/tutorial_model_types.h"
#include "game/tutorial/model/tutorials_manager.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/input/button_handler.h"
#include "game/ui/panels/panel.h"
#include "tests/game/ui/test_widgets.h"

namespace {

using engine::StoredSettings;
using testing::ElementsAre;
using testing::IsEmpty;

// The lesson list that Teach writes. It offers no data store of its own; the JSON asks for
// StoredSettings by name, and that is where the tests look for saved progress.
class PlainLessons : public TutorialData_QM {
public:
    // The name has to match the "asset" entry in the TutorialData.json that Teach writes.
    static void Describe(engine::TypeBuilder<PlainLessons>& type) { type.Class<TutorialData_QM>("PlainLessons"); }

protected:
    std::unique_ptr<TutorialDataStore> CreateDataStore() override { return nullptr; }
};

// A manager whose questions about the surrounding game have fixed answers, so that lessons run
// without a match or a real HUD. Only hasHUD can change during a test.
class Teacher : public TutorialsManager_QM {
public:
    static void Describe(engine::TypeBuilder<Teacher>& type) { type.Class<TutorialsManager_QM>("Teacher"); }
    bool ShouldRun() const override { return true; }
    using TutorialsManager_QM::Payload_GameplayTutorialHUDTooltip;
    // Read anew at each call of GetHUDIsInstantiated, so a test can switch it between two runs of
    // the same step.
    bool hasHUD = false;

protected:
    bool GetIsInGameplay() const override { return true; }
    bool GetHUDIsInstantiated() const override { return hasHUD; }
    bool GetIsGameplayTest() const override { return false; }
    // IsLastSetComplete depends on this name, so lessons that test it have a set whose m_shortName
    // is "last".
    std::string LastSetName() const override { return "last"; }
    // The text "done" stands for a fulfilled condition; other text, such as "not yet", leaves it
    // open.
    bool IsSetAutocompleteConditionComplete(const TutorialSet& set) const override {
        return set.AutocompleteConditionData() == "done";
    }
};

// Being a MessageTarget lets the fixture register its own methods as listeners.
class TutorialEngine : public WidgetsTest, public QM::MessageTarget {
protected:
    TutorialEngine() {
        // Both registrations come before any Teach, whose JSON names these types as text.
        RegisterTutorialModelTypes();
        engine::TypeRegistry::Add<PlainLessons, Teacher>();
        Messaging::AddListener(Messages::OnTutorialAdvance, this, &TutorialEngine::OnTutorialAdvance);
        Messaging::AddListener(Messages::OnTutorialSetComplete, this, &TutorialEngine::OnTutorialSetComplete);
        // Carries the text of a step's m_completionFiresEvent, such as "bravo".
        Messaging::AddListener(Messages::OnTutorialDrivenEvent, this, &TutorialEngine::Note);
        // "Say" is no message of the engine but one the lessons below name in their
        // DispatchMessage payloads. These listeners note just the text that comes along, so the
        // list doesn't tell which of the three messages brought it.
        for (const char* const told : {"Say", "OnRequestShowHUDTooltip", "OnRequestHideHUDTooltip"})
            Messaging::AddListener(told, this, &TutorialEngine::Note);
    }
    // Each is the inside of a set: name, conditions, steps.
    Teacher& Teach(const std::vector<std::string>& sets) {
        std::string names;
        // The index serves as file name and as save ID. The second set becomes
        // resources/lessons/1.json with m_saveID 1, so steps must give the same number as m_setID,
        // and conditions refer to it as "resources/lessons/1".
        for (std::size_t i = 0; i < sets.size(); ++i) {
            const std::string id = std::to_string(i);
            Write("resources/lessons/" + id + ".json",
                  R"({"asset": "TutorialSetData", "Set": {"m_saveID": )" + id + ", " + sets[i] + "}}");
            // Puts a comma before each name but the first, and leaves out the .json ending: two
            // sets give "resources/lessons/0", "resources/lessons/1".
            names += (i ? R"(, "resources/lessons/)" : R"("resources/lessons/)") + id + '"';
        }
        // The files have to be in place before the Teacher is made from them.
        Write("resources/TutorialData.json",
              R"({"asset": "PlainLessons", "m_dataStoreToUse": "StoredSettings", "m_tutorialSetDataObjects": [)" +
                  names + "]}");
        Teacher& teacher = MakeWith<Teacher>(R"({"class": "Teacher"})");
        QM::TimeManager::CreateInstance();
        Frame();
        return teacher;
    }
    static void Frame(double seconds = 0.1) { engine::Loop::RunFrame(seconds); }
    // The same message starts steps with the trigger MessageSentToTutorials and ends those with
    // the completion TutorialMessage, so one word can do both at once, as "Tapped" does below.
    static void Happens(const std::string& what) { Messaging::Dispatch(Messages::OnRequestTriggerTutorial, what); }
    // The exchange leaves an empty list behind; what a test doesn't fetch turns up in its next
    // call.
    std::vector<std::string> Heard() { return std::exchange(m_heard, {}); }

private:
    void Note(const std::string& text) { m_heard.push_back(text); }
    void OnTutorialAdvance(int set) { m_heard.push_back("advance " + std::to_string(set)); }
    // Takes the name at once, so the list keeps no pointer into the lessons.
    void OnTutorialSetComplete(const TutorialSet* set) { m_heard.push_back(set->ShortName() + " complete"); }

    std::vector<std::string> m_heard;
};

// Set 0 opens set 1 and set 2, and set 1 is open only while set 2 is incomplete. Steps with the
// trigger Auto follow without a message of their own: "Played" ends the first step, and the second
// says "fight" and ends at once though it names no completion.
TEST_F(TutorialEngine, LeadsThroughThreeSetsByMessagesAlone) {
    Teacher& teacher = Teach({
        R"("m_shortName": "battle", "m_unlockKeys": [8], "m_steps": [
            {"m_setID": 0, "m_trigger": "MessageSentToTutorials", "m_triggerData": ["Start"], "m_payload": "DispatchMessage",
             "m_payloadData": ["Say", "drag"], "m_completion": "TutorialMessage", "m_completionData": ["Played"]},
            {"m_setID": 0, "m_trigger": "Auto", "m_payload": "DispatchMessage", "m_payloadData": ["Say", "fight"]},
            {"m_setID": 0, "m_trigger": "MessageSentToTutorials", "m_triggerData": ["Won"], "m_completion": "Auto",
             "m_completionFiresEvent": "bravo"}])",
        R"("m_shortName": "home", "m_unlockCondition": {"m_requiredSets": ["resources/lessons/0"], "m_requiredIncompleteSets": ["resources/lessons/2"]},
            "m_steps": [{"m_setID": 1, "m_trigger": "Auto", "m_payload": "DispatchMessage", "m_payloadData": ["Say", "tap"],
             "m_completion": "TutorialMessage", "m_completionData": ["Tapped"]}])",
        R"("m_shortName": "last", "m_unlockCondition": {"m_requiredSets": ["resources/lessons/0"]}, "m_steps": [
            {"m_setID": 2, "m_trigger": "MessageSentToTutorials", "m_triggerData": ["Tapped"], "m_completion": "Auto"}])",
    });
    EXPECT_EQ(teacher.EarliestIncompleteSet(), "battle");
    // The step that waits for "Played" hasn't begun, so the word is lost and isn't kept for later.
    Happens("Played");
    EXPECT_THAT(Heard(), IsEmpty());
    Happens("Start");
    Happens("Start");  // it is in progress
    EXPECT_THAT(Heard(), ElementsAre("drag"));
    Happens("Played");
    EXPECT_THAT(Heard(), ElementsAre("advance 0", "fight", "advance 0"));

    // The last step fires its event before the set counts as complete. That completion opens
    // "home", whose Auto step says "tap" within the same dispatch, with no frame in between.
    Happens("Won");
    EXPECT_THAT(Heard(), ElementsAre("bravo", "battle complete", "advance 0", "tap"));
    EXPECT_TRUE(StoredSettings::Has("tut.0"));
    // Comes from m_unlockKeys [8] of the completed set.
    EXPECT_TRUE(UnlockableFeatures::IsFeatureUnlocked(UnlockableFeatures::Features::FTUE_Legacy_8));

    // Both hear it; the last begins first, and shuts "home", which ends all the same.
    EXPECT_FALSE(teacher.IsLastSetComplete());
    Happens("Tapped");
    EXPECT_THAT(Heard(), ElementsAre("last complete", "advance 2", "home complete", "advance 1"));
    EXPECT_TRUE(teacher.IsLastSetComplete());
    EXPECT_EQ(teacher.EarliestIncompleteSet(), "");
}

// Runs one step twice for each kind of completion. The first run is cut off and its awaited event
// comes too late; the second must wait for an event of its own.
TEST_F(TutorialEngine, EachCompletionEndsItsStepOnceAndNotThatOfALaterRun) {
    struct Case {
        const char* completion;
        // The first must leave the step in progress, the second must end it.
        std::function<void()> wrong, right;
    };
    // A frame follows both halves of the tap, so that press and release fall into different
    // frames.
    const auto tap = [] {
        engine::InputSource::Press(engine::MouseButton::Left);
        Frame();
        engine::InputSource::Release(engine::MouseButton::Left);
        Frame();
    };
    // There is no real button, so the handler is null and the id alone has to decide.
    const auto press = [](const char* id) {
        Messaging::Dispatch(Messages::OnButtonClicked_NonConsumed, std::string(id),
                            static_cast<ButtonHandler*>(nullptr));
    };
    // The completion text is pasted into the JSON right after "m_completion":, so it can bring its
    // m_completionData along. Messages are compared by case, "done" against "Done". PressUIButton
    // without data takes any id. The timer of 2.5 s is still open after 2.4 s and over after 0.2 s
    // more, 2.6 s in all.
    const Case cases[] = {
        {R"("DismissAnyDialog")", [] { Happens("closed"); },
         [] { Messaging::Dispatch(Messages::OnDialogClosed, nullptr); }},
        {R"("TapAnywhere")", [] { Frame(); }, tap},
        {R"("PressUIButton", "m_completionData": ["play"])", [&] { press("stop"); }, [&] { press("play"); }},
        {R"("PressUIButton")", [] { Frame(); }, [&] { press("any"); }},
        {R"("TutorialMessage", "m_completionData": ["Done"])", [] { Happens("done"); }, [] { Happens("Done"); }},
        {R"("FE_PanelClosed", "m_completionData": ["shop"])",
         [] { Messaging::Dispatch(Messages::OnFEPanelClosed, "deck"); },
         [] { Messaging::Dispatch(Messages::OnFEPanelClosed, "shop"); }},
        {R"("PressC")", [] { Frame(); }, [] { static_cast<Teacher&>(*Teacher::Instance()).Debug_PressC(); }},
        {R"("WaitForTimer", "m_completionData": ["2.5"])", [] { Frame(2.4); }, [] { Frame(0.2); }},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.completion);
        // The bare second step keeps the set incomplete when the first one ends; otherwise a
        // "complete" entry would join the single "advance 0" expected below.
        Teacher& teacher = Teach({std::string(R"("m_steps": [{"m_setID": 0, "m_trigger": "MessageSentToTutorials",
            "m_triggerData": ["Begin"], "m_completion": )") +
                                  each.completion + R"(}, {"m_setID": 0}])"});
        TutorialSet& set = *teacher.Data()->TutorialSets().front();
        Happens("Begin");
        each.wrong();
        EXPECT_TRUE(set.Steps()[0].IsStepInProgress());
        set.SetInternalIsComplete(false);  // cut off: what it waited for means nothing now
        each.right();
        EXPECT_FALSE(set.Steps()[0].IsStepComplete());
        // For the timer this has to start the count again: the 2.6 s of the first run must not end
        // the second.
        Happens("Begin");
        each.wrong();
        EXPECT_FALSE(set.Steps()[0].IsStepComplete());
        each.right();
        EXPECT_TRUE(set.Steps()[0].IsStepComplete());
        EXPECT_THAT(Heard(), ElementsAre("advance 0"));
        // The next case makes another Teacher, which is reached through Instance() too, so the old
        // one has to be gone by then.
        engine::DestroyNow(&teacher.sceneObject());
    }
}

TEST_F(TutorialEngine, WhatAStepRestrictsIsFreeAgainWhenItsSetIsCutOff) {
    Teacher& teacher =
        Teach({R"("m_steps": [{"m_setID": 0, "m_trigger": "MessageSentToTutorials", "m_triggerData": ["Begin"],
        "m_payload": "GameplayTutorial_Dialog", "m_payloadData": ["DLG_FTUE", "yes"]}])"});
    // Makes a new button for each question, so the answer comes from the restriction in force now
    // and not from a state the button kept.
    const auto isPlayAllowed = [] {
        ButtonHandler& button = engine::SceneObject::New().AddComponent<ButtonHandler>();
        return button.IsButtonInteractionAllowed("play");
    };
    // The cut-off comes first: it leaves the set incomplete, so "Begin" can start the same step
    // again for the tap.
    for (const bool isCutOff : {true, false}) {
        Happens("Begin");
        // Three frames, 0.5 s in all, let the dialog come up and take hold of buttons and time.
        Frame(0.3);
        Frame();
        Frame();
        EXPECT_FALSE(isPlayAllowed());
        EXPECT_EQ(QM::TimeManager::timeScale(), 0);
        if (isCutOff) {
            teacher.Data()->TutorialSets().front()->SetInternalIsComplete(false);
        } else {
            engine::InputSource::Press(engine::MouseButton::Left);
        }
        // Another five frames leave room for the dialog to go before buttons and time are checked.
        for (int frame = 0; frame < 5; ++frame) Frame();
        EXPECT_TRUE(isPlayAllowed());
        EXPECT_EQ(QM::TimeManager::timeScale(), 1);
        // Both ways free the game, but only the tap counts the lesson as learnt.
        EXPECT_EQ(teacher.Data()->TutorialSets().front()->IsComplete(), !isCutOff);
    }
}

// For a game that shows them in its battles.
TEST_F(TutorialEngine, TheGameStandsStillUntilAPopupIsGone) {
    const auto answer = [] { UIDialogManager::Instance()->NextDialog()->CloseNow("button0"); };
    // Ends the popup without an answer; the pause must go, yet the step must not count as done.
    const auto reload = [] { Messaging::Dispatch(Messages::OnReloadGame); };
    const struct {
        const char* completion;
        std::function<void()> end;
        // With "Auto" the step is complete while the popup still stands, so the pause hangs on the
        // popup and not on the step. With "Default" it is the answer that completes the step.
        bool isCompleteBefore, isCompleteAfterwards;
    } cases[] = {{"Default", answer, false, true}, {"Auto", answer, true, true}, {"Default", reload, false, false}};
    Write("resources/Dialogs/Hint.json", R"({"asset": "DialogDefinitionAsset_Info", "Definition": {}})");
    for (const auto& each : cases) {
        Teacher& teacher = Teach({std::string(R"("m_steps": [{"m_setID": 0, "m_trigger": "MessageSentToTutorials",
            "m_triggerData": ["Begin"], "m_payload": "SimpleTutorialPopup", "m_payloadLinkedObject":
            "resources/Dialogs/Hint", "m_completion": ")") +
                                  each.completion + R"("}, {"m_setID": 0}])"});
        const TutorialStep& step = teacher.Data()->TutorialSets().front()->Steps().front();
        Happens("Begin");
        EXPECT_TRUE(QM::TimeManager::Instance()->IsSetPaused()) << each.completion;
        EXPECT_EQ(step.IsStepComplete(), each.isCompleteBefore);
        each.end();
        EXPECT_FALSE(QM::TimeManager::Instance()->IsSetPaused()) << each.completion;
        EXPECT_EQ(step.IsStepComplete(), each.isCompleteAfterwards);
        engine::DestroyNow(&teacher.sceneObject());
    }
}

// For a game whose HUD has such tooltips.
TEST_F(TutorialEngine, ATooltipOfTheHUDStaysUntilTheNextTap) {
    Teacher& teacher = Teach({R"("m_steps": [{"m_setID": 0, "m_trigger": "Debug_PressZ"}, {"m_setID": 0}])"});
    TutorialStep& step = teacher.Data()->TutorialSets().front()->Steps().front();
    // The same tap ends the step only if there is a HUD to show the tooltip. Without one the step
    // stays open.
    for (const bool hasHUD : {false, true}) {
        teacher.hasHUD = hasHUD;
        // Sets the step back, so that each round begins with one that hasn't run.
        teacher.Data()->TutorialSets().front()->SetInternalIsComplete(false);
        teacher.Debug_PressZ();
        // Called directly, since the JSON gives this step no payload. The using-declaration in
        // Teacher makes it reachable from here.
        teacher.Payload_GameplayTutorialHUDTooltip(step, "power");
        engine::InputSource::Press(engine::MouseButton::Left);
        Frame();
        engine::InputSource::Release(engine::MouseButton::Left);
        Frame();
        EXPECT_EQ(step.IsStepComplete(), hasHUD);
    }
    // Fetched once after both rounds, so it holds what the two of them sent together.
    EXPECT_THAT(Heard(), ElementsAre("power", "power", "advance 0"));
}

// Checks each condition twice, before any set is complete and after the first one is.
TEST_F(TutorialEngine, UnlocksSetsByWhatIsLearnt) {
    struct Case {
        const char* condition;
        bool isUnlocked, isUnlockedAfterTheFirst;
    };
    // Without a match mode all required sets are needed, so one of two isn't enough; with "Any" it
    // is. An empty list is met by default but never under "Any", as there is none that could be
    // complete. m_debugUnlock outweighs a condition that fails.
    const Case cases[] = {
        {R"({})", true, true},
        {R"({"m_requiredSets": ["resources/lessons/0", "resources/lessons/1"]})", false, false},
        {R"({"m_requiredSets": ["resources/lessons/0", "resources/lessons/1"], "m_requiredSetMatchMode": "Any"})",
         false, true},
        {R"({"m_requiredSetMatchMode": "Any"})", false, false},
        {R"({"m_requiredIncompleteSets": ["resources/lessons/0"]})", true, false},
        {R"({"m_debugUnlock": true, "m_requiredIncompleteSets": ["resources/lessons/0"]})", true, true},
    };
    // These two take the indices 0 and 1 that the conditions refer to, so case i is the set at i +
    // 2.
    std::vector<std::string> sets{R"("m_shortName": "first")", R"("m_shortName": "second")"};
    for (const Case& each : cases) sets.push_back(std::string(R"("m_unlockCondition": )") + each.condition);
    Teacher& teacher = Teach(sets);
    const std::vector<TutorialSet*> taught = teacher.Data()->TutorialSets();
    for (std::size_t i = 0; i < std::size(cases); ++i)
        EXPECT_EQ(taught[i + 2]->IsUnlocked(), cases[i].isUnlocked) << cases[i].condition;
    // The second set stays open, which is what tells "Any" from the default here.
    taught[0]->MarkComplete(false);
    for (std::size_t i = 0; i < std::size(cases); ++i)
        EXPECT_EQ(taught[i + 2]->IsUnlocked(), cases[i].isUnlockedAfterTheFirst) << cases[i].condition;
}

TEST_F(TutorialEngine, TellsHowFarThePlayerIs) {
    // Has to be stored before Teach, which loads the progress.
    StoredSettings::SetInt("tut.0", 0);  // that the key is there is enough
    const std::string steps =
        R"("m_steps": [{"m_name": "a", "m_setID": 1}, {"m_name": "b", "m_setID": 1}, {"m_name": "c", "m_setID": 1}])";
    Teacher& teacher =
        Teach({R"("m_shortName": "first")", R"("m_shortName": "second", )" + steps, R"("m_shortName": "last")"});
    EXPECT_TRUE(teacher.IsTutorialSetComplete_byName("first"));
    EXPECT_FALSE(teacher.IsTutorialSetComplete_bySaveID("1"));
    EXPECT_EQ(teacher.GetSetIDFromShortName("last"), 2);
    EXPECT_EQ(teacher.GetSetIDFromShortName("none"), -1);
    EXPECT_EQ(teacher.GetEarliestIncompleteSet()->ShortName(), "second");
    EXPECT_EQ(teacher.GetTutorialCompletionStatus().lastStepCompletedName, "Doing 1st step of set #1");

    // The status counts steps from one: with the steps at 0 and 1 done it answers 2, and the name
    // is that of the step at index 1, "b".
    for (const std::size_t done : {0, 1}) teacher.Data()->TutorialSets()[1]->Steps()[done].MarkStepComplete(false);
    const auto status = teacher.GetTutorialCompletionStatus();
    EXPECT_FALSE(status.allComplete);
    EXPECT_EQ(status.lastSetCompleted, 1);
    EXPECT_EQ(status.lastStepCompleted, 2);
    EXPECT_EQ(status.lastStepCompletedName, "b");
    teacher.Debug_CompleteTutorials();
    EXPECT_TRUE(teacher.GetTutorialCompletionStatus().allComplete);

    // Clears what is stored but not the sets in memory, which stay complete until the reload reads
    // the emptied store.
    teacher.Debug_ResetTutorialsData();
    EXPECT_TRUE(teacher.IsLastSetComplete());  // until it is loaded again
    teacher.ReloadTutorialData();
    EXPECT_FALSE(teacher.IsTutorialSetComplete_byName("first"));
}

// A set needs both a fulfilled condition and an open lock. "open" lacks the first; "shut" waits
// for set 1, which stays incomplete. For "first" the completion is told before the advance of each
// of its two steps.
TEST_F(TutorialEngine, ASetWhoseDeedIsDoneCompletesByItself) {
    Teacher& teacher = Teach(
        {R"("m_shortName": "first", "m_autocompleteConditionData": "done", "m_steps": [{"m_setID": 0}, {"m_setID": 0}])",
         R"("m_shortName": "open", "m_autocompleteConditionData": "not yet")",
         R"("m_shortName": "shut", "m_autocompleteConditionData": "done",
                                 "m_unlockCondition": {"m_requiredSets": ["resources/lessons/1"]})"});
    teacher.CheckSetsForAutocompleteConditions();
    EXPECT_THAT(Heard(), ElementsAre("first complete", "advance 0", "advance 0"));
}

TEST_F(TutorialEngine, FeaturesAreRememberedByTheirNumbers) {
    // A local type without a name, so decltype has to supply it for the method pointer below.
    struct : QM::MessageTarget {
        void Count() { ++changes; }
        int changes = 0;
    } listener;
    Messaging::AddListener(Messages::OnUnlockedFeaturesChanged, &listener, &decltype(listener)::Count);
    // Four calls but two changes: 8 and 6 are new, while the second 8 and the 0 alter nothing.
    for (const int feature : {8, 8, 0, 6}) UnlockableFeatures::UnlockFeature(feature);
    EXPECT_EQ(listener.changes, 2);
    EXPECT_TRUE(StoredSettings::Has("tut.u_f6"));
    // Here the stored value counts, unlike with the key of a set: 0 leaves feature 3 locked and 1
    // unlocks feature 4.
    StoredSettings::SetInt("tut.u_f3", 0);
    StoredSettings::SetInt("tut.u_f4", 1);
    // The second load finds nothing new and must not send the message again, so the count rises by
    // one only.
    for (int times = 0; times < 2; ++times) UnlockableFeatures::LoadUnlockedFeaturesFromPrefs();
    EXPECT_EQ(listener.changes, 3);
    EXPECT_FALSE(UnlockableFeatures::IsFeatureUnlocked(UnlockableFeatures::Features::FTUE_Legacy_3));
    EXPECT_TRUE(UnlockableFeatures::IsFeatureUnlocked(UnlockableFeatures::Features::FTUE_Legacy_4));
    UnlockableFeatures::ClearSaveGame();
    EXPECT_FALSE(StoredSettings::Has("tut.u_f8"));
    EXPECT_FALSE(UnlockableFeatures::IsFeatureUnlocked(UnlockableFeatures::Features::FTUE_Legacy_8));
}

}  // namespace
