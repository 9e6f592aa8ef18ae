#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "server/data/calendar.h"
#include "server/rules/store.h"
#include "server/rules/store/goods.h"

namespace server {

// One run of an offer of content/server/offers.json.
class OfferRun {
public:
    OfferRun(const Json& offer, const Calendar::Run& run);

    const std::string& Id() const { return m_id; }
    const Calendar::Run& Time() const { return m_run; }
    bool Covers(const Good& good) const;
    bool HasLadder() const { return Config()["hasProgression"].AsBool(); }

    // What a good that it covers costs and gives under it. The costs are those that it changes.
    std::vector<Price> Costs(const Good& good) const;
    Json Rewards(const Good& good) const;

    const Json& Config() const { return (*m_offer)["config"]; }
    const Json& LadderRewards(int tier) const;

private:
    const Json* m_offer;
    Calendar::Run m_run;
    std::string m_id;
};

std::vector<OfferRun> OffersWithin(const GameData& data, int64_t from, int64_t until);
std::vector<OfferRun> RunningOffers(const Turn& turn);
Refusal OfferIsOver();  // also for an offer that never was

// Steps on the player's ladder under this offer. Whoever isn't enrolled is now.
void AddLadderStep(Turn& turn, const Player& player, const OfferRun& offer);
// As clients know it, for "contextAgnosticPayloads"; null for who isn't enrolled.
Json OfferEntry(Turn& turn, const Player& player, std::string_view offerId);

}  // namespace server
