#pragma once

#include <functional>
#include <memory>

#include "game/player/model/player_requests.h"

// What the server answered to one upgrade. The dialog hands it to the model piece by piece, as its animations get
// there; each piece counts once, and none for a player who has left or whose profile has come anew since.
class CardUpgrade {
public:
    // None for an answer with an error, or without its card or balances.
    static std::shared_ptr<CardUpgrade> Read(const services::BackendAnswer& answer, PlayerData& player);
    CardUpgrade(UpgradedUnit answer, PlayerData& player);

    const std::shared_ptr<LevelUpInfo>& LevelUp() const { return m_answer.playerLevelUp; }  // may be none
    bool IsOfLevel() const { return m_answer.upgradeType == "Level"; }

    void GiveCard();
    void GiveXP();
    void GiveBalancesAndLevel();  // less a level-up's reward
    void GiveTheRest();           // with it

    // Lets the XP fly to the player's level. Both are called once, in this order: at once where nothing can fly, and
    // also when the flight never tells of its end.
    static void ConveyXP(std::function<void()> onFirstArrived, std::function<void()> onAllArrived);

private:
    PlayerData* Recipient() const;

    UpgradedUnit m_answer;
    ToldHoldings m_toldBefore;
    bool m_hasGivenXP = false;
    bool m_hasGivenBalances = false;
};
