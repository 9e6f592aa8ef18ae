#pragma once

#include <functional>
#include <memory>

class PlayerData;

// How much the server had told of a player's balances and cards at one moment. Make one when the server has paid
// something that the client adds to them later: what it tells in between holds that already.
//
//     const auto onAnswer = [](const Prize& prize) {
//         Show(prize, [prize, told = ToldHoldings()] {  // three seconds later
//             told.Give([&] { RewardHelper::ProcessRewardItems(prize.rewards, false); });
//         });
//     };
class ToldHoldings {
public:
    ToldHoldings();  // so far, to the signed-in player
    explicit ToldHoldings(PlayerData& player);

    // Nothing has been told since. Each is false for a player who has logged out.
    bool AreBalancesLatest() const;  // nor the rest of the profile, such as XP
    bool AreCardsLatest() const;     // nor the chests

    // Adds to both what the server has paid. Where it has told them anew meanwhile, they are fetched in place of that.
    void Give(const std::function<void()>& add) const;

    bool IsPlayerThere() const;  // and not logged out

private:
    std::weak_ptr<PlayerData> m_player;
    int m_balances, m_cards;
};
