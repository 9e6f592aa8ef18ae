#include <algorithm>
#include <set>

#include "server/data/day.h"
#include "server/rules/chests/contents.h"
#include "server/rules/events/runs.h"
#include "server/rules/reward_items.h"
#include "server/rules/store/goods.h"

namespace server {
namespace {

void CheckTheme(const DataCheck& ui) {
    const std::string& type = ui["type"].Text();
    if (type == "Banner") {
        ui["bannerConfig"]["bannerId"].Text();
        return;
    }
    ui["type"].Require(type == "Generic", "expected \"Generic\" or \"Banner\"");
    for (const char* text : {"title", "groupTitle", "description"}) ui["genericConfig"]["strings"][text].Text();
    ui["genericConfig"]["colors"].Members();
}

void CheckCost(const DataCheck& cost, std::string_view amount) {
    CheckCurrency(cost["currencyType"]);
    cost[amount].Int(1);
}

// Rungs are shown with one reward at most, and the ladder ends with its last reward.
void CheckRungs(const DataCheck& ladder, const GameData& data) {
    const int64_t rungs = ladder["maxWins"].Int(1, 50);
    ladder["lives"].Int(1, 10);
    const std::vector<DataCheck> rewards = ladder["rewards"].Items(rungs, rungs);
    for (const DataCheck& rung : rewards) {
        const bool isLast = &rung == &rewards.back();
        for (const DataCheck& reward : rung.Items(isLast ? 1 : 0, 1)) CheckReward(reward, data);
    }
    if (!ladder.Value().Has("purchaseLives")) return;
    for (const DataCheck& life : ladder["purchaseLives"].Items(1)) CheckCost(life, "cost");
}

int64_t MostGems(const Json& ladder, const GameData& data, int tier) {
    int64_t gems = 0;
    for (const Json& rung : ladder["rewards"].Items()) {
        for (const Json& item : rung.Items()) {
            const Json& reward = RewardAtTier(item, tier);
            if (reward["currencyType"].AsString() == kHardCurrency) gems += reward["amountToGive"].AsInt();
            const std::string& chest = reward["instantGachaBoxId"].AsString();
            const Json contents = chest.empty() ? Json() : ContentsOf(data, {chest, tier});
            const Json& drop = contents["currencies"][kHardCurrency];
            gems += drop["guaranteed"].AsInt() + drop["randomRange"].AsInt();
        }
    }
    return gems;
}

void CheckEntry(const DataCheck& config, const GameData& data) {
    if (!config["entry"].Value().Has("cost")) return;
    config["entry"]["freeEntries"]["numberPerEvent"].Int();
    for (const DataCheck& cost : config["entry"]["cost"]["varying"].Items(1)) {
        CheckCost(cost, "amount");
        if (cost["currencyType"].Value() != Json(kHardCurrency)) continue;
        for (int tier = 1; tier <= data.TierCount(); ++tier) {
            const int64_t gems = MostGems(config["progression"]["battleLadder"].Value(), data, tier);
            cost.Require(gems < cost["amount"].Value().AsInt(), "the ladder gives more gems than it costs");
        }
    }
}

void CheckDeck(const DataCheck& deck, const GameData& data) {
    std::set<std::string> seen;
    const auto check = [&](const DataCheck& card, bool isGeneral) {
        data.CheckCard(card["unitId"], isGeneral);
        card["unitLevel"].Int(1);
        card.Require(seen.insert(card["unitId"].Value().AsString()).second, "is in the deck twice");
    };
    check(deck["general"], true);
    for (const DataCheck& card : deck["units"].Items(kDeckSize, kDeckSize)) check(card, false);
}

void CheckStoreEffects(const DataCheck& config, const GameData& data) {
    const DataCheck store = config["store"];
    std::set<std::string> shown;
    const auto requireGood = [&](const DataCheck& id) {
        id.Require(FindGood(data, id.Text()).has_value(), "the store has no such good");
    };
    for (const DataCheck& id : store["showDynamicStoreItems"]["virtualGoods"].Items(1)) {
        requireGood(id);
        const std::optional<Good> good = FindGood(data, id.Value().AsString());
        id.Require(!good || good->HasTag("customVisibility"), "is always on sale: it lacks \"customVisibility\"");
        shown.insert(id.Value().AsString());
    }
    const auto requireShown = [&](const DataCheck& id) {
        id.Require(shown.contains(id.Text()), "the event doesn't show this good");
    };
    if (store.Value().Has("replaceStoreIds")) {
        for (const DataCheck& one : store["replaceStoreIds"]["replacements"].Items()) {
            requireGood(one["replace"]);
            requireShown(one["with"]);
        }
    }
    if (!config.Value().Has("shardCollection")) return;
    CheckCurrency(config["shardCollection"]["currency"]);
    for (const DataCheck& id : config["shardCollection"]["virtualGoods"].Items(1)) requireShown(id);
}

// What clients know of a match's settings; anything else would change nothing.
void CheckMatchSettings(const DataCheck& settings, const GameData& data) {
    for (const auto& [name, value] : settings.Members()) {
        if (name == "gameSpeedMultiplier") {
            value.Number(0.5, 3);
        } else if (name == "structureLevelOverride") {
            value.Int(1);
        } else if (name == "arenaEnvOverride") {
            value.Text();
        } else if (name == "riftdoorUnits") {
            for (const DataCheck& card : value["units"].Items(1)) {
                data.CheckCard(card["unitId"], false);
                card["level"].Int(1);
            }
        } else {
            value.Require(false, "no such setting");
        }
    }
}

void CheckEvent(const DataCheck& event, const GameData& data, int64_t days) {
    event["eventId"].Text();
    Calendar::CheckRuns(event["runs"], days);
    const DataCheck config = event["config"];
    CheckTheme(config["ui"]);
    if (config.Value().Has("store")) CheckStoreEffects(config, data);
    if (config["ui"]["type"].Value() == "Banner") return;
    CheckMatchSettings(event["match"], data);
    CheckRungs(config["progression"]["battleLadder"], data);
    CheckEntry(config, data);
    if (config.Value().Has("presetDeckData")) CheckDeck(config["presetDeckData"]["presetDeck"], data);
}

// Everything begins and ends at midnight, so a look at each day is enough. A run that was called off counts, too: that
// may be done to any.
void CheckCycle(const DataCheck& file) {
    Json ladders = Json::Array();
    for (const Json& event : file.Value()["events"].Items()) {
        if (event["config"]["ui"]["type"].AsString() == "Banner") continue;
        for (const Json& run : event["runs"].Items()) ladders.Add(run);
    }
    const Calendar calendar(file.Value());
    const int64_t start = MidnightOf(file["firstDay"].Value().AsString()).value_or(0);
    for (int64_t day = 0; day < file["days"].Value().AsInt(); ++day) {
        const int64_t now = start + day * kMillisecondsADay;
        const auto begins = [&](const Calendar::Run& run) { return run.begin > now; };
        file.Require(!calendar.RunsWithin(ladders, now, now + 1).empty(),
                     "no event runs on day " + std::to_string(day));
        file.Require(std::ranges::any_of(calendar.RunsWithin(ladders, now, now + 4 * kMillisecondsADay + 1), begins),
                     "none begins within four days of day " + std::to_string(day));
    }
}

}  // namespace

void CheckEvents(const DataCheck& file, const GameData& data) {
    Calendar::Check(file);
    file["killSwitch"].Bool();
    file["killSwitchMessage"].Text();
    for (const DataCheck& run : file["calledOff"].Items()) {
        run.Require(FindEventRun(data, run.Text()).has_value(), "the calendar has no such event");
    }
    for (const DataCheck& event : file["events"].Items(1)) CheckEvent(event, data, file["days"].Value().AsInt());
    CheckCycle(file);
}

}  // namespace server
