#pragma once

#include <string>

#include "game/ai/tutorial/bot_script.h"
#include "game/ai/tutorial/player_scripted.h"
#include "game/core/messages/listening.h"
#include "game/units/states/qm_base_state.h"

// The tasks that carry out the script of the tutorial's opponent.

class BT_Corvane_Bot_BaseState : public BT_QMBaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_Bot_BaseState>& type);
    void OnStarted() override;

protected:
    Player_Scripted& BotPlayer() const { return *m_botPlayer; }
    const BotScript::Stage& CurrentStage() const { return m_botPlayer->Script().CurrentStage(); }
    void Log(const std::string& message) const;

private:
    Player_Scripted* m_botPlayer = nullptr;
};

class BT_Corvane_Bot_CheckForAnyStages : public BT_Corvane_Bot_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_Bot_CheckForAnyStages>& type);
    engine::BehaviourStatus OnUpdated() override;
};

// --- Playing a unit: a placement follows each choice

class BT_Corvane_Bot_ChooseUnitAndWaypoint : public BT_Corvane_Bot_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_Bot_ChooseUnitAndWaypoint>& type);
    engine::BehaviourStatus OnUpdated() override;

private:
    PlayerDeck::CardSlot* FindCard(const std::string& unitId) const;
};

// A hero's ability is burnt as soon as the hero stands there: the script never uses it.
class BT_Corvane_Bot_PlaceUnitAtWaypoint : public BT_Corvane_Bot_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_Bot_PlaceUnitAtWaypoint>& type);
    void OnStarted() override;
    engine::BehaviourStatus OnUpdated() override;

private:
    bool m_unitRequested = false;
};

class BT_Corvane_Bot_TriggerGeneralAbility : public BT_Corvane_Bot_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_Bot_TriggerGeneralAbility>& type);
    void OnStarted() override;
    engine::BehaviourStatus OnUpdated() override;

private:
    bool m_triggerGeneralAbility = false;
    bool m_abilityTriggerAttempted = false;  // once a match is enough
};

// --- Going on with the script

// Whether units of this pass are left, or another pass begins.
class BT_Corvane_Bot_CheckForIsLoopingEnabled : public BT_Corvane_Bot_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_Bot_CheckForIsLoopingEnabled>& type);
    engine::BehaviourStatus OnUpdated() override;
};

class BT_Corvane_Bot_CheckForInterruptAdvanceEnabled : public BT_Corvane_Bot_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_Bot_CheckForInterruptAdvanceEnabled>& type);
    engine::BehaviourStatus OnUpdated() override;
};

// Fails at once where a message alone leads to the next stage.
class BT_Corvane_Bot_WaitForAdvanceStageInterval : public BT_Corvane_Bot_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_Bot_WaitForAdvanceStageInterval>& type);
    void OnStarted() override;
    engine::BehaviourStatus OnUpdated() override;

private:
    float m_triggerTime = 0;  // of the battle; 0: no interval
};

// Fails at once where no message does.
class BT_Corvane_Bot_WaitForAdvanceStageTrigger : public BT_Corvane_Bot_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_Bot_WaitForAdvanceStageTrigger>& type);
    void OnStarted() override;
    engine::BehaviourStatus OnUpdated() override;
    void OnEnded() override;

private:
    void OnEventReceived(std::string /*argument*/) { m_eventReceived = true; }

    std::string m_currentEvent;
    bool m_eventReceived = false;
    QM::Listening m_listening;
};

class BT_Corvane_Bot_AdvanceToNextStage : public BT_Corvane_Bot_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_Bot_AdvanceToNextStage>& type);
    engine::BehaviourStatus OnUpdated() override;
};
