/*
 * Holds the steps by which a client plays match after match: clear away what covers the screen,
 * change the deck, start a match at the common moment, wait while it is played and click through
 * its results. Each task looks at the scene as it is now and answers Success, Failure or Running
 * to the behaviour tree. They share the DsyncTestManager, which keeps the counts and shows what is
 * being done. Buttons are pressed by name through PressButton, so the tasks depend on the names of
 * screens and buttons.
 */
#include "game/devtools/soak/soak_tasks.h"

#include <algorithm>
#include <utility>

#include "engine/objects/scene.h"
#include "engine/time/clock.h"
#include "game/core/text/text_format.h"
#include "game/devtools/bots/ways.h"
#include "game/devtools/overlays/on_screen_debug.h"
#include "game/devtools/soak/dsync_test_manager.h"
#include "game/match/flow/game_manager.h"
#include "game/online/matchmaking/matchmaking_manager.h"
#include "game/player/model/player_manager.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/input/press_button.h"
#include "game/ui/screens/screen_manager.h"

using engine::BehaviourStatus;
using engine::SuccessIf;

namespace {

// The front end is known by an object of this name in the scene.
bool IsInFrontEnd() {
    return engine::Scenes::FindObject("FrontEnd") != nullptr;
}

// Gives an empty name when there is no ScreenManager or it has no current screen; callers must
// expect that.
std::string CurrentScreen() {
    const auto* const screens = engine::Scenes::FindFirst<ScreenManager>();
    return screens && screens->CurrentScreen() ? screens->CurrentScreen()->Name() : "";
}

// Each call takes one frame's time off the caller's delay, so call it once a frame. With 5 seconds
// and frames of 0.5 the tenth call reaches 0 and the eleventh passes, as 0 itself is not enough.
// Unscaled time goes on when the game's time is slowed or halted.
bool HasPassed(float& delay) {
    delay -= engine::Clock::UnscaledDeltaTime();
    return delay < 0;
}

// Takes the question as a pointer to a member function, and answers false without a GameManager,
// so tasks may ask it from the front end too.
bool IsInMatch(bool (GameManager::*test)() const) {
    return GameManager::IsInstanceValid() && ((*GameManager::Instance()).*test)();
}

}  // namespace

void BT_Corvane_DsyncTest_BaseAction::Describe(engine::TypeBuilder<BT_Corvane_DsyncTest_BaseAction>& type) {
    type.Class<BehaviourTask>("BT_Corvane_DsyncTest_BaseAction");
}
void BT_Corvane_DsyncTest_BaseAction::OnStarted() {
    // The manager is found on the same object as the tree. A task with its own OnStarted must call
    // this one first, or it has no manager to speak to.
    m_smokeTestManager = GetComponent<DsyncTestManager>();
}

void BT_Corvane_DsyncTest_BaseConditional::Describe(engine::TypeBuilder<BT_Corvane_DsyncTest_BaseConditional>& type) {
    type.Class<BehaviourTask>("BT_Corvane_DsyncTest_BaseConditional");
}
void BT_Corvane_DsyncTest_BaseConditional::OnStarted() {
    m_smokeTestManager = GetComponent<DsyncTestManager>();
}

// --- What stands in the way

void BT_Corvane_DsyncTest_DismissAsserts::Describe(engine::TypeBuilder<BT_Corvane_DsyncTest_DismissAsserts>& type) {
    type.Class<BT_Corvane_DsyncTest_BaseAction>("BT_Corvane_DsyncTest_DismissAsserts");
}
void BT_Corvane_DsyncTest_DismissAsserts::OnStarted() {
    BT_Corvane_DsyncTest_BaseAction::OnStarted();
    m_delay = 5;
    // A panel found once is kept for later starts; otherwise each start looks again.
    if (m_assertPanel || !QM::OnScreenDebug::IsInstanceValid()) return;
    m_assertPanel = QM::OnScreenDebug::Instance()->sceneObject().FindChild("AssertPanel");
}
BehaviourStatus BT_Corvane_DsyncTest_DismissAsserts::OnUpdated() {
    // Failure means that nothing is in the way. It is also the answer if the panel closes by
    // itself during the wait.
    if (!m_assertPanel || !m_assertPanel->IsActiveInHierarchy()) return BehaviourStatus::Failure;
    if (!HasPassed(m_delay)) return BehaviourStatus::Running;
    PressButton("AssertPanel", "AssertDismiss");
    return BehaviourStatus::Success;
}

void BT_Corvane_DsyncTest_DismissDialogs::Describe(engine::TypeBuilder<BT_Corvane_DsyncTest_DismissDialogs>& type) {
    type.Class<BT_Corvane_DsyncTest_BaseAction>("BT_Corvane_DsyncTest_DismissDialogs");
}
void BT_Corvane_DsyncTest_DismissDialogs::OnStarted() {
    BT_Corvane_DsyncTest_BaseAction::OnStarted();
    m_delay = 5;
}
BehaviourStatus BT_Corvane_DsyncTest_DismissDialogs::OnUpdated() {
    UIDialogManager& dialogs = *UIDialogManager::Instance();
    // Checked first, since the name of the current dialog is read further down.
    if (!dialogs.IsDialogActive()) return BehaviourStatus::Failure;
    // The wait runs from the task's start, not from the dialog's: a second dialog that replaces
    // the first within the 5 seconds gets only what is left.
    if (HasPassed(m_delay)) {
        dialogs.CompleteCurrentDialog("button0");
        return BehaviourStatus::Success;
    }
    m_smokeTestManager->SetInfo("DismissDialogs (" + dialogs.CurrentDialog()->DialogObjectName() + ")");
    return BehaviourStatus::Running;
}

void BT_Corvane_DsyncTest_LeaveScreens::Describe(engine::TypeBuilder<BT_Corvane_DsyncTest_LeaveScreens>& type) {
    type.Class<BT_Corvane_DsyncTest_BaseAction>("BT_Corvane_DsyncTest_LeaveScreens");
}
void BT_Corvane_DsyncTest_LeaveScreens::OnStarted() {
    BT_Corvane_DsyncTest_BaseAction::OnStarted();
    m_delay = 5;
}
BehaviourStatus BT_Corvane_DsyncTest_LeaveScreens::OnUpdated() {
    const std::string screen = CurrentScreen();
    // At home, or with no screen at all, there is nothing to leave.
    if (screen.empty() || screen == "HomeScreen") return BehaviourStatus::Failure;
    if (!HasPassed(m_delay)) return BehaviourStatus::Running;
    m_smokeTestManager->SetInfo("Leave\n" + screen);
    // A way is a button's name, or a parent and a button parted by a slash: "Results/Continue"
    // becomes PressButton("Results", "Continue"), while "Continue" alone goes with an empty
    // parent.
    const auto press = [](std::string_view way) {
        const std::size_t slash = way.find('/');
        if (slash == std::string_view::npos) return PressButton("", std::string(way));
        return PressButton(std::string(way.substr(0, slash)), std::string(way.substr(slash + 1)));
    };
    // any_of stops at the first press that succeeds, so one visit presses at most one button, and
    // the ways back are tried only if no way on worked. If none works the task fails, and its next
    // start waits 5 seconds again.
    return SuccessIf(std::ranges::any_of(Ways::c_on, press) || std::ranges::any_of(Ways::c_back, press));
}

// --- Between matches

void BT_Corvane_DsyncTest_IsInFE::Describe(engine::TypeBuilder<BT_Corvane_DsyncTest_IsInFE>& type) {
    type.Class<BT_Corvane_DsyncTest_BaseConditional>("BT_Corvane_DsyncTest_IsInFE");
}
BehaviourStatus BT_Corvane_DsyncTest_IsInFE::OnUpdated() {
    return SuccessIf(IsInFrontEnd());
}

void BT_Corvane_IsSameDeckOK::Describe(engine::TypeBuilder<BT_Corvane_IsSameDeckOK>& type) {
    type.Class<BT_Corvane_DsyncTest_BaseConditional>("BT_Corvane_IsSameDeckOK");
}
BehaviourStatus BT_Corvane_IsSameDeckOK::OnUpdated() {
    constexpr float c_timeToChange = 20;
    const DsyncTestManager& test = *m_smokeTestManager;
    // The deck may stay if it is not to change at all, if too little time is left before the
    // window, or if it was changed since the last match. After 3 matches with the last change at 2
    // and 120 seconds left this fails; once RandomizeDeck has noted 3 it succeeds. While the
    // server's time is unknown the 999 seconds leave room for a change.
    return SuccessIf(!test.ShouldRandomizeDeck() ||
                     DsyncTestManager::GetSecondsUntilNextMatchmakingWindow() < c_timeToChange ||
                     test.NumMatchesPlayed() == test.NumMatchesPlayedAtLastDeckChange());
}

void BT_Corvane_DsyncTest_RandomizeDeck::Describe(engine::TypeBuilder<BT_Corvane_DsyncTest_RandomizeDeck>& type) {
    type.Class<BT_Corvane_DsyncTest_BaseAction>("BT_Corvane_DsyncTest_RandomizeDeck");
}
void BT_Corvane_DsyncTest_RandomizeDeck::OnStarted() {
    BT_Corvane_DsyncTest_BaseAction::OnStarted();
    // A task that was broken off starts over from here, not from the step it had reached.
    WaitFor(1, State::InitialDelay);
}
void BT_Corvane_DsyncTest_RandomizeDeck::WaitFor(float seconds, State state) {
    m_timer = seconds;
    m_state = state;
}
BehaviourStatus BT_Corvane_DsyncTest_RandomizeDeck::OnUpdated() {
    m_smokeTestManager->SetInfo("Randomize\nDeck");
    const std::string screen = CurrentScreen();
    // The task itself moves between home and the deck, so these screens are expected, as is a
    // moment without a screen.
    const bool isOnItsWay = screen.empty() || screen == "HomeScreen" || screen == "DeckScreen";
    if (!IsInFrontEnd() || !isOnItsWay) return BehaviourStatus::Failure;  // such as the ladder, which opens by itself
    // Counts down at each call, so only the state that waits may call it.
    const auto hasWaited = [this] { return (m_timer -= engine::Clock::DeltaTime()) <= 0; };
    switch (m_state) {
        case State::InitialDelay:
            if (hasWaited()) m_state = State::GotoDeck;
            break;
        case State::GotoDeck:
            // A press that fails leaves the state as it is, and is tried again in the next tick.
            if (PressButton("NavBarOverlay", "DeckNavButton")) WaitFor(0.5f, State::PreRandomizeDelay);
            break;
        case State::PreRandomizeDelay:
            if (hasWaited()) m_state = State::RandomizeDeck;
            break;
        case State::RandomizeDeck:
            PlayerManager::Player().DsyncTest_ShuffleEquippedDeck();
            // Noted right after the shuffle, so that IsSameDeckOK accepts this deck until another
            // match is counted, even if the way home is broken off.
            m_smokeTestManager->SetNumMatchesPlayedAtLastDeckChange(m_smokeTestManager->NumMatchesPlayed());
            WaitFor(1.5f, State::PostRandomizeDelay);
            break;
        case State::PostRandomizeDelay:
            if (hasWaited()) m_state = State::GotoHome;
            break;
        case State::GotoHome:
            if (PressButton("NavBarOverlay", "HomeNavButton")) return BehaviourStatus::Success;
            break;
    }
    return BehaviourStatus::Running;
}

void BT_Corvane_DsyncTest_RandomizeArena::Describe(engine::TypeBuilder<BT_Corvane_DsyncTest_RandomizeArena>& type) {
    type.Class<BT_Corvane_DsyncTest_BaseAction>("BT_Corvane_DsyncTest_RandomizeArena");
}
BehaviourStatus BT_Corvane_DsyncTest_RandomizeArena::OnUpdated() {
    GameManager::Instance()->Smoke_ChooseRandomOverrideArena();
    // Done in a single tick, so it does not hold up the tree.
    return BehaviourStatus::Success;
}

void BT_Corvane_StartMatchOnTimer::Describe(engine::TypeBuilder<BT_Corvane_StartMatchOnTimer>& type) {
    type.Class<BT_Corvane_DsyncTest_BaseAction>("BT_Corvane_StartMatchOnTimer");
}
BehaviourStatus BT_Corvane_StartMatchOnTimer::OnUpdated() {
    // Once a search runs, Battle must not be pressed again.
    if (MatchmakingManager::IsInstanceValid() && MatchmakingManager::Instance()->State() != MatchmakingState::Idle) {
        m_smokeTestManager->SetInfo("Matchmaking...");
        return BehaviourStatus::Success;
    }
    const float seconds = DsyncTestManager::GetSecondsUntilNextMatchmakingWindow();
    m_smokeTestManager->SetInfo(QM::Format("Next match\n in {0:F1} secs", seconds));
    // True only in the last second before a window: at 0.5 seconds left it presses, at the
    // boundary itself 300 are left and it does not. Clients that follow the same server clock thus
    // press within the same second. Until then the task fails instead of waiting, so it has to be
    // started again to see the moment.
    return SuccessIf(seconds < 1 && PressButton("HomeScreen", "Battle"));
}

// --- In a match, and after it

void BT_Corvane_DsyncTest_InGame::Describe(engine::TypeBuilder<BT_Corvane_DsyncTest_InGame>& type) {
    type.Class<BT_Corvane_DsyncTest_BaseAction>("BT_Corvane_DsyncTest_InGame");
}
BehaviourStatus BT_Corvane_DsyncTest_InGame::OnUpdated() {
    // Both managers must exist, as the text below asks the LockstepManager what kind of match this
    // is.
    if (!LockstepManager::IsInstanceValid() || !IsInMatch(&GameManager::IsInGameplayState))
        return BehaviourStatus::Failure;
    m_smokeTestManager->SetInfo(LockstepManager::Instance()->IsMultiplayer() ? "In Game\nOnline MP!"
                                                                             : "In Game\nvs. AI");
    return BehaviourStatus::Success;
}

void BT_Corvane_DsyncTest_IsInResults::Describe(engine::TypeBuilder<BT_Corvane_DsyncTest_IsInResults>& type) {
    type.Class<BT_Corvane_DsyncTest_BaseConditional>("BT_Corvane_DsyncTest_IsInResults");
}
BehaviourStatus BT_Corvane_DsyncTest_IsInResults::OnUpdated() {
    // False as well when there is no GameManager, as in the front end.
    return SuccessIf(IsInMatch(&GameManager::IsInGameFinishedState));
}

void BT_Corvane_ClickThroughResultsScreen::Describe(engine::TypeBuilder<BT_Corvane_ClickThroughResultsScreen>& type) {
    type.Class<BT_Corvane_DsyncTest_BaseAction>("BT_Corvane_ClickThroughResultsScreen");
}
void BT_Corvane_ClickThroughResultsScreen::OnStarted() {
    BT_Corvane_DsyncTest_BaseAction::OnStarted();
    m_clicked = false;
    m_delay = 4;
    m_smokeTestManager->SetInfo("Match Finished");
}
BehaviourStatus BT_Corvane_ClickThroughResultsScreen::OnUpdated() {
    // The end of the finished state, not the click, completes the task.
    if (!IsInMatch(&GameManager::IsInGameFinishedState)) return BehaviourStatus::Success;
    if (!engine::Scenes::FindObject("Results")) return BehaviourStatus::Running;
    // Reached only while the results are shown, so the 4 seconds count from their appearance and
    // not from the end of the match.
    m_delay -= engine::Clock::UnscaledDeltaTime();
    if (m_delay > 0 || !engine::Scenes::FindObject("Continue")) return BehaviourStatus::Running;
    // Counted first: the click ends the match, and with it goes the result.
    if (!std::exchange(m_clicked, true)) {
        m_smokeTestManager->IncrementMatchCount();
        m_smokeTestManager->SetInfo("Return to FE");
    }
    // Pressed again in each tick until the match is gone, in case one press has no effect.
    PressButton("Results", "Continue");
    return BehaviourStatus::Running;
}

void SoakTasks::Register() {
    // A new task must be added to this list as well. The two base classes are left out, as they
    // only serve to be derived from.
    engine::TypeRegistry::Add<BT_Corvane_DsyncTest_DismissAsserts, BT_Corvane_DsyncTest_DismissDialogs,
                              BT_Corvane_DsyncTest_LeaveScreens, BT_Corvane_DsyncTest_IsInFE, BT_Corvane_IsSameDeckOK,
                              BT_Corvane_DsyncTest_RandomizeDeck, BT_Corvane_DsyncTest_RandomizeArena,
                              BT_Corvane_StartMatchOnTimer, BT_Corvane_DsyncTest_InGame,
                              BT_Corvane_DsyncTest_IsInResults, BT_Corvane_ClickThroughResultsScreen>();
}
