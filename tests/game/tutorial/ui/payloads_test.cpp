#include "engine/content/asset_bundle.h"
#include "game/battleview/hand/action_bar.h"
#include "game/battleview/hand/bonus_card_sequence.h"
#include "game/battleview/hand/resource_bar.h"
#include "game/client/game_types.h"
#include "game/frontend/deck/deck_screen.h"
#include "game/frontend/pages/carousel_screen.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_controller.h"
#include "game/match/flow/match_messages.h"
#include "game/meta/chests/opening/chest_messages.h"
#include "game/meta/store/model/store_messages.h"
#include "game/tutorial/model/tutorial_messages.h"
#include "game/tutorial/ui/engine/lessons_check.h"
#include "game/tutorial/ui/engine/tutorials_manager.h"
#include "game/tutorial/ui/lessons/event_dispatcher.h"
#include "game/tutorial/ui/looks/button_highlight.h"
#include "game/tutorial/ui/looks/dimmed_page.h"
#include "game/units/health/lockstep_attackable.h"
#include "services/analytics.h"
#include "tests/game/tutorial/ui/learner.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Runs single payloads and completions in the real client, and hears what they tell.
class SingleSteps : public Learner, public QM::MessageTarget {
protected:
    struct Opened : TutorialsManager {
        using TutorialsManager::InvokeTutorialStepPayload;
        using TutorialsManager::SetupTutorialStepCompletionListener;
    };
    static TutorialsManager& Manager() { return dynamic_cast<TutorialsManager&>(Lessons()); }

    // The fields of a step, such as "m_payload": "PauseGame". It is in progress when this returns.
    TutorialStep& Begin(const std::string& fields) {
        const std::string name = "step" + std::to_string(++m_made);
        engine::AssetBundle::Open(
            name, {{"resources/" + name + ".json",
                    R"({"asset": "TutorialSetData", "Set": {"m_saveID": 99, "m_steps": [{)" + fields + "}, {}]}}"}});
        TutorialSet& set = engine::Resources::Load<TutorialSetData>(name)->Set;
        set.Init(*Lessons().Data());
        set.Steps().front().MarkInProgress();
        return set.Steps().front();
    }
    TutorialStep& Pay(const std::string& kind, const std::string& data) {
        TutorialStep& step = Begin(R"("m_payload": ")" + kind + R"(", "m_payloadData": [)" + data + "]");
        (Manager().*&Opened::InvokeTutorialStepPayload)(step);
        return step;
    }
    TutorialStep& Arm(const std::string& kind, const std::string& data) {
        TutorialStep& step = Begin(R"("m_completion": ")" + kind + R"(", "m_completionData": [)" + data + "]");
        (Manager().*&Opened::SetupTutorialStepCompletionListener)(step);
        return step;
    }

    struct Case {
        const char* kind;
        const char* data;
        std::string told;               // while it is on
        std::string toldAfterCut = {};  // when the set is cut off
        bool completes = true;
        std::function<bool()> holds = {};  // while it is on, and not afterwards
    };
    void Check(const std::vector<Case>& cases) {
        for (const Case& each : cases) {
            SCOPED_TRACE(std::string(each.kind) + " " + each.data);
            m_told.clear();
            TutorialStep& step = Pay(each.kind, each.data);
            EXPECT_EQ(Told(), each.told);
            EXPECT_EQ(step.IsStepComplete(), each.completes);
            EXPECT_TRUE(!each.holds || each.holds());
            step.ContainingSet().SetInternalIsComplete(false);
            EXPECT_EQ(Told(), each.toldAfterCut);
            EXPECT_FALSE(each.holds && each.holds());
        }
    }

    void Hear() {
        m_listening.To(Messages::OnFTUE_LockInputToCardSlots, this, &SingleSteps::OnLockSlots);
        m_listening.To(Messages::OnFTUE_LockInputToUnit, this, &SingleSteps::OnLockUnit);
        m_listening.To(Messages::OnFTUE_UnlockInputToCardSlots, this, &SingleSteps::OnUnlock);
        m_listening.To(Messages::OnRequestExtraPower, this, &SingleSteps::OnPower);
        m_listening.To(Messages::OnRequestEnergyBarFTUEAnimation, this, &SingleSteps::OnBar);
        m_listening.To(Messages::OnOverrideHealthBarVisibility, this, &SingleSteps::OnHealth);
        m_listening.To(Messages::OnMatchConfigChanged, this, &SingleSteps::OnConfig);
        m_listening.To(Messages::OnFTUE_VictoryPointExtraHighlighting, this, &SingleSteps::OnPoint);
        m_listening.To(Messages::OnFTUE_ShowTooltip_Large, this, &SingleSteps::OnLine);
        m_listening.To(Messages::OnFTUE_HideTooltip_Large, this, &SingleSteps::OnNoLine);
        m_listening.To(Messages::OnFTUE_HideHomeScreenGachaPanel, this, &SingleSteps::OnHideComets);
        m_listening.To(Messages::OnFTUE_ShowHomeScreenGachaPanel, this, &SingleSteps::OnShowComets);
        m_listening.To(Messages::OnFTUE_LockStoreToTile, this, &SingleSteps::OnLockStore);
        m_listening.To(Messages::OnFTUE_UnlockStoreTiles, this, &SingleSteps::OnUnlockStore);
        m_listening.To(Messages::OnFTUE_ScrollStoreToRow, this, &SingleSteps::OnScrollStore);
        m_listening.To(Messages::OnFECarouselBecomesSettled, this, &SingleSteps::OnSettled);
        m_listening.To(Messages::OnTutorial_PlayerUnitWasKilled, this, &SingleSteps::OnKilled);
    }
    std::string Told() { return std::exchange(m_told, {}); }

private:
    void Tell(const std::string& what) { m_told += (m_told.empty() ? "" : ", ") + what; }
    void OnLockSlots(int a, int b, int c) {
        Tell("lock " + std::to_string(a) + " " + std::to_string(b) + " " + std::to_string(c));
    }
    void OnLockUnit(const std::string& unit) { Tell("lock " + unit); }
    void OnUnlock() { Tell("unlock"); }
    void OnPower() { Tell("power"); }
    void OnBar(bool on) { Tell(on ? "bar" : "no bar"); }
    void OnHealth(bool on) { Tell(on ? "health" : "no health"); }
    void OnConfig() { Tell("config"); }
    void OnPoint(bool on) { Tell(on ? "point" : "no point"); }
    void OnLine(const std::string& text) { Tell("say " + text); }
    void OnNoLine() { Tell("say nothing"); }
    void OnHideComets() { Tell("hide comets"); }
    void OnShowComets() { Tell("show comets"); }
    void OnLockStore(const std::string& list, const std::string& tile) { Tell("lock " + list + " " + tile); }
    void OnUnlockStore(const std::string& list) { Tell("unlock " + list); }
    void OnScrollStore(const StoreScrollPayload& to) { Tell(to.SectionId + " " + std::to_string(to.RowIndex)); }

    void OnSettled(const std::string& page) { Tell("at " + page); }
    void OnKilled(const std::string& type) { Tell("lost a " + type); }

    QM::Listening m_listening;
    std::string m_told;
    int m_made = 0;
};

TEST_F(SingleSteps, InABattleDoWhatTheySayUntilTheyAreCutOff) {
    AwaitBattle();
    Set("battle_FTUE_0").SetInternalIsComplete(false);
    Hear();
    GameManager& match = *GameManager::Instance();
    const auto config = [&](auto field) { return [&match, field] { return match.MatchConfig().*field; }; };
    using Config = MatchConfiguration;
    Check({
        {"LockInputToCardSlots", R"("0", "", "x")", "lock 0 -1 -1", "unlock"},
        {"UnlockInputToCardSlots", "", "unlock"},
        {"LockInputToUnit", R"("uFootman")", "lock uFootman", "unlock"},
        {"FTUEDoublePower", "", "power"},
        {"ToggleEnergyBarAnimation", R"(" TRUE ")", "bar", "no bar"},
        {"ToggleEnergyBarAnimation", R"("on")", "no bar"},
        {"OverrideGeneralHealthbarVisibility", R"("true")", "health", "", false},
        {"OverrideGeneralHealthbarVisibility", R"("false")", "no health", "health", false},
        {"SetVictoryPointHighlighting", R"("true")", "point", "", false},
        {"TriggerBattleProgressWidget", "", ""},
        {"CompleteBattleProgressWidget", "", ""},
        {"ChangeMatchConfig", R"("deckEnabled", "false")", ""},
        {"ChangeMatchConfig", R"("DeckEnabled", "perhaps")", "", "", false},
        {"PauseGame", R"("true")", "", "", false, [&] { return match.IsFrozen(); }},
        {"ActivateAIProfile", R"("false")", "", "", false, [&] { return !match.EnableAI(); }},
        {"SetPlacementTerritory", R"("1")", "", "", true,
         [&] { return match.GetLocalPlayer()->FTUEPlacementTerritory() != nullptr; }},
        {"SetPlacementTerritory", R"("one")", "", "", true},
        {"ClearPlacementTerritory", "", ""},
        {"SetPlacementConstraintWaypoint", R"("first summon")", "", "", true,
         [&] { return match.CurrentPlacementConstraintPosition().has_value(); }},
        {"SetPlacementConstraintWaypoint", R"("nowhere")", ""},
        {"ClearPlacementConstraintWaypoint", "", ""},
        {"AdvanceLocalPlayerTerritory", "", "", "", false},
        {"SetLocalPlayerTerritory", R"("0")", "", "", false},
        {"RemoveUnitFromMatchDeck", "", "", "", false},
        {"RemoveUnitFromMatchDeck", R"("hCrusher")", ""},
        {"DisableInputUI", "", "", "", true, PointerInputModule_QM::IsBlockingAllInput},
        {"RestoreInputUI", "", ""},
        {"TriggerActionHighlighting", R"("nothing")", ""},
        {"EnableRiftdoorZoom", "", "", "", false},
        {"DisableRiftdoorZoom", "", "", "", false},
        {"GoToDailyRewardScreen", "", "", "", false},
        {"SetupMatchDeckOrder", R"("uArcher,,uLancer")", "", "", false},
    });
    Messaging::Dispatch(Messages::OnUnitKilledByOpponent, match.GetLocalPlayer()->GetGeneralUnit()->Ref());
    Messaging::Dispatch(Messages::OnUnitKilledByOpponent, match.GetRemotePlayer()->GetGeneralUnit()->Ref());
    EXPECT_EQ(Told(), "lost a General");
    EXPECT_THAT(Manager().CustomDeckOrder(), IsEmpty());
    Pay("SetupMatchDeckOrder", R"("uLancer, uDrake")");
    EXPECT_THAT(Manager().TakeCustomDeckOrder(),
                ElementsAre("uLancer", "uDrake", "uFootman", "uArcher", "hCrusher", "sFrost", "sWave"));

    const std::pair<const char*, bool Config::*> switches[] = {
        {"IsFtueMatch", &Config::m_isFtueMatch},
        {"DeckEnabled", &Config::m_deckEnabled},
        {"GeneralAbilityEnabled", &Config::m_generalAbilityEnabled},
        {"ScoreBarEnabled", &Config::m_scoreBarEnabled},
        {"CapturePointsEnabled", &Config::m_capturePointsEnabled},
        {"GeneralAbilityTimersEnabled", &Config::m_generalAbilityTimersEnabled}};
    for (const auto& [name, field] : switches) {
        const bool before = config(field)();
        Pay("ChangeMatchConfig", '"' + std::string(name) + R"(", ")" + (before ? "false" : "true") + '"');
        EXPECT_NE(config(field)(), before) << name;
    }
    Pay("ChangeMatchConfig", R"("ResourceGainEnabled", "false")");
    EXPECT_FALSE(match.ResourceGainEnabled());
}

TEST_F(SingleSteps, ASpeechHoldsTheBattleUntilItIsReadItself) {
    AwaitBattle();
    Set("battle_FTUE_0").SetInternalIsComplete(false);
    Wait(5);  // it never comes close upon another dialog
    const DialogInstancePtr other = FTUE_EventDispatcher::ShowDialog("FTUE_Roar");
    const TutorialStep& reminder = Pay("TriggerPlayCardsReminderTutorial", R"("FTUE_PlayCards", "0")");
    const auto isFrozen = [] { return GameManager::Instance()->IsFrozen(); };
    Await("the speech", isFrozen);
    other->CloseNow("");
    Wait(0.5);
    EXPECT_TRUE(isFrozen());
    EXPECT_EQ(DialogName(), "DLG_FTUE");
    UIDialogManager::Instance()->CompleteCurrentDialog("");
    Wait(0.1);
    EXPECT_FALSE(isFrozen());
    EXPECT_TRUE(reminder.IsStepComplete());

    int answers = 0;
    EXPECT_FALSE(FTUE_EventDispatcher::ShowDialog("", [&](const DialogChoice& choice) { answers += !choice; }));
    EXPECT_EQ(answers, 1);
}

TEST_F(SingleSteps, ALostBattleIsTalkedOverAndItsLessonBeginsAnew) {
    AwaitBattle();
    Set("battle_FTUE_0").SetInternalIsComplete(false);
    const TutorialStep& lesson = Pay("TriggerRetryBattleIfDefeated", R"("", "FTUE_Tower")");
    GameManager::Instance()->GetMatchController()->EndMatch(false, "3");
    Await("the speech", [] { return DialogName() == "DLG_FTUE"; });
    EXPECT_TRUE(lesson.IsStepInProgress());
    UIDialogManager::Instance()->CompleteCurrentDialog("");
    Wait(0.1);
    EXPECT_FALSE(lesson.IsStepInProgress() || lesson.IsStepComplete());
}

TEST_F(SingleSteps, AtHomeDoWhatTheySayUntilTheyAreCutOff) {
    changeServerSettings = {};
    EnterFrontEnd();
    Hear();
    Check({
        {"ShowLargeTooltip", R"("STR_OK")", "say STR_OK", "say nothing"},
        {"HideLargeTooltip", "", "say nothing"},
        {"HideHomeScreenGachaPanel", "", "hide comets", "show comets"},
        {"ShowHomeScreenGachaPanel", "", "show comets"},
        {"LockJaggedListToTile", R"("store", "gold")", "lock store gold", "unlock store", false},
        {"UnlockJaggedList", R"("store")", "unlock store", "", false},
        {"ScrollStore", R"("comets", "2")", "comets 2"},
        {"ScrollStore", R"("comets", "top")", "comets -1"},
        {"LockFrontEndCarousel", "", ""},
        {"UnlockFrontEndCarousel", "", ""},
        {"LockFrontEndScreen", R"("DeckScreen")", "", "", true,
         [] { return CorvaneCarouselScreen::GetScreen("DeckScreen")->IsDisabled(); }},
        {"LockFrontEndScreen", R"("Nowhere")", ""},
        {"UnlockFrontEndScreen", R"("DeckScreen")", ""},
        {"DisableEnterBattle", "", ""},
        {"EnableEnterBattle", "", ""},
        {"EnableUnitDetailsScreen", R"("false")", "", "", true, DeckScreen::BlockUnitDetails},
        {"EnableUnitDetailsScreen", R"("no")", ""},
        {"EnqueueDialog", R"("Anything")", "", "", false},
        {"CompleteSetIfUnitOwned", R"("uNobody")", ""},
        {"RequestNotificationsPermission", "", ""},
        {"TriggerReplaceUnitTutorial", R"("uSquad", "sWave")", "", "", false},
        {"TriggerAddUnitTutorial", R"("7")", ""},
        {"TriggerUpgradeUnitLevelTutorial", R"("uFootman", "1")", ""},
        {"TriggerCometRushTutorial", R"("Nothing")", ""},
        {"WaitForVictoryChestAnimation", R"("3")", ""},
        {"TriggerGestureAnimation", R"("Juggle")", "", "", false},
        {"AutoEquipNewCards", R"("uFootman")", ""},
    });
    Manager().SetCometRushed(true);
    EXPECT_TRUE(Pay("OptionalCometOpening", R"("Nothing")").IsStepComplete());
    EXPECT_FALSE(Pay("OptionalCometOpening", R"("Nothing")").IsStepComplete());
    EXPECT_TRUE(Pay("WaitForRewardRevealConclusion", "").IsStepComplete()) << "it is over";
    Tap("DeckNavButton");
    Wait(0.1);
    TutorialStep& reveal = Pay("WaitForRewardRevealConclusion", "");
    Messaging::Dispatch(Messages::OnResultsDisplayOnHomeScreen, true);
    Wait(0.5);
    EXPECT_FALSE(reveal.IsStepComplete());
    Messaging::Dispatch(Messages::OnResultsDisplayOnHomeScreen, false);
    Wait(0.5);
    EXPECT_TRUE(reveal.IsStepComplete());

    GoHome();
    Told();
    Tap("DeckNavButton");
    Wait(2);
    EXPECT_EQ(Told(), "at DeckScreen");
}

TEST_F(SingleSteps, AtHomeWaitForWhatTheyShow) {
    changeServerSettings = {};
    EnterFrontEnd();
    Wait(1);
    const TutorialStep& pulse = Pay("HighlightButtonPulse", R"("Tab_DeckScreen", "true")");
    Wait(0.5);
    Step("A pulse");
    const auto widthOf = [](const engine::SceneObject& object) {
        return engine::RectTransform::Of(object)->GetRect().width;
    };
    ASSERT_TRUE(Find("FTUE_HighlightPulse/Ring"));
    EXPECT_NEAR(widthOf(*Find("FTUE_HighlightPulse/Ring")), widthOf(UITag::Find("Tab_DeckScreen")->sceneObject()), 40);
    Tap("DeckNavButton");
    EXPECT_TRUE(pulse.IsStepComplete());
    Wait(1);
    EXPECT_FALSE(Find("FTUE_HighlightPulse") || PointerInputModule_QM::IsInputRestricted());

    TutorialStep& popup =
        Begin(R"("m_payload": "SimpleTutorialPopup", "m_payloadLinkedObject": "resources/Dialogs/FTUE_Tower")");
    (Manager().*&Opened::InvokeTutorialStepPayload)(popup);
    Await("the speech", [] { return DialogName() == "DLG_FTUE"; });
    EXPECT_FALSE(popup.IsStepComplete());
    UIDialogManager::Instance()->CompleteCurrentDialog("");
    EXPECT_TRUE(popup.IsStepComplete());

    const TutorialStep& name = Pay("TriggerChangeDisplayNameTutorial", R"("FTUE_Tower")");
    Wait(1);
    EXPECT_EQ(DialogName(), "") << "it comes at home alone";
    Tap("HomeNavButton");
    for (const char* const dialog : {"DLG_FTUE", "DLG_RenamePlayer"}) {
        EXPECT_FALSE(name.IsStepComplete());
        Await(dialog, [&] { return DialogName() == dialog; });
        UIDialogManager::Instance()->CompleteCurrentDialog("");
    }
    Wait(0.5);
    EXPECT_TRUE(name.IsStepComplete());
    EXPECT_TRUE(Pay("HUDMessage_Positioned", R"("hint")").IsStepComplete());

    const TutorialStep& comet = Pay("TriggerCometDragTutorial", R"("Nothing")");
    EXPECT_FALSE(Find("DragComet/Glove"));
    Tap("FreeComet/Comet");
    Await("the hand", [] { return Find("DragComet/Glove") != nullptr; });
    EXPECT_FALSE(comet.IsStepComplete());
    Messaging::Dispatch(Messages::OnCometUnlockSucceeded);
    Wait(0.2);
    EXPECT_TRUE(comet.IsStepComplete());
}

TEST_F(SingleSteps, NewCardsAreInTheDeckOnceTheServerKnows) {
    changeServerSettings = {};
    EnterFrontEnd();
    PlayerManager::Player().EquippedDeck().RemoveUnit("sWave");
    Levers().FailNext("Player_SetDeck", "BUSY");
    const TutorialStep& step = Pay("AutoEquipNewCards", R"("uSquad, uFootman")");
    Await("the question", [] { return DialogName() == "DLG_General"; });
    EXPECT_FALSE(step.IsStepComplete());
    UIDialogManager::Instance()->CompleteCurrentDialog("button0");                // "No"
    PlayerManager::Player().EquippedDeck().ReplaceCard("sWave", "uSquad", true);  // the player does it himself
    Await("the next try", [&] { return step.IsStepComplete(); });
}

TEST_F(SingleSteps, ABattleCanBeLearntBeforeItsEnd) {
    AwaitBattle();
    Set("battle_FTUE_0").SetInternalIsComplete(false);
    const std::pair<const char*, const char*> told[] = {{"ftueWin", "QuestClaimTutorialComplete"},
                                                        {"any", "RiftdoorCardShown"}};
    for (const auto& [what, message] : told) {
        const TutorialStep& step = Arm("TutorialMessage", '"' + std::string(message) + '"');
        Messaging::Dispatch(Messages::OnDailyQuestClaimed, what);
        Messaging::Dispatch(Messages::OnRiftdoorCardShown, what);
        EXPECT_TRUE(step.IsStepComplete()) << message;
    }
    TutorialStep& step = Begin(R"("m_setID": 1, "m_payload": "EndTutorialBattle")");
    Levers().FailNext("FTUE_SetProgress", "BUSY");
    (Manager().*&Opened::InvokeTutorialStepPayload)(step);
    Await("the record", [&] { return step.ContainingSet().IsComplete(); });
    EXPECT_EQ(RequestsSeen("FTUE_SetProgress"), 2);
}

TEST_F(SingleSteps, TellHowFarAPlayerComesWhereTheServerWantsToKnow) {
    changeServerSettings = {};
    EnterFrontEnd();
    for (const bool isWanted : {false, true}) {
        Lessons().Data()->SetShouldSendAnalytics(isWanted);
        Begin(R"("m_name": "drag", "m_sendAnalytics": true)").MarkStepComplete(false);
        const services::Analytics::Event& last = services::Analytics::LastEvents().back();
        EXPECT_EQ(last.name == "tutorial_step" && last.values["tutorial_id"] == "drag", isWanted);
    }
}

TEST_F(SingleSteps, TeachToFillTheDeck) {
    changeServerSettings = {};
    EnterFrontEnd();
    PlayerManager::Player().EquippedDeck().RemoveUnit("sWave");
    PlayerManager::Player().EquippedDeck().BroadcastDeckChanged(DeckData::Source::Client);
    Tap("DeckNavButton");
    Wait(2);
    const TutorialStep& step = Pay("TriggerAddUnitTutorial", R"("7")");
    Wait(1);
    Step("A card for the deck");
    const auto hand = [] { return engine::Scenes::FindFirst<FTUE_ButtonHighlight>(); };
    const FTUE_ButtonHighlight* const pointing = hand();
    ASSERT_TRUE(pointing);
    EXPECT_EQ(engine::Scenes::FindAll<DimmedPage>().size(), 1u) << "several cards stay bright on one page";
    EXPECT_TRUE(DeckScreen::BlockUnitDetails()) << "or a tap would lead to a page without a way back";
    Wait(1);
    EXPECT_EQ(hand(), pointing);

    const std::string card = pointing->TagName().substr(std::string_view("InventoryCard_").size());
    const engine::Vec2 place = MiddleOf(*Find("Collection/Card-" + card));
    Finger(engine::TouchPhase::Began, place);
    Wait(1);
    Step("Done is locked");
    const auto& done = *Find("DeckScreen/Done")->GetComponent<UIButton_Cor>();
    EXPECT_EQ(done.VisualState(), ButtonVisualState::Inactive);
    Finger(engine::TouchPhase::Ended, place);
    Wait(1);
    Carry("Collection/Card-" + card, "Socket8");
    Wait(1);
    EXPECT_TRUE(step.IsStepComplete());
    EXPECT_TRUE(PlayerManager::Player().IsCardEquipped(card));
    EXPECT_FALSE(hand() || DeckScreen::BlockUnitDetails() || PointerInputModule_QM::IsInputRestricted());
    EXPECT_TRUE(done.Interactable());
    EXPECT_FALSE(engine::Scenes::FindFirst<DimmedPage>());
}

TEST_F(SingleSteps, AHandShowsHowACardIsHeldAndDragged) {
    changeServerSettings = {};
    EnterFrontEnd();
    Tap("DeckNavButton");
    Wait(2);
    const TutorialStep& step = Pay("TriggerGestureAnimation", R"("TapAndDrag")");
    Wait(0.7);
    Step("Hold it");
    EXPECT_TRUE(Find("HoldDeckCard/Glove") && Find("PlaceOfDeckCard/Glove") && !Find("DragDeckCard/Glove"));

    const std::string card =
        PlayerManager::Player().GetOwnedUnits(&PlayerManager::Player().EquippedDeck(), CardSortMode::Tier)[0];
    const engine::Vec2 place = MiddleOf(*Find("Collection/Card-" + card));
    Finger(engine::TouchPhase::Began, place);
    Wait(1);
    Finger(engine::TouchPhase::Moved, place + engine::Vec2{20, 20});
    Wait(0.7);
    Step("Drag it");
    EXPECT_TRUE(Find("DragDeckCard/Glove") && !Find("HoldDeckCard/Glove"));
    Finger(engine::TouchPhase::Ended, place);
    Wait(1);
    EXPECT_TRUE(Find("HoldDeckCard/Glove"));
    Carry("Collection/Card-" + card, "Squad/Card-" + PlayerManager::Player().EquippedDeck().UnitIds().back());
    Wait(1);
    EXPECT_TRUE(step.IsStepComplete());
    for (const char* const hand : {"HoldDeckCard/Glove", "DragDeckCard/Glove", "PlaceOfDeckCard/Glove"})
        EXPECT_FALSE(Find(hand)) << hand;
}

TEST_F(SingleSteps, EndWhenTheBattleHasComeThatFar) {
    AwaitBattle();
    Set("battle_FTUE_0").SetInternalIsComplete(false);
    const auto hasEndedAfter = [](const TutorialStep& step, double seconds) {
        Wait(seconds);
        return step.IsStepComplete();
    };
    struct {
        const char* kind;
        const char* data;
        double notAfter, after;
    } const cases[] = {
        {"HasRequiredResources", R"("6.5")", 0.1, 8},
        {"HasRequiredResourcesOrTimePassed", R"("99", "1")", 0.8, 0.4},
        {"HasRequiredResourcesOrTimePassed", R"("1", "99")", 0, 0.1},
        {"EnemyUnitsKilled", R"("0", "uFootman")", 0, 0.1},
        {"EnemyUnitsKilledOrTimePassed", R"("2", "uFootman", "1")", 0.8, 0.4},
        {"PlayerUnitsKilledOrTimePassed", R"("1", "uFootman", "")", 0, 0.1},
        {"WaitForLockstepTime", R"("0.75")", 0.6, 0.3},
        {"WaitForLockstepTime", R"("soon")", 0, 0.1},
        {"RemoteGeneralBelowHealth", R"("1.1")", 0, 0.1},
    };
    for (const auto& [kind, data, notAfter, after] : cases) {
        SCOPED_TRACE(std::string(kind) + " " + data);
        const TutorialStep& step = Arm(kind, data);
        EXPECT_FALSE(hasEndedAfter(step, notAfter));
        EXPECT_TRUE(hasEndedAfter(step, after));
    }
    for (const char* never : {"EnemyUnitsSpawned", "RemoteGeneralBelowHealth", "LocalNotificationsAccepted",
                              "RemoteNotificationsAccepted", "CorvaneSetupGameCompletionTrigger"})
        EXPECT_FALSE(hasEndedAfter(Arm(never, R"("many")"), 0.2)) << never;

    // The opponent answers the first card by a footman of his own; ours don't count.
    const TutorialStep& spawned = Arm("EnemyUnitsSpawned", R"("1", "uFootman")");
    CardPlayer player;
    while (player.CardsPlayed() == 0) player.TakeATurn();
    EXPECT_FALSE(spawned.IsStepComplete());
    EXPECT_TRUE(hasEndedAfter(spawned, 4));
    const TutorialStep& replaced = Arm("EnemyUnitsKilled", R"("1", "uFootman")");
    const TutorialStep& last = Arm("WaitForLockstepTime", R"("0.2")");
    EXPECT_TRUE(hasEndedAfter(last, 0.5));
    EXPECT_FALSE(replaced.IsStepComplete());
}

TEST(LessonsCheck, MissesAnOpponentThatNobodyHasMade) {
    RegisterGameTypes();
    engine::Content::Open();
    TutorialSet* const lesson = engine::Resources::Load<TutorialData_QM>("TutorialData")->TutorialSets().front();
    constexpr auto c_setup = static_cast<int>(PayloadType_Game::CorvaneSetupGamePayload);
    const auto match = std::ranges::find(lesson->Steps(), c_setup, &TutorialStep::PayloadType);
    ASSERT_NE(match, lesson->Steps().end());
    match->SetPayloadData({"", "standard", "first"});
    EXPECT_THAT(CheckLessons(), IsEmpty());
    match->SetPayloadData({"", "nobody", "first"});
    EXPECT_THAT(CheckLessons(), ElementsAre(testing::HasSubstr("no opponent \"nobody\"")));
    engine::ResetProcess();
}

}  // namespace
