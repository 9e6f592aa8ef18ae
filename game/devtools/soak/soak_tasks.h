/*
 * Declares the tasks from which the soak test's behaviour tree is built. Two bases, one for
 * actions and one for conditions, fetch the DsyncTestManager when a task starts; the tasks derived
 * from them do their work in OnUpdated. Conditions only look and answer at once, while actions may
 * press buttons and keep a countdown or a state from tick to tick. Such members are set anew in
 * OnStarted, so a task can be run many times.
 */
#pragma once

#include "engine/behaviour/behaviour_task.h"
#include "game/core/services/module_log.h"

class DsyncTestManager;

// What a client does while it tests by itself. The tree content/devtools/soak/tree.json says in which order, and is
// ticked in each frame: a task answers for the screen and match of that moment.

class BT_Corvane_DsyncTest_BaseAction : public engine::BehaviourTask {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_DsyncTest_BaseAction>& type);
    // Sets m_smokeTestManager; an override calls it before anything else.
    void OnStarted() override;

protected:
    static QM::ModuleLog& Log() { return QM::ModuleLog::Get("BT_DsyncTest"); }

    // Empty until OnStarted has run.
    engine::Ref<DsyncTestManager> m_smokeTestManager;
};

// Same start as the action's base, for tasks that only answer a question.
class BT_Corvane_DsyncTest_BaseConditional : public engine::BehaviourTask {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_DsyncTest_BaseConditional>& type);
    void OnStarted() override;

protected:
    engine::Ref<DsyncTestManager> m_smokeTestManager;
};

// --- What stands in the way

class BT_Corvane_DsyncTest_DismissAsserts : public BT_Corvane_DsyncTest_BaseAction {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_DsyncTest_DismissAsserts>& type);
    void OnStarted() override;
    engine::BehaviourStatus OnUpdated() override;

private:
    // Seconds left before the press, set to 5 at each start.
    float m_delay = 0;
    // Kept from one start to the next, unlike the delay.
    engine::Ref<engine::SceneObject> m_assertPanel;
};

class BT_Corvane_DsyncTest_DismissDialogs : public BT_Corvane_DsyncTest_BaseAction {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_DsyncTest_DismissDialogs>& type);
    void OnStarted() override;
    // Fails at once when no dialog is open, and runs while the dialog is given its time.
    engine::BehaviourStatus OnUpdated() override;

private:
    float m_delay = 0;
};

// Screens that opened by themselves are no dialogs: from these it goes back home.
class BT_Corvane_DsyncTest_LeaveScreens : public BT_Corvane_DsyncTest_BaseAction {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_DsyncTest_LeaveScreens>& type);
    void OnStarted() override;
    // Succeeds only if a button was really pressed.
    engine::BehaviourStatus OnUpdated() override;

private:
    float m_delay = 0;
};

// --- Between matches

class BT_Corvane_DsyncTest_IsInFE : public BT_Corvane_DsyncTest_BaseConditional {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_DsyncTest_IsInFE>& type);
    // Success in the front end, Failure elsewhere; it does not wait.
    engine::BehaviourStatus OnUpdated() override;
};

// Fails when the deck is to change before the next match.
class BT_Corvane_IsSameDeckOK : public BT_Corvane_DsyncTest_BaseConditional {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_IsSameDeckOK>& type);
    engine::BehaviourStatus OnUpdated() override;
};

// Goes to the deck, shuffles it and comes home, one state a tick at most. Its waits add up to 3
// seconds, well within the 20 that IsSameDeckOK asks for.
class BT_Corvane_DsyncTest_RandomizeDeck : public BT_Corvane_DsyncTest_BaseAction {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_DsyncTest_RandomizeDeck>& type);
    // Passed through in this order, without a way back.
    enum class State { InitialDelay, GotoDeck, PreRandomizeDelay, RandomizeDeck, PostRandomizeDelay, GotoHome };

    void OnStarted() override;
    engine::BehaviourStatus OnUpdated() override;

private:
    // Sets timer and state together, so that a waiting state does not begin with an old timer.
    void WaitFor(float seconds, State state);

    State m_state = State::InitialDelay;
    // Seconds left; it has a meaning only in the three delay states.
    float m_timer = 0;
};

class BT_Corvane_DsyncTest_RandomizeArena : public BT_Corvane_DsyncTest_BaseAction {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_DsyncTest_RandomizeArena>& type);
    engine::BehaviourStatus OnUpdated() override;
};

class BT_Corvane_StartMatchOnTimer : public BT_Corvane_DsyncTest_BaseAction {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_StartMatchOnTimer>& type);
    // Succeeds when a search already runs or when it has just pressed Battle.
    engine::BehaviourStatus OnUpdated() override;
};

// --- In a match, and after it

class BT_Corvane_DsyncTest_InGame : public BT_Corvane_DsyncTest_BaseAction {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_DsyncTest_InGame>& type);
    // Presses nothing: it shows the kind of match and succeeds as long as play goes on.
    engine::BehaviourStatus OnUpdated() override;
};

class BT_Corvane_DsyncTest_IsInResults : public BT_Corvane_DsyncTest_BaseConditional {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_DsyncTest_IsInResults>& type);
    engine::BehaviourStatus OnUpdated() override;
};

class BT_Corvane_ClickThroughResultsScreen : public BT_Corvane_DsyncTest_BaseAction {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_ClickThroughResultsScreen>& type);
    void OnStarted() override;
    // Runs until the finished match is gone.
    engine::BehaviourStatus OnUpdated() override;

private:
    float m_delay = 0;
    // Whether this match has been counted; the button itself may be pressed more than once.
    bool m_clicked = false;
};

struct SoakTasks {
    // Call it before the tree is loaded, so that its tasks are known.
    static void Register();  // names all of them
};
