#include "game/ai/tasks/bot.h"

#include "game/ai/tasks/battle_time.h"
#include "game/ai/tutorial/waypoint_container.h"
#include "game/core/messages/messaging.h"
#include "game/core/services/module_log.h"
#include "game/core/utilities/presentation_random.h"
#include "game/match/arena/arena.h"
#include "game/match/flow/game_manager.h"
#include "game/units/kinds/general_unit.h"

using engine::BehaviourStatus;
using HandSlot = PlayerDeck::CardSlot;

void BT_Corvane_Bot_BaseState::Describe(engine::TypeBuilder<BT_Corvane_Bot_BaseState>& type) {
    type.Class<BT_QMBaseState>("BT_Corvane_Bot_BaseState");
}

void BT_Corvane_Bot_BaseState::OnStarted() {
    m_botPlayer = GetComponent<Player_Scripted>();
    if (!m_botPlayer) throw engine::Error("the tree's object needs a Player_Scripted");
}

void BT_Corvane_Bot_BaseState::Log(const std::string& message) const {
    QM::ModuleLog::Get("BT_ScriptedBot").Write(message);
}

void BT_Corvane_Bot_CheckForAnyStages::Describe(engine::TypeBuilder<BT_Corvane_Bot_CheckForAnyStages>& type) {
    type.Class<BT_Corvane_Bot_BaseState>("BT_Corvane_Bot_CheckForAnyStages");
}
BehaviourStatus BT_Corvane_Bot_CheckForAnyStages::OnUpdated() {
    return engine::SuccessIf(!BotPlayer().Script().StagesEmpty());
}

// --- Playing a unit

void BT_Corvane_Bot_ChooseUnitAndWaypoint::Describe(engine::TypeBuilder<BT_Corvane_Bot_ChooseUnitAndWaypoint>& type) {
    type.Class<BT_Corvane_Bot_BaseState>("BT_Corvane_Bot_ChooseUnitAndWaypoint");
}

BehaviourStatus BT_Corvane_Bot_ChooseUnitAndWaypoint::OnUpdated() {
    const BotScript::Stage& stage = CurrentStage();
    const int unitCount = static_cast<int>(stage.spawnableUnitIds.size());
    if (unitCount == 0) return BehaviourStatus::Failure;
    Player_Scripted::NextPlacement& next = BotPlayer().Next();
    next.unitIdIndex = stage.deployAllUnits ? next.unitIdIndex + 1 : QM::PresentationRandom().Range(0, unitCount);
    if (next.unitIdIndex >= unitCount) return BehaviourStatus::Failure;
    const std::string& unitId = stage.spawnableUnitIds[static_cast<std::size_t>(next.unitIdIndex)];
    HandSlot* card = FindCard(unitId);
    if (!card) return BehaviourStatus::Failure;
    next.card = card;

    const auto* waypoints =
        dynamic_cast<WaypointContainer*>(GameManager::Instance()->GetArena()->GetWaypointContainer());
    const std::optional<engine::Vec2> place =
        waypoints ? waypoints->GetRandomWaypointPosition(stage.waypointTag) : std::nullopt;
    if (!place) return BehaviourStatus::Failure;
    next.position = FixedVec3(Fixed::CreateFromFloat(place->x), Fixed::Zero, Fixed::CreateFromFloat(place->y));
    return BehaviourStatus::Success;
}

HandSlot* BT_Corvane_Bot_ChooseUnitAndWaypoint::FindCard(const std::string& unitId) const {
    if (!BotPlayer().Deck()) return nullptr;
    for (const auto& slot : BotPlayer().Deck()->Hand()) {
        if (slot && !slot->IsEmpty() && !slot->IsHeroAbility() && slot->SpawnAction()->UnitId() == unitId) {
            return slot.get();
        }
    }
    return nullptr;
}

void BT_Corvane_Bot_PlaceUnitAtWaypoint::Describe(engine::TypeBuilder<BT_Corvane_Bot_PlaceUnitAtWaypoint>& type) {
    type.Class<BT_Corvane_Bot_BaseState>("BT_Corvane_Bot_PlaceUnitAtWaypoint");
}

void BT_Corvane_Bot_PlaceUnitAtWaypoint::OnStarted() {
    BT_Corvane_Bot_BaseState::OnStarted();
    m_unitRequested = false;
}

BehaviourStatus BT_Corvane_Bot_PlaceUnitAtWaypoint::OnUpdated() {
    const Player_Scripted::NextPlacement& next = BotPlayer().Next();
    if (!next.card) return BehaviourStatus::Failure;
    if (next.card->ActionPending()) return BehaviourStatus::Running;
    if (!m_unitRequested) {
        if (!BotPlayer().Deck()->RequestPlayCard(*next.card, next.position)) return BehaviourStatus::Failure;
        Log("plays " + next.card->SpawnAction()->UnitId());
        m_unitRequested = true;
        return BehaviourStatus::Running;
    }
    if (!next.card->IsHeroAbility()) return BehaviourStatus::Success;
    BotPlayer().Deck()->RequestBurnCard(*next.card);
    return BehaviourStatus::Running;
}

void BT_Corvane_Bot_TriggerGeneralAbility::Describe(engine::TypeBuilder<BT_Corvane_Bot_TriggerGeneralAbility>& type) {
    type.Class<BT_Corvane_Bot_BaseState>("BT_Corvane_Bot_TriggerGeneralAbility");
}

void BT_Corvane_Bot_TriggerGeneralAbility::OnStarted() {
    BT_Corvane_Bot_BaseState::OnStarted();
    m_triggerGeneralAbility = CurrentStage().triggerGeneralAbility;
}

BehaviourStatus BT_Corvane_Bot_TriggerGeneralAbility::OnUpdated() {
    if (!m_triggerGeneralAbility) return BehaviourStatus::Failure;
    if (m_abilityTriggerAttempted) return BehaviourStatus::Success;
    GeneralUnit* general = BotPlayer().GetGeneralUnit();
    m_abilityTriggerAttempted = general && general->OnAbilityTriggerAttempted();
    return BehaviourStatus::Running;
}

// --- Going on with the script

void BT_Corvane_Bot_CheckForIsLoopingEnabled::Describe(
    engine::TypeBuilder<BT_Corvane_Bot_CheckForIsLoopingEnabled>& type) {
    type.Class<BT_Corvane_Bot_BaseState>("BT_Corvane_Bot_CheckForIsLoopingEnabled");
}

BehaviourStatus BT_Corvane_Bot_CheckForIsLoopingEnabled::OnUpdated() {
    const BotScript::Stage& stage = CurrentStage();
    int& unitIdIndex = BotPlayer().Next().unitIdIndex;
    const int lastIndex = static_cast<int>(stage.spawnableUnitIds.size()) - 1;
    if (stage.deployAllUnits && unitIdIndex < lastIndex) return BehaviourStatus::Success;
    unitIdIndex = -1;
    return engine::SuccessIf(stage.loopStage);
}

void BT_Corvane_Bot_CheckForInterruptAdvanceEnabled::Describe(
    engine::TypeBuilder<BT_Corvane_Bot_CheckForInterruptAdvanceEnabled>& type) {
    type.Class<BT_Corvane_Bot_BaseState>("BT_Corvane_Bot_CheckForInterruptAdvanceEnabled");
}
BehaviourStatus BT_Corvane_Bot_CheckForInterruptAdvanceEnabled::OnUpdated() {
    return engine::SuccessIf(CurrentStage().interruptAdvanceEnabled);
}

void BT_Corvane_Bot_WaitForAdvanceStageInterval::Describe(
    engine::TypeBuilder<BT_Corvane_Bot_WaitForAdvanceStageInterval>& type) {
    type.Class<BT_Corvane_Bot_BaseState>("BT_Corvane_Bot_WaitForAdvanceStageInterval");
}

void BT_Corvane_Bot_WaitForAdvanceStageInterval::OnStarted() {
    BT_Corvane_Bot_BaseState::OnStarted();
    const float interval = CurrentStage().nextStageInterval;
    m_triggerTime = interval > 0 ? BattleTime() + interval : 0;
}

BehaviourStatus BT_Corvane_Bot_WaitForAdvanceStageInterval::OnUpdated() {
    if (m_triggerTime == 0) return engine::SuccessIf(CurrentStage().advanceToNextStageTrigger.empty());
    return BattleTime() >= m_triggerTime ? BehaviourStatus::Success : BehaviourStatus::Running;
}

void BT_Corvane_Bot_WaitForAdvanceStageTrigger::Describe(
    engine::TypeBuilder<BT_Corvane_Bot_WaitForAdvanceStageTrigger>& type) {
    type.Class<BT_Corvane_Bot_BaseState>("BT_Corvane_Bot_WaitForAdvanceStageTrigger");
}

void BT_Corvane_Bot_WaitForAdvanceStageTrigger::OnStarted() {
    BT_Corvane_Bot_BaseState::OnStarted();
    OnEnded();  // a restart of the tree ends nothing
    m_eventReceived = false;
    m_currentEvent = CurrentStage().advanceToNextStageTrigger;
    if (m_currentEvent.empty()) return;
    m_listening.To(m_currentEvent, this, &BT_Corvane_Bot_WaitForAdvanceStageTrigger::OnEventReceived);
}

BehaviourStatus BT_Corvane_Bot_WaitForAdvanceStageTrigger::OnUpdated() {
    if (m_eventReceived) return BehaviourStatus::Success;
    return m_currentEvent.empty() ? BehaviourStatus::Failure : BehaviourStatus::Running;
}

void BT_Corvane_Bot_WaitForAdvanceStageTrigger::OnEnded() {
    if (m_currentEvent.empty()) return;
    m_listening.Stop();
    m_currentEvent.clear();
}

void BT_Corvane_Bot_AdvanceToNextStage::Describe(engine::TypeBuilder<BT_Corvane_Bot_AdvanceToNextStage>& type) {
    type.Class<BT_Corvane_Bot_BaseState>("BT_Corvane_Bot_AdvanceToNextStage");
}
BehaviourStatus BT_Corvane_Bot_AdvanceToNextStage::OnUpdated() {
    if (!BotPlayer().Script().TryAdvanceToNextStage()) return BehaviourStatus::Failure;
    BotPlayer().Next().unitIdIndex = -1;  // an interrupted stage leaves its own
    return BehaviourStatus::Success;
}
