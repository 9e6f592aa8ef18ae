#pragma once

#include "game/ai/tasks/ai_base_state.h"

// The tasks that decide when a computer opponent acts, and those of its general's ability.

class BT_Corvane_AI_TryClaimActionLock : public BT_Corvane_AI_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_AI_TryClaimActionLock>& type);
    engine::BehaviourStatus OnUpdated() override;
};

class BT_Corvane_AI_ReleaseActionLock : public BT_Corvane_AI_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_AI_ReleaseActionLock>& type);
    engine::BehaviourStatus OnUpdated() override;
};

// Until it is time for the next decision, and nobody else acts.
class BT_Corvane_AI_WaitForReassess : public BT_Corvane_AI_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_AI_WaitForReassess>& type);
    void OnStarted() override;
    engine::BehaviourStatus OnUpdated() override;

private:
    float m_waitTime = 0;   // seconds
    float m_startTime = 0;  // of the battle
};

class BT_Corvane_AI_WaitUntilInGameplay : public BT_Corvane_AI_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_AI_WaitUntilInGameplay>& type);
    engine::BehaviourStatus OnUpdated() override;

private:
    bool m_invert = false;  // until gameplay is over
};

class BT_Corvane_AI_RebuildAppealMap : public BT_Corvane_AI_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_AI_RebuildAppealMap>& type);
    engine::BehaviourStatus OnUpdated() override;
};

// --- The general's ability. All fail without a general.

class BT_Corvane_AI_CheckGeneralAbilityTimer : public BT_Corvane_AI_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_AI_CheckGeneralAbilityTimer>& type);
    engine::BehaviourStatus OnUpdated() override;
};

class BT_Corvane_AI_CheckGeneralAbilityTrigger : public BT_Corvane_AI_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_AI_CheckGeneralAbilityTrigger>& type);
    engine::BehaviourStatus OnUpdated() override;
};

class BT_Corvane_AI_WaitForGeneralAbilityResource : public BT_Corvane_AI_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_AI_WaitForGeneralAbilityResource>& type);
    engine::BehaviourStatus OnUpdated() override;
};

// Succeeds while the ability is asked for or runs, but no longer than the lockout.
class BT_Corvane_AI_IsAbilityGeneralQueued : public BT_Corvane_AI_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_AI_IsAbilityGeneralQueued>& type);
    engine::BehaviourStatus OnUpdated() override;

private:
    Fixed m_generalAbilityControlLockoutDuration = Fixed::CreateFromInt(7);  // seconds
};

class BT_Corvane_AI_UseGeneralAbility : public BT_Corvane_AI_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_AI_UseGeneralAbility>& type);
    engine::BehaviourStatus OnUpdated() override;
};
