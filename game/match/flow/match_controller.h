#pragma once

#include "game/core/messages/listening.h"
#include "game/core/messages/messaging.h"
#include "game/sim/entities/entity.h"

class Player;
class UnitTower;

// The match's clock and referee, an entity of the simulation: both clients decide the end in the same frame. A
// general's death ends the match at once; when the time runs out the side that leads wins; on a tie overtime begins, in
// which the first lead wins.
class MatchController : public LockstepEntity {
public:
    static void Describe(engine::TypeBuilder<MatchController>& type);

    enum class MatchState { StandardPhase, OvertimePhase, Finished };

    void Init(LockstepEntity* parent, FixedVec3 target) override;
    void ApplyUnitDefinition(const UnitDefinition* definition) override;
    void LockstepSimulate(Fixed timeStep) override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

    void SetIntroCamerasDuration(Fixed seconds) { m_introCameraTimeRemaining = seconds; }  // the clock waits so long
    void SetTimerEnabled(bool enabled) { m_timerEnabled = enabled; }
    void EnableExtraPower();
    void OnTowerDestroyed(UnitTower& tower);
    int AllocateUnitGroupIdx() { return ++m_nextGroupIdx; }

    MatchState State() const { return m_state; }
    float TimeRemaining() const { return m_timeRemaining.FloatValue(); }
    bool TimerShouldBeInAlertState() const;
    Fixed GetResourceGenMultiplier() const { return m_resourceBoostActive ? m_resourceBoostMultiplier : Fixed::One; }
    Fixed GetHeroResourceGenMultiplier() const;
    Fixed GetGlobalDamageMultiplier() const { return Fixed::One; }
    void EndByServer(class Player* winner);  // nothing once it is over
    bool HasIntroFinished() const { return m_introCameraTimeRemaining <= Fixed::Zero; }
    // A client's own cameras may be done a little sooner than the clock.
    bool CardsMayBePlayed() const { return m_introCameraTimeRemaining <= Fixed(2); }
    bool MatchEnded() const { return m_state == MatchState::Finished; }
    const std::string& FinalGameplayStateCode() const { return m_finalStateCode; }  // empty until the end
    UnitTower* GetTowerEntityForPlayer(const class Player& player) const;

    // --- For the developer console
    void EndMatch(bool localPlayerWins, const std::string& winType);
    void Debug_ForceGameEnd(class Player& loser, Fixed towerMaxHealth, Fixed generalMaxHealth);
    void Debug_KillTower(const class Player& player);

private:
    void AdvanceClock(Fixed timeStep);
    bool EndByGeneralsDeath();
    void Finish(class Player* winner);
    void EnsureTowerIsDead(const class Player& player);
    void CountLastWounds();
    void RecordPlayerGameplayStateCode();
    void OnRequestExtraPower();

    int m_timeLimitInSeconds = 60;
    int m_overtimeDuration = 60;
    Fixed m_resourceBoostMultiplier = Fixed::CreateFromInt(2);
    Fixed m_heroResourceBoostMultiplier = Fixed::CreateFromInt(2);
    MatchState m_state = MatchState::StandardPhase;
    bool m_timerEnabled = true;
    bool m_resourceBoostActive = false;
    Fixed m_timeRemaining;
    Fixed m_introCameraTimeRemaining;
    int m_nextGroupIdx = -1;
    std::string m_finalStateCode;
    QM::Listening m_listening;
};
