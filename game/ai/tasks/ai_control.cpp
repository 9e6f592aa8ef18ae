#include "game/ai/tasks/ai_control.h"

#include "game/ai/opponent/ai_definition.h"
#include "game/ai/opponent/appeal_map.h"
#include "game/ai/tasks/battle_time.h"
#include "game/match/flow/game_manager.h"
#include "game/units/kinds/general_unit.h"

using engine::BehaviourStatus;

namespace {

BehaviourStatus RunningUntil(bool holds) {
    return holds ? BehaviourStatus::Success : BehaviourStatus::Running;
}

}  // namespace

void BT_Corvane_AI_TryClaimActionLock::Describe(engine::TypeBuilder<BT_Corvane_AI_TryClaimActionLock>& type) {
    type.Class<BT_Corvane_AI_BaseState>("BT_Corvane_AI_TryClaimActionLock");
}
BehaviourStatus BT_Corvane_AI_TryClaimActionLock::OnUpdated() {
    return engine::SuccessIf(TakePerformActionLock());
}

void BT_Corvane_AI_ReleaseActionLock::Describe(engine::TypeBuilder<BT_Corvane_AI_ReleaseActionLock>& type) {
    type.Class<BT_Corvane_AI_BaseState>("BT_Corvane_AI_ReleaseActionLock");
}
BehaviourStatus BT_Corvane_AI_ReleaseActionLock::OnUpdated() {
    ReleasePerformActionLock();
    return BehaviourStatus::Success;
}

void BT_Corvane_AI_WaitForReassess::Describe(engine::TypeBuilder<BT_Corvane_AI_WaitForReassess>& type) {
    type.Class<BT_Corvane_AI_BaseState>("BT_Corvane_AI_WaitForReassess");
}
void BT_Corvane_AI_WaitForReassess::OnStarted() {
    BT_Corvane_AI_BaseState::OnStarted();
    m_waitTime = m_ai->AIDef().GetRandomReassessInterval();
    m_startTime = BattleTime();
}
BehaviourStatus BT_Corvane_AI_WaitForReassess::OnUpdated() {
    const bool isTime = BattleTime() >= m_startTime + m_waitTime;
    return RunningUntil(isTime && !SharedData().m_taskActionLock);
}

void BT_Corvane_AI_WaitUntilInGameplay::Describe(engine::TypeBuilder<BT_Corvane_AI_WaitUntilInGameplay>& type) {
    type.Class<BT_Corvane_AI_BaseState>("BT_Corvane_AI_WaitUntilInGameplay");
    ENGINE_FIELDS(m_invert);
}
BehaviourStatus BT_Corvane_AI_WaitUntilInGameplay::OnUpdated() {
    return RunningUntil(GameManager::Instance()->IsInGameplayState() != m_invert);
}

void BT_Corvane_AI_RebuildAppealMap::Describe(engine::TypeBuilder<BT_Corvane_AI_RebuildAppealMap>& type) {
    type.Class<BT_Corvane_AI_BaseState>("BT_Corvane_AI_RebuildAppealMap");
}
BehaviourStatus BT_Corvane_AI_RebuildAppealMap::OnUpdated() {
    AppealMap::OfCurrentArena().Rebuild(m_ai->AIDef(), Bot());
    return BehaviourStatus::Success;
}

// --- The general's ability

void BT_Corvane_AI_CheckGeneralAbilityTimer::Describe(
    engine::TypeBuilder<BT_Corvane_AI_CheckGeneralAbilityTimer>& type) {
    type.Class<BT_Corvane_AI_BaseState>("BT_Corvane_AI_CheckGeneralAbilityTimer");
}
BehaviourStatus BT_Corvane_AI_CheckGeneralAbilityTimer::OnUpdated() {
    const GeneralUnit* general = Bot().GetGeneralUnit();
    return engine::SuccessIf(general && general->AbilityIsCharged());
}

void BT_Corvane_AI_CheckGeneralAbilityTrigger::Describe(
    engine::TypeBuilder<BT_Corvane_AI_CheckGeneralAbilityTrigger>& type) {
    type.Class<BT_Corvane_AI_BaseState>("BT_Corvane_AI_CheckGeneralAbilityTrigger");
}
BehaviourStatus BT_Corvane_AI_CheckGeneralAbilityTrigger::OnUpdated() {
    const GeneralUnit* general = Bot().GetGeneralUnit();
    return engine::SuccessIf(general && general->IsAIAbilityTriggerSatisfied());
}

void BT_Corvane_AI_WaitForGeneralAbilityResource::Describe(
    engine::TypeBuilder<BT_Corvane_AI_WaitForGeneralAbilityResource>& type) {
    type.Class<BT_Corvane_AI_BaseState>("BT_Corvane_AI_WaitForGeneralAbilityResource");
}
BehaviourStatus BT_Corvane_AI_WaitForGeneralAbilityResource::OnUpdated() {
    const GeneralUnit* general = Bot().GetGeneralUnit();
    return general ? RunningUntil(general->PlayerHasEnoughResourcesForAbility(false)) : BehaviourStatus::Failure;
}

void BT_Corvane_AI_IsAbilityGeneralQueued::Describe(engine::TypeBuilder<BT_Corvane_AI_IsAbilityGeneralQueued>& type) {
    type.Class<BT_Corvane_AI_BaseState>("BT_Corvane_AI_IsAbilityGeneralQueued");
    ENGINE_FIELDS(m_generalAbilityControlLockoutDuration);
}
BehaviourStatus BT_Corvane_AI_IsAbilityGeneralQueued::OnUpdated() {
    const GeneralUnit* general = Bot().GetGeneralUnit();
    const bool isQueued = general && (general->AbilityTriggered() || general->IsHeroAbilityInProgress());
    return engine::SuccessIf(isQueued && general->AbilityTimer() < m_generalAbilityControlLockoutDuration);
}

void BT_Corvane_AI_UseGeneralAbility::Describe(engine::TypeBuilder<BT_Corvane_AI_UseGeneralAbility>& type) {
    type.Class<BT_Corvane_AI_BaseState>("BT_Corvane_AI_UseGeneralAbility");
}
BehaviourStatus BT_Corvane_AI_UseGeneralAbility::OnUpdated() {
    GeneralUnit* general = Bot().GetGeneralUnit();
    if (general && general->OnAbilityTriggerAttempted()) m_ai->WriteModuleLogMessage("uses the general's ability");
    return BehaviourStatus::Success;
}
