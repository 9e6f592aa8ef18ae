#pragma once

#include <map>
#include <optional>

#include "game/core/messages/listening.h"
#include "game/core/messages/messaging.h"
#include "game/sim/entities/entity_faction.h"

class LockstepEntityReference;

// The victory points of one match: each wound of a general and each fallen tower gives one to the other side.
class ScoreTracker : public QM::MessageTarget {
public:
    ScoreTracker();
    void Deinit();  // counts no further

    int GetCurrentScoreForFaction(EntityFaction faction) const;
    std::optional<EntityFaction> LeadingFaction() const;  // none on a tie

    void ProcessScoreChange(int victimPlayerIdx, LockstepEntityReference* entityDamaged);

private:
    void OnGeneralWounded(int playerIdx, int woundCount);
    void OnTowerDestroyed(int playerIdx, LockstepEntityReference* tower);
    void IncrementScoreForFactions(EntityFactionSet factions, LockstepEntityReference* entityDamaged);

    std::map<EntityFaction, int> m_scores{{EntityFaction::Team1, 0}, {EntityFaction::Team2, 0}};
    QM::Listening m_listening;
};
