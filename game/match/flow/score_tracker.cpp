#include "game/match/flow/score_tracker.h"

#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/units/kinds/general_unit.h"
#include "game/units/kinds/unit_tower.h"

ScoreTracker::ScoreTracker() {
    m_listening.To(Messages::OnGeneralWounded, this, &ScoreTracker::OnGeneralWounded);
    m_listening.To(Messages::OnTowerDestroyed, this, &ScoreTracker::OnTowerDestroyed);
}

void ScoreTracker::Deinit() {
    m_listening.Stop();
}

void ScoreTracker::OnGeneralWounded(int playerIdx, int /*woundCount*/) {
    const Player* victim = GameManager::Instance()->GetPlayer(playerIdx);
    GeneralUnit* general = victim ? victim->GetGeneralUnit() : nullptr;
    ProcessScoreChange(playerIdx, general ? general->Ref() : nullptr);
}

void ScoreTracker::OnTowerDestroyed(int playerIdx, LockstepEntityReference* tower) {
    ProcessScoreChange(playerIdx, tower);
}

void ScoreTracker::ProcessScoreChange(int victimPlayerIdx, LockstepEntityReference* entityDamaged) {
    EntityFactionSet scoring =
        EntityFactionSet::EverythingExcept(EntityFactionSet::FactionFromPlayerIndex(victimPlayerIdx));
    scoring.Remove(EntityFaction::Neutral);
    IncrementScoreForFactions(scoring, entityDamaged);
}

void ScoreTracker::IncrementScoreForFactions(EntityFactionSet factions, LockstepEntityReference* entityDamaged) {
    for (const EntityFaction faction : factions.MemberFactions()) {
        const int points = ++m_scores[faction];
        QM::Messaging::Dispatch(Messages::OnScoreChanged, faction, points, entityDamaged);
        GameManager::Instance()->SetScoreForFaction(faction, points);
    }
}

int ScoreTracker::GetCurrentScoreForFaction(EntityFaction faction) const {
    const auto found = m_scores.find(faction);
    return found == m_scores.end() ? 0 : found->second;
}

std::optional<EntityFaction> ScoreTracker::LeadingFaction() const {
    const int first = GetCurrentScoreForFaction(EntityFaction::Team1);
    const int second = GetCurrentScoreForFaction(EntityFaction::Team2);
    if (first == second) return std::nullopt;
    return first > second ? EntityFaction::Team1 : EntityFaction::Team2;
}
