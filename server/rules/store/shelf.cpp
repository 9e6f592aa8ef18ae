/*
 * Decides which goods one player sees and can buy. The constructor reads the purchases, the sale
 * timers and the running offers once, and the tests then answer from that snapshot, so a purchase
 * counted later by CountPurchase doesn't reach a Shelf that already exists. ShowsAlone judges a
 * good by itself, and IsBehindOthers then compares it with the others of its group.
 */
#include "server/rules/store/shelf.h"

#include <algorithm>

#include "server/rules/events.h"

namespace server {

Shelf::Shelf(Turn& turn, const Player& player)
    : m_turn(turn), m_player(player), m_profile(player.Load()), m_offers(RunningOffers(turn)) {
    for (const Row& row : turn.database.All("SELECT good, count FROM purchases WHERE player = ?", {player.Id()})) {
        m_purchases[row.Text(0)] = row.Int(1);
    }
    for (const Row& row : turn.database.All("SELECT good, ends_at FROM store_timers WHERE player = ?", {player.Id()})) {
        m_timers[row.Text(0)] = row.Int(1);
    }
}

bool Shelf::IsBoughtOut(const Good& good) const {
    const auto bought = m_purchases.find(good.Id());
    return bought != m_purchases.end() && good.PurchaseLimit() && bought->second >= *good.PurchaseLimit();
}

// A timer ends at its exact time: when now equals the stored end, it is Over. A stored timer is
// disregarded once the good has no time on sale.
Shelf::Timer Shelf::TimerOf(const Good& good) const {
    const auto timer = m_timers.find(good.Id());
    if (timer == m_timers.end() || !good.TimeOnSale()) return Timer::None;
    return m_turn.now < timer->second ? Timer::Running : Timer::Over;
}

bool Shelf::IsOver(const Good& good) const {
    const auto covers = [&](const OfferRun& offer) { return offer.Covers(good); };
    return TimerOf(good) == Timer::Over || (good.ComesWithOffers() && std::ranges::none_of(m_offers, covers));
}

bool Shelf::ShowsAlone(const Good& good) const {
    if (IsBoughtOut(good) || IsOver(good) || !IsSwitchedOn(good)) return false;
    // A running timer keeps a pack on sale in other tiers, too.
    return !good.IsPack() || good.IsOfferedIn(m_profile.tier) || TimerOf(good) == Timer::Running;
}

bool Shelf::IsSwitchedOn(const Good& good) const {
    if (!good.HasTag("customVisibility")) return true;
    if (good.IsPass()) return !HasSeasonPass(m_turn, m_player);
    return std::ranges::count(GoodsShownByEvents(m_turn), good.Id()) > 0;
}

// It asks ShowsAlone, not Shows, so that a good which is itself hidden hides nothing. With lowest
// tiers 2, 4 and 6 in a group and the last bought out, 4 is shown and 2 stays behind it. Equal
// tiers don't hide each other.
bool Shelf::IsBehindOthers(const Good& good) const {
    if (good.TierGroup().empty()) return false;
    const auto isBefore = [&](const Good& other) {
        return other.TierGroup() == good.TierGroup() && other.LowestTier() > good.LowestTier() && ShowsAlone(other);
    };
    return std::ranges::any_of(AllGoods(m_turn.data), isBefore);
}

bool Shelf::IsLocked(const Good& good) const {
    return !good.IsPack() && good.LowestTier() > m_profile.highestTier;
}

// The good must have a time on sale. Both the insert and emplace leave an earlier end alone, so
// asking again doesn't prolong the sale.
void Shelf::BeginTimeOnSale(const Good& good) {
    const int64_t end = m_turn.now + good.TimeOnSale().value();
    m_turn.database.Run("INSERT OR IGNORE INTO store_timers VALUES (?, ?, ?)", {m_player.Id(), good.Id(), end});
    m_timers.emplace(good.Id(), end);
}

Json Shelf::PurchasesToJson() const {
    Json purchases = Json::Array();
    for (const auto& [good, count] : m_purchases) {
        purchases.Add(Json::Object({{"virtualGoodCode", good}, {"count", count}}));
    }
    return purchases;
}

Json Shelf::TimersToJson() const {
    Json timers = Json::Object({{"expiry", Json::Object()}});
    for (const auto& [good, end] : m_timers) timers["expiry"][good] = Json::Object({{"timerEnd", end}});
    return timers;
}

void CountPurchase(Turn& turn, const Player& player, const Good& good) {
    turn.database.Run("INSERT INTO purchases VALUES (?, ?, 1) ON CONFLICT DO UPDATE SET count = count + 1",
                      {player.Id(), good.Id()});
}

}  // namespace server
