#pragma once

#include <string>

#include "game/core/messages/messaging.h"
#include "game/match/flow/match_messages.h"

// Tells a match as a person would who watches it.
class MatchNarrator : public QM::MessageTarget {
public:
    MatchNarrator();

private:
    void OnPlayCard(PlayerDeck::CardSlot* slot);
    void OnHeroAbilityLost(PlayerDeck::CardSlot* slot);
    void OnPointOwnershipChange(Player* player);
    void OnGeneralWounded(int playerIdx, int woundCount);
    void OnTowerDestroyed(int playerIdx, LockstepEntityReference* tower);
    void OnExtraPowerGranted();
    void OnOvertimeReached();
};

std::string SideName(int playerIdx);  // as the narrator calls a player
