#pragma once

#include <map>
#include <string>
#include <vector>

#include "server/rules/store/offers.h"

namespace server {

// What the store shows and sells to one player at this moment. Clients hide goods by the same rules.
class Shelf {
public:
    Shelf(Turn& turn, const Player& player);

    bool Shows(const Good& good) const { return ShowsAlone(good) && !IsBehindOthers(good); }
    bool Sells(const Good& good) const { return Shows(good) && !IsLocked(good); }
    bool IsBoughtOut(const Good& good) const;
    bool IsOver(const Good& good) const;  // its time, or that of its offer

    // Of a good that is on sale for some time only, when that ends. Asking for the first time begins it.
    void BeginTimeOnSale(const Good& good);
    Json PurchasesToJson() const;
    Json TimersToJson() const;

private:
    enum class Timer { None, Running, Over };
    Timer TimerOf(const Good& good) const;
    bool ShowsAlone(const Good& good) const;
    bool IsBehindOthers(const Good& good) const;  // of its group only that of the highest tier is shown
    bool IsLocked(const Good& good) const;        // shown, with the tier that will unlock it
    bool IsSwitchedOn(const Good& good) const;

    Turn& m_turn;
    const Player& m_player;
    const Profile m_profile;
    const std::vector<OfferRun> m_offers;
    std::map<std::string, int64_t, std::less<>> m_purchases;  // by store id
    std::map<std::string, int64_t, std::less<>> m_timers;     // when each ends
};

// Counts the purchase against the good's limit.
void CountPurchase(Turn& turn, const Player& player, const Good& good);

}  // namespace server
