/*
 * Runs the clock of a match in lockstep steps and decides when it ends and who wins.
 * LockstepSimulate leads from the standard phase to the finish, by way of overtime if nobody leads
 * when the time is up. Each way to the finish sets the state, counts the last wounds, records the
 * score code and then sends OnMatchEnded with the winner, or with null for a tie. The same class
 * grants extra power, passes on the fall of a tower and serves forced endings for the developer
 * console.
 */
#include "game/match/flow/match_controller.h"

#include <array>

#include "engine/fixed/lock_step_entity_hash.h"
#include "engine/objects/transform.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/match/territory/player_territory.h"
#include "game/sim/entities/entity_manager.h"
#include "game/units/attacks/attack_info.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/general_unit.h"
#include "game/units/kinds/unit_tower.h"

namespace {

// It has to be one of the warning times below, as the clock grants extra power when it crosses
// that warning. The timer's alert uses it as well.
constexpr int c_extraPowerAt = 60;  // seconds left
constexpr std::array c_warningTimes{60, 30, 10, 9, 8, 7, 6, 5, 4, 3, 2, 1};

using ParticipantOf = class Player;

// Takes an entity's health down to a share of what it began with.
void ReduceTo(LockstepEntity& entity, Fixed share) {
    if (!entity.IsAttackable()) return;
    auto* attackable = static_cast<LockstepAttackable*>(entity.Attackable());
    // With 1000 initial health and a share of 0.45, an entity at 800 takes 350 damage. One at 300
    // gives -150 and is left alone, so nothing is ever healed here.
    const Fixed excess = attackable->m_currentHP - share * attackable->m_initialHP;
    if (excess > Fixed::Zero) attackable->ApplyAttack(AttackInfo({}, excess, HitFXStyle::None));
}

}  // namespace

void MatchController::Describe(engine::TypeBuilder<MatchController>& type) {
    type.Class<LockstepEntity>("MatchController");
}

void MatchController::ApplyUnitDefinition(const UnitDefinition* definition) {
    LockstepEntity::ApplyUnitDefinition(definition);
    const QM::QMDataObjectPtr& data = definition->UnitData();
    // Without data the limits and multipliers keep the values they had.
    if (!data) return;
    const Fixed two = Fixed::CreateFromInt(2);
    m_timeLimitInSeconds = data->GetInt("timeLimitInSeconds", 60);
    m_overtimeDuration = data->GetInt("overtimeDurationInSeconds", 60);
    m_resourceBoostMultiplier = data->GetFixed("resourceBoostMultiplier", two);
    m_heroResourceBoostMultiplier = data->GetFixed("heroResourceBoostMultiplier", two);
}

void MatchController::Init(LockstepEntity* parent, FixedVec3 target) {
    LockstepEntity::Init(parent, target);
    m_state = MatchState::StandardPhase;
    m_timerEnabled = true;
    m_resourceBoostActive = false;
    // ApplyUnitDefinition must have run before, since the limit is copied here.
    m_timeRemaining = Fixed::CreateFromInt(m_timeLimitInSeconds);
    m_introCameraTimeRemaining = Fixed::Zero;
    m_nextGroupIdx = -1;
    m_finalStateCode.clear();
    transform().SetPosition({});
    m_listening.Stop();
    m_listening.To(Messages::OnRequestExtraPower, this, &MatchController::OnRequestExtraPower);
}

void MatchController::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    LockstepEntity::CalcHashForSyncCheck(hash);
    hash.Add(m_timeRemaining.RawValue, EntitySyncHashID::MatchController);
    // With the generator in the hash, an extra random draw on one client shows even while the
    // clocks agree.
    hash.Add(LockstepManager::Instance()->GameRNG().CalcSyncCheckHash(), EntitySyncHashID::GameRNG);
}

// --- Clock and end

void MatchController::LockstepSimulate(Fixed timeStep) {
    if (m_state == MatchState::Finished) return;
    AdvanceClock(timeStep);
    const bool expired = m_timeRemaining <= Fixed::Zero;
    const bool overtime = m_state == MatchState::OvertimePhase;
    // In the frame in which the time runs out whoever leads wins, whatever befalls the generals.
    if (!expired && (EndByGeneralsDeath() || !overtime)) return;

    // Reached when the time is up, but also during all of overtime: there the first lead ends the
    // match at once, and a level score plays on.
    const int leader = GameManager::Instance()->GetCurrentLeaderIdx();
    if (leader >= 0) return Finish(GameManager::Instance()->GetPlayer(leader));
    if (!expired) return;
    if (overtime) {
        // The last step may overshoot to something like -0.03, so the clock is put back to zero.
        m_timeRemaining = Fixed::Zero;
        TellView([](MatchView& view) { view.OnGameFinished(); });
        return Finish(nullptr);
    }
    m_state = MatchState::OvertimePhase;
    m_timeRemaining = Fixed::CreateFromInt(m_overtimeDuration);
    TellView([](MatchView& view) { view.OnExtraTimeReached(); });
    QM::Messaging::Dispatch(Messages::OnOvertimeReached);
}

void MatchController::AdvanceClock(Fixed timeStep) {
    if (m_introCameraTimeRemaining > Fixed::Zero) {
        m_introCameraTimeRemaining -= timeStep;
        // The step in which the intro time runs out is not charged to the match clock.
        return;
    }
    // A stopped timer sends no warnings, yet the caller still checks whether a general has died.
    if (!m_timerEnabled) return;
    const Fixed before = m_timeRemaining;
    m_timeRemaining -= timeStep;
    for (const int seconds : c_warningTimes) {
        // A warning is due when the step carries the clock from above it to it or below: 60.02 to
        // 59.97 sets off 60. A clock that starts at exactly 60 does not cross it.
        if (before <= seconds || m_timeRemaining > seconds) continue;
        TellView([=](MatchView& view) { view.OnTimeRemainingThresholdReached(seconds); });
        if (seconds == c_extraPowerAt && !m_resourceBoostActive) EnableExtraPower();
    }
}

// The first player without a living general loses; so the second one wins when both fall at once.
bool MatchController::EndByGeneralsDeath() {
    const GameManager& match = *GameManager::Instance();
    for (ParticipantOf* loser : match.GetPlayers()) {
        if (loser->IsGeneralAlive()) continue;
        // Set before the tower is killed below, so that OnTowerDestroyed ignores that fall and no
        // territory advances after the end.
        m_state = MatchState::Finished;
        CountLastWounds();
        // Recorded while the loser's tower is still untouched; after the kill below, a tower that
        // had survived would be scored as fallen.
        RecordPlayerGameplayStateCode();
        EnsureTowerIsDead(*loser);
        // A match has players 0 and 1, so 1 minus the loser's index is the winner.
        QM::Messaging::Dispatch(Messages::OnMatchEnded, match.GetPlayer(1 - loser->PlayerIdx()));
        return true;
    }
    return false;
}

void MatchController::Finish(ParticipantOf* winner) {
    m_state = MatchState::Finished;
    CountLastWounds();
    RecordPlayerGameplayStateCode();
    QM::Messaging::Dispatch(Messages::OnMatchEnded, winner);
}

// The generals are stepped after the clock: the blow that ended the match would be missing from its score.
void MatchController::CountLastWounds() {
    for (const ParticipantOf* player : GameManager::Instance()->GetPlayers()) {
        if (GeneralUnit* const general = player->GetGeneralUnit()) general->CountWounds();
    }
}

void MatchController::EndByServer(ParticipantOf* winner) {
    // A result already reached in the simulation stands, and OnMatchEnded is not sent twice.
    if (m_state != MatchState::Finished) Finish(winner);
}

// What the local side conceded: its general's wounds, and one for a fallen tower; "b" when the tower still stands.
void MatchController::RecordPlayerGameplayStateCode() {
    const ParticipantOf* local = GameManager::Instance()->GetLocalPlayer();
    // The code then stays empty, as Init left it.
    if (!local) return;
    const GeneralUnit* general = local->GetGeneralUnit();
    // A missing general counts as having taken all its wounds.
    const int wounds = GeneralUnit::c_maxWounds - (general ? general->RemainingWoundsCount() : 0);
    const UnitTower* tower = GetTowerEntityForPlayer(*local);
    const bool towerStands = tower && !tower->Attackable()->IsDead;
    // One wound gives "1b" with the tower standing and "2" with it fallen. No wound gives "0" or
    // "1". A tower that cannot be found counts as fallen.
    m_finalStateCode = std::to_string(towerStands ? wounds : wounds + 1);
    if (towerStands && wounds > 0) m_finalStateCode += 'b';
}

// --- Extra power

void MatchController::EnableExtraPower() {
    // Raised before the message, so a request made in answer to it does not grant the power again.
    m_resourceBoostActive = true;
    QM::Messaging::Dispatch(Messages::OnExtraPowerGranted);
}

void MatchController::OnRequestExtraPower() {
    if (!m_resourceBoostActive) EnableExtraPower();
}

Fixed MatchController::GetHeroResourceGenMultiplier() const {
    // Depends on overtime alone; extra power granted earlier does not raise it.
    return m_state == MatchState::OvertimePhase ? m_heroResourceBoostMultiplier : Fixed::One;
}

bool MatchController::TimerShouldBeInAlertState() const {
    return m_state == MatchState::OvertimePhase || m_timeRemaining <= c_extraPowerAt;
}

// --- Towers

UnitTower* MatchController::GetTowerEntityForPlayer(const ParticipantOf& player) const {
    for (LockstepEntity* entity : EntityManager()->GetEntitiesOfType(engine::TypeInfo::Of<UnitTower>())) {
        if (entity->Player() == &player) return static_cast<UnitTower*>(entity);
    }
    return nullptr;
}

void MatchController::EnsureTowerIsDead(const ParticipantOf& player) {
    UnitTower* tower = GetTowerEntityForPlayer(player);
    if (tower && tower->IsAttackable()) static_cast<LockstepAttackable*>(tower->Attackable())->Kill();
}

void MatchController::OnTowerDestroyed(UnitTower& tower) {
    if (m_state == MatchState::Finished) return;
    ParticipantOf* local = GameManager::Instance()->GetLocalPlayer();
    ParticipantOf* remote = GameManager::Instance()->GetRemotePlayer();
    // A tower that is not the local player's is taken for the remote one's.
    const bool isLocalTower = tower.Player() == local;
    ParticipantOf& loser = isLocalTower ? *local : *remote;
    if (loser.Territory()) loser.Territory()->OnTowerDestroyed();
    (isLocalTower ? remote : local)->AdvanceTerritory();
}

// --- For the developer console

void MatchController::EndMatch(bool localPlayerWins, const std::string& winType) {
    // The shares are the most that the loser's tower and general may keep of their initial health.
    // For "1" the tower loses everything and the general keeps at most 0.75.
    struct Outcome {
        std::string_view winType;
        double towerKeeps;
        double generalKeeps;
    };
    static constexpr Outcome outcomes[] = {{"3", 0, 0},    {"2", 0, 0.45},  {"2b", 0.5, 0},
                                           {"1", 0, 0.75}, {"1b", 1, 0.45}, {"0", 1, 1}};
    // Offline only, since health changed on one client would set the two simulations apart.
    if (LockstepManager::Instance()->IsMultiplayer()) return;
    GameManager& match = *GameManager::Instance();
    ParticipantOf& loser = localPlayerWins ? *match.GetRemotePlayer() : *match.GetLocalPlayer();
    for (const Outcome& outcome : outcomes) {
        if (outcome.winType != winType) continue;
        Debug_ForceGameEnd(loser, Fixed::CreateFromDouble(outcome.towerKeeps),
                           Fixed::CreateFromDouble(outcome.generalKeeps));
    }
}

void MatchController::Debug_ForceGameEnd(ParticipantOf& loser, Fixed towerMaxHealth, Fixed generalMaxHealth) {
    if (GeneralUnit* general = loser.GetGeneralUnit()) ReduceTo(*general, generalMaxHealth);
    // Held by value, so the loop does not depend on what a tower's death does to the manager's own
    // list.
    const std::vector<LockstepEntity*> towers = EntityManager()->GetEntitiesOfType(engine::TypeInfo::Of<UnitTower>());
    for (LockstepEntity* tower : towers) {
        if (tower->Player() == &loser) ReduceTo(*tower, towerMaxHealth);
    }
    // In overtime a lead is enough, so the damage above can decide the match at the next step. The
    // single second left limits the wait if nobody leads. A finished match stays finished.
    if (m_state == MatchState::StandardPhase) m_state = MatchState::OvertimePhase;
    m_timeRemaining = Fixed::One;
}

void MatchController::Debug_KillTower(const ParticipantOf& player) {
    // Unlike after a general's death, the match may still be running, and then OnTowerDestroyed
    // also moves the territories when it hears of the fall.
    EnsureTowerIsDead(player);
}
