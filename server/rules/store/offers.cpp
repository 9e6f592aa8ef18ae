#include "server/rules/store/offers.h"

#include <algorithm>
#include <cmath>

#include "server/data/day.h"
#include "server/play/feature.h"
#include "server/rules/chests/contents.h"
#include "server/rules/reward_items.h"
#include "server/rules/store/shelf.h"

namespace server {
namespace {

constexpr int64_t kClaimableAfterEnd = 7 * kMillisecondsADay;

// In single precision, as clients read the factors.
int64_t Scaled(int64_t amount, const Json& factor) {
    return static_cast<int64_t>(std::floor(static_cast<float>(amount) * static_cast<float>(factor.AsDouble(1))));
}

// --- The player's part

struct LadderEntry {
    int64_t enrolledAt = 0;
    int tier = 1;  // whose ladder it is
    int64_t steps = 0;
    std::vector<int64_t> claimed;
};

std::optional<LadderEntry> LoadEntry(Turn& turn, const Player& player, std::string_view offerId) {
    const std::optional<Row> row = turn.database.First(
        "SELECT enrolled_at, tier, steps FROM offer_entries WHERE player = ? AND offer = ?", {player.Id(), offerId});
    if (!row) return std::nullopt;
    LadderEntry entry{row->Int(0), static_cast<int>(row->Int(1)), row->Int(2), {}};
    for (const Row& claim :
         turn.database.All("SELECT reward FROM offer_claims WHERE player = ? AND offer = ? ORDER BY reward",
                           {player.Id(), offerId})) {
        entry.claimed.push_back(claim.Int(0));
    }
    return entry;
}

void Enroll(Turn& turn, const Player& player, const OfferRun& offer) {
    turn.database.Run("INSERT OR IGNORE INTO offer_entries VALUES (?, ?, ?, ?, 0)",
                      {player.Id(), offer.Id(), turn.now, player.Load().tier});
}

int64_t EarnedRewards(const OfferRun& offer, const LadderEntry& entry) {
    const int64_t steps = std::max<int64_t>(1, offer.Config()["ladderStepsBetweenRewards"].AsInt());
    return std::min<int64_t>(entry.steps / steps, std::ssize(offer.LadderRewards(entry.tier).Items()));
}

bool HasRewardsLeft(Turn& turn, const Player& player, const OfferRun& offer) {
    const std::optional<LadderEntry> entry = LoadEntry(turn, player, offer.Id());
    return entry && EarnedRewards(offer, *entry) > std::ssize(entry->claimed);
}

// --- As clients get them

// The good with all that belongs to it: the catalogue doesn't have it.
Json CompleteGood(const GameData& data, const Good& good) {
    Json complete = Json::Object({{"virtualGood", good.ForCatalogue()}, {"rewardDef", good.RewardDefinition()}});
    const std::string& chest = good.Rewards().At(0)["instantGachaBoxId"].AsString();
    const Json kinds = KindsForClients(data);
    for (const Json& kind : kinds.Items()) {
        if (kind["gachaBoxType"].AsString() == chest) complete["gachaDef"] = kind;
    }
    return complete;
}

Json DescribeOffer(Turn& turn, const Shelf& shelf, const OfferRun& offer) {
    Json config = offer.Config();
    if (offer.HasLadder()) {
        config["ladderRewards"] = Json::Array();
        for (int tier = 1; tier <= turn.data.TierCount(); ++tier) {
            config["ladderRewards"].Add(offer.LadderRewards(tier));
        }
    }
    Json described = Json::Object({{"offerInstanceId", offer.Id()},
                                   {"status", offer.Time().IsOn(turn.now) ? "running" : "ended"},
                                   {"endDate", IsoTime(offer.Time().end)},
                                   {"config", config}});
    for (const Json& id : offer.Config()["targetItems"].Items()) {
        const Good good = FindGood(turn.data, id.AsString()).value();
        for (const Price& cost : offer.Costs(good)) {
            described["modifiedCosts"][good.Id()].Add(
                Json::Object({{"currencyType", cost.currency}, {"amount", cost.amount}}));
        }
        if (const Json rewards = offer.Rewards(good); rewards != good.Rewards()) {
            described["modifiedRewards"][good.Id()] = rewards;
        }
        if (good.ComesWithOffers() && !shelf.IsBoughtOut(good)) {
            described["customVirtualGoods"][good.Id()] = CompleteGood(turn.data, good);
        }
    }
    return described;
}

Json GetOffers(Call& call) {
    const Shelf shelf(call, call.player);
    Json answer = Json::Object({{"globalOffers", Json::Array()}, {"currentPlayerOfferEntries", Json::Array()}});
    for (const OfferRun& offer : OffersWithin(call.data, call.now - kClaimableAfterEnd, call.now + 1)) {
        if (!offer.Time().IsOn(call.now) && !HasRewardsLeft(call, call.player, offer)) continue;
        answer["globalOffers"].Add(DescribeOffer(call, shelf, offer));
        if (Json entry = OfferEntry(call, call.player, offer.Id()); !entry.IsNull()) {
            answer["currentPlayerOfferEntries"].Add(std::move(entry));
        }
    }
    return answer;
}

OfferRun LadderNamed(Call& call, int64_t from) {
    for (const OfferRun& offer : OffersWithin(call.data, from, call.now + 1)) {
        if (offer.Id() == call.Text("offerInstanceId") && offer.HasLadder()) return offer;
    }
    throw OfferIsOver();
}

Json EnrollForOffers(Call& call) {
    const OfferRun offer = LadderNamed(call, call.now);
    Enroll(call, call.player, offer);
    return Json::Object({{"newEnrollment", OfferEntry(call, call.player, offer.Id())}});
}

Json ClaimOfferReward(Call& call) {
    const OfferRun offer = LadderNamed(call, call.now - kClaimableAfterEnd);
    const std::optional<LadderEntry> entry = LoadEntry(call, call.player, offer.Id());
    const int64_t reward = call.Int("rewardIndex");
    if (!entry || reward >= EarnedRewards(offer, *entry)) throw Refusal("REWARD_NOT_EARNED");
    if (std::ranges::count(entry->claimed, reward) > 0) throw Refusal("REWARD_ALREADY_CLAIMED");
    call.database.Run("INSERT INTO offer_claims VALUES (?, ?, ?)", {call.player.Id(), offer.Id(), reward});
    const Json& item = offer.LadderRewards(entry->tier).At(reward);
    Json answer = Json::Object({{"awardedReward", GrantReward(call, call.player, item)}});
    call.player.Track("offer_ladderReward", answer);
    answer["contextAgnosticPayloads"]["playerOfferEntryRecord"] = OfferEntry(call, call.player, offer.Id());
    return answer;
}

// --- Beginning and end

void TellOfChanges(World& world) {
    std::string running;
    for (const OfferRun& offer : OffersWithin(world.data, world.Now(), world.Now() + 1)) running += offer.Id() + ' ';
    if (world.HasChanged("offers", running)) world.callers.PushToAll("Offers_ForceRefetch", Json::Object());
}

// --- The data's check

void CheckOfferLadder(const DataCheck& config, const GameData& data) {
    config["ladderStepsBetweenRewards"].Int(1, 100);
    int tier = 1;
    for (const DataCheck& rewards : config["ladderRewards"].Items(1, data.TierCount())) {
        for (const DataCheck& reward : rewards.Items(1, 20)) {
            reward.Require(reward.Value().Has("currencyType") || reward.Value().Has("unitId"),
                           "a ladder shows only currencies and cards");
            CheckReward(reward, data, tier);
        }
        ++tier;
    }
}

void CheckOffers(const DataCheck& file, const GameData& data) {
    Calendar::Check(file);
    for (const DataCheck& offer : file["offers"].Items(1)) {
        offer["name"].Text();
        Calendar::CheckRuns(offer["runs"], file["days"].Value().AsInt());
        const DataCheck config = offer["config"];
        for (const DataCheck& id : config["targetItems"].Items(1)) {
            id.Require(FindGood(data, id.Text()).has_value(), "the store has no such good");
        }
        if (config.Value().Has("bonusFactor")) config["bonusFactor"].Number(1, 10);
        if (config.Value().Has("discountFactor")) config["discountFactor"].Number(0.1, 1);
        if (config.Value().Has("hasProgression")) CheckOfferLadder(config, data);
    }
    const Calendar calendar(file.Value());
    for (int64_t day = 0; day < file["days"].Value().AsInt(); ++day) {
        const int64_t noon = MidnightOf(file["firstDay"].Value().AsString()).value_or(0) + day * kMillisecondsADay;
        file.Require(!OffersWithin(data, noon, noon + 1).empty(), "nothing runs on day " + std::to_string(day));
    }
}

}  // namespace

OfferRun::OfferRun(const Json& offer, const Calendar::Run& run)
    : m_offer(&offer), m_run(run), m_id(RunId(offer["name"].AsString(), run)) {}

bool OfferRun::Covers(const Good& good) const {
    return std::ranges::any_of(Config()["targetItems"].Items(),
                               [&](const Json& id) { return id.AsString() == good.Id(); });
}

std::vector<Price> OfferRun::Costs(const Good& good) const {
    std::vector<Price> costs;
    for (const auto& [currency, amount] : good.Costs().Members()) {
        if (currency != kSoftCurrency && currency != kHardCurrency) continue;
        const int64_t lowered = std::max<int64_t>(1, Scaled(amount.AsInt(), Config()["discountFactor"]));
        if (lowered < amount.AsInt()) costs.push_back({currency, lowered});
    }
    return costs;
}

Json OfferRun::Rewards(const Good& good) const {
    Json rewards = Json::Array();
    for (const Json& item : good.Rewards().Items()) {
        Json& reward = rewards.Add(item);
        if (item.Has("currencyType"))
            reward["amountToGive"] = Scaled(item["amountToGive"].AsInt(), Config()["bonusFactor"]);
    }
    return rewards;
}

const Json& OfferRun::LadderRewards(int tier) const {
    return AtOrLast(Config()["ladderRewards"], tier - 1);
}

std::vector<OfferRun> OffersWithin(const GameData& data, int64_t from, int64_t until) {
    const Json& file = data.File("offers");
    const Calendar calendar(file);
    std::vector<OfferRun> offers;
    for (const Json& offer : file["offers"].Items()) {
        for (const Calendar::Run& run : calendar.RunsWithin(offer["runs"], from, until))
            offers.emplace_back(offer, run);
    }
    return offers;
}

std::vector<OfferRun> RunningOffers(const Turn& turn) {
    return OffersWithin(turn.data, turn.now, turn.now + 1);
}

Refusal OfferIsOver() {
    Refusal refusal("");
    refusal.error = Json::Object({{"OFFER_EXPIRED_OR_UNKNOWN", true}});  // clients take the first key as the code
    return refusal;
}

void AddLadderStep(Turn& turn, const Player& player, const OfferRun& offer) {
    Enroll(turn, player, offer);
    turn.database.Run("UPDATE offer_entries SET steps = steps + 1 WHERE player = ? AND offer = ?",
                      {player.Id(), offer.Id()});
}

Json OfferEntry(Turn& turn, const Player& player, std::string_view offerId) {
    const std::optional<LadderEntry> entry = LoadEntry(turn, player, offerId);
    if (!entry) return {};
    Json claimed = Json::Array();
    for (const int64_t reward : entry->claimed) claimed.Add(reward);
    return Json::Object({{"offerInstanceId", offerId},
                         {"status", "active"},
                         {"timeEnrolled", IsoTime(entry->enrolledAt)},
                         {"state", Json::Object({{"finalized", false},
                                                 {"progression", entry->steps},
                                                 {"tierLock", entry->tier},
                                                 {"claimedRewards", claimed}})}});
}

Feature OffersFeature() {
    const Attribute offer = Attribute::Text("offerInstanceId");
    return {
        .name = "offers",
        .rules = {{"Offers_GetOffers", {}, GetOffers},
                  {"Offers_EnrollPlayer", {offer}, EnrollForOffers},
                  {"Offers_ClaimLadderReward", {offer, Attribute::Int("rewardIndex", 0, INT32_MAX)}, ClaimOfferReward}},
        .tables = {R"(CREATE TABLE offer_entries (player TEXT, offer TEXT, enrolled_at INTEGER, tier INTEGER,
                       steps INTEGER, PRIMARY KEY (player, offer)))",
                   "CREATE TABLE offer_claims (player TEXT, offer TEXT, reward INTEGER, PRIMARY KEY (player, offer, "
                   "reward))"},
        .dataFile = "offers",
        .checkData = CheckOffers,
        .onTick = TellOfChanges,
    };
}

}  // namespace server
