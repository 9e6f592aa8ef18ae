/*
 * Runs a general's ability from start to finish and announces it to the rest of the game.
 * OnStarted begins the ability, sends the messages and picks the camera; OnUpdated then advances
 * the timeline before the ability itself, so an impact or trigger event reaches the component
 * ahead of that update's simulation. A timeline that runs out does not end the state: the ability
 * decides when it is complete.
 */
#include "game/units/states/fighting/general_ability.h"

#include "engine/fixed/lock_step_entity_hash.h"
#include "game/sim/commands/sim_messages.h"
#include "game/sim/host/battle_presentation.h"
#include "game/sim/host/match_player.h"
#include "game/units/animation/animation_event_timeline_progression.h"
#include "game/units/kinds/general_unit.h"

using engine::BehaviourStatus;

void BT_Corvane_GeneralAbility::Describe(engine::TypeBuilder<BT_Corvane_GeneralAbility>& type) {
    type.Class<BT_AbilityState>("BT_Corvane_GeneralAbility");
}

BT_Corvane_GeneralAbility::BT_Corvane_GeneralAbility() : BT_AbilityState(EventRights()) {}

void BT_Corvane_GeneralAbility::Init() {
    BT_AbilityState::Init();
    m_generalUnit = m_unit->AsGeneral();
}

void BT_Corvane_GeneralAbility::OnStarted() {
    BeginAbility();
    QM::Messaging::Dispatch(Messages::OnGeneralAbilityUsed, m_generalUnit->Player()->IsLocalPlayer());
    ShowStart();
    QM::Messaging::Dispatch(Messages::OnExcitingBattlefieldAction, m_generalUnit->Position.Current().ToVector3());
}

void BT_Corvane_GeneralAbility::ShowStart() const {
    Present([&](BattlePresentation& view) {
        // A player who triggers the cameras gets a sequence that OnUpdated ends on completion;
        // otherwise one camera is played and a warning shown.
        if (m_generalUnit->Player()->TriggersGeneralAbilityCameras()) {
            BattleShots::Get().BeginGeneralAbilitySequence();
        } else {
            BattleShots::Get().PlayGeneralAbilityCamera(*m_generalUnit);
            view.WarnOfGeneralAbility(*m_generalUnit);
        }
    });
}

BehaviourStatus BT_Corvane_GeneralAbility::OnUpdated() {
    // Comes before the check below, so it also runs in the update in which the state ends.
    if (m_generalUnit->IsDead()) m_generalUnit->OnDeath();
    if (HasEndedWithItsUser()) return BehaviourStatus::Success;
    AdvanceTimeline();
    if (!SimulateAbility()) return BehaviourStatus::Running;
    CompleteAbility();
    if (m_generalUnit->Player()->TriggersGeneralAbilityCameras()) {
        Present([](BattleShots& shots) { shots.EndGeneralAbilitySequence(); });
    }
    return BehaviourStatus::Success;
}

void BT_Corvane_GeneralAbility::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    std::int32_t sum = UnitId() ^ (m_generalUnit && m_generalUnit->IsHeroAbilityInProgress());
    if (const AnimationEventTimeLineProgression* timeline = Timeline()) {
        // Takes raw fixed-point values, where TimelineHash takes IntValue.
        sum ^= timeline->GetDuration().RawValue ^ timeline->GetProgress().RawValue ^ timeline->GetAnimVariantIdx();
    }
    hash.Add(sum, EntitySyncHashID::BehaviorTreeHeroAbilityState);
}
