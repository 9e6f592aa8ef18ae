#include "server/rules/events.h"

#include <algorithm>

#include "server/data/day.h"
#include "server/play/feature.h"
#include "server/rules/events/entries.h"

namespace server {
namespace {

Json DescribeEvent(const Turn& turn, const EventRun& run) {
    Json config = run.Config();
    const bool isOver = !run.Time().IsOn(turn.now);
    if (isOver && config.Has("store")) config.Erase("store");  // an old run would hide the goods of the new one
    return Json::Object({{"eventInstanceId", run.Id()},
                         {"status", isOver ? "ended" : "active"},
                         {"startDate", IsoTime(run.Time().begin)},
                         {"endDate", IsoTime(run.Time().end)},
                         {"config", config}});
}

Json Announce(const EventRun& run) {
    return Json::Object({{"eventId", run.EventId()},
                         {"startDate", IsoTime(run.Time().begin)},
                         {"duration_hrs", (run.Time().end - run.Time().begin) / kMillisecondsAnHour},
                         {"uiConfig", run.Config()["ui"]}});
}

// What runs, and what has ended, however long ago, while the player still has an unfinished entry in it.
std::vector<EventRun> EventsFor(Turn& turn, const std::vector<EventEntry>& entries) {
    std::vector<EventRun> events = RunningEvents(turn);
    const auto isListed = [&](const std::string& id) {
        return std::ranges::any_of(events, [&](const EventRun& run) { return run.Id() == id; });
    };
    for (const EventEntry& entry : entries) {
        if (entry.finalized || isListed(entry.eventInstanceId)) continue;
        if (const auto ended = FindEventRun(turn.data, entry.eventInstanceId)) events.push_back(*ended);
    }
    return events;
}

Json GetEvents(Call& call) {
    if (EventsAreSwitchedOff(call.data)) {
        return Json::Object({{"declined", true}, {"declinedMsg", call.data.File("events")["killSwitchMessage"]}});
    }
    Json answer = Json::Object({{"hourStamp", call.now / kMillisecondsAnHour},
                                {"eventInstances", Json::Array()},
                                {"playerEntries", Json::Array()},
                                {"futureEvents", Json::Array()}});
    const std::vector<EventEntry> entries = EntriesOf(call, call.player);
    for (const EventRun& run : EventsFor(call, entries)) {
        answer["eventInstances"].Add(DescribeEvent(call, run));
        for (const EventEntry& entry : entries) {  // the finished ones count for the next price
            if (entry.eventInstanceId == run.Id()) answer["playerEntries"].Add(entry.ToJson(run));
        }
    }
    for (const EventRun& run : NextEvents(call)) {
        if (!run.IsBanner()) answer["futureEvents"].Add(Announce(run));
    }
    return answer;
}

std::optional<EventRun> FindRunning(const Turn& turn, std::string_view eventInstanceId) {
    for (const EventRun& run : RunningEvents(turn)) {
        if (run.Id() == eventInstanceId) return run;
    }
    return std::nullopt;
}

EventRun RunningLadder(const Call& call) {
    const std::optional<EventRun> run = FindRunning(call, call.Text("eventInstanceId"));
    if (!run || run->Ladder().IsNull()) throw Refusal("EVENT_NOT_RUNNING");
    return *run;
}

bool MayEnterAgain(const EventRun& run, const std::vector<EventEntry>& entries) {
    const int64_t most = run.Config()["entry"]["maxLadderCompletions"].AsInt();
    const auto isWon = [&](const EventEntry& entry) { return entry.wins >= run.Ladder()["maxWins"].AsInt(); };
    return most < 1 || std::ranges::count_if(entries, isWon) < most;
}

// Whoever has an entry in play gets that one, at no cost: the answer to the first request may have been lost.
Json EnterEvent(Call& call) {
    const EventRun run = RunningLadder(call);
    if (const auto active = ActiveEntry(call, call.player, run.Id())) {
        return Json::Object({{"newEnrollment", active->ToJson(run)}});
    }
    const std::vector<EventEntry> before = EntriesOf(call, call.player, run.Id());
    if (!MayEnterAgain(run, before)) throw Refusal("NO_MORE_ENTRIES");
    Json answer = Json::Object();
    if (const std::optional<Price> cost = run.EntryCost(std::ssize(before))) {
        if (call.Text("currencyCode") != cost->currency) throw Refusal("WRONG_CURRENCY");
        call.player.Spend(cost->currency, cost->amount);
        answer["costPaid"] = Json::Object({{"currencyType", cost->currency}, {"amount", cost->amount}});
    }
    answer["newEnrollment"] = AddEntry(call, call.player, run.Id(), std::ssize(before) + 1).ToJson(run);
    return answer;
}

EventEntry EntryOfRequest(Call& call) {
    for (EventEntry& entry : EntriesOf(call, call.player, call.Text("eventInstanceId"))) {
        if (entry.number == call.Int("entryNumber")) return std::move(entry);
    }
    throw Refusal("NO_SUCH_ENTRY");
}

Json BuyLife(Call& call) {
    const EventRun run = RunningLadder(call);
    EventEntry entry = EntryOfRequest(call);
    const Json& offer = run.LifeOffer(entry.wins);
    if (entry.finalized || entry.HasLivesLeft(run.Ladder())) throw Refusal("NO_LIFE_NEEDED");
    if (entry.wins == 0 || offer.IsNull()) throw Refusal("NO_LIFE_FOR_SALE");
    if (call.Text("currencyCode") != offer["currencyType"].AsString()) throw Refusal("WRONG_CURRENCY");
    call.player.Spend(offer["currencyType"].AsString(), offer["cost"].AsInt());
    entry.boughtLives += offer["lifeCount"].AsInt(1);
    SaveEntry(call, entry);
    return Json::Object({{"currencyType", offer["currencyType"]},
                         {"costPaid", offer["cost"]},
                         {"oid", entry.id},
                         {"newState", entry.StateToJson()}});
}

// Also of what is finished, over, or switched off: who has reached a rung gets its reward.
Json ClaimReward(Call& call) {
    EventEntry entry = EntryOfRequest(call);
    const std::optional<EventRun> run = FindEventRun(call.data, entry.eventInstanceId);
    const Json& rung = call.attributes["claimData"]["battleLadder"]["ladderIdx"];
    if (!run || !rung.IsInt() || rung.AsInt() < 0) throw Refusal("INVALID_ATTRIBUTE");
    const Json awarded = ClaimRung(call, call.player, entry, run->Ladder(), rung.AsInt());
    return Json::Object(
        {{"result", Json::Object({{"oid", entry.id}, {"awarded", awarded}, {"newState", entry.StateToJson()}})}});
}

Json UpdateEntry(Call& call) {
    EventEntry entry = EntryOfRequest(call);
    entry.finalized = entry.finalized || call.attributes["markFinalized"].AsInt() != 0;
    SaveEntry(call, entry);
    return Json::Object({{"success", true}});
}

void CountForEntry(Turn& turn, Player& player, const SettledBattle& battle, Json& matchResult) {
    if (battle.eventEntry.empty() || !battle.counts || battle.Own().outcome == Outcome::Tie) return;
    for (EventEntry& entry : EntriesOf(turn, player)) {
        if (entry.id != battle.eventEntry) continue;
        const std::optional<EventRun> run = FindEventRun(turn.data, entry.eventInstanceId);
        if (run) CountEventBattle(turn, entry, run->Ladder(), battle.Own().outcome == Outcome::Win, matchResult);
    }
}

// --- For developers

Json WipeEntries(Call& call) {
    call.database.Run("DELETE FROM event_claims WHERE entry IN (SELECT id FROM event_entries WHERE player = ?)",
                      {call.player.Id()});
    call.database.Run("DELETE FROM event_entries WHERE player = ?", {call.player.Id()});
    return {};
}

Json FakeProgress(Call& call) {
    const std::optional<EventRun> run = FindEventRun(call.data, call.Text("eventInstanceId"));
    std::optional<EventEntry> entry = ActiveEntry(call, call.player, call.Text("eventInstanceId"));
    const std::optional<Json> progress = Json::Parse(call.Text("progressData"));
    if (!run || !entry || !progress) throw Refusal("NO_SUCH_ENTRY");
    Json answer = Json::Object();
    CountEventBattle(call, *entry, run->Ladder(), progress->Get("battleResult").AsString() == "WIN", answer);
    return answer;
}

// --- Changes while clients are connected

void TellOfEventChanges(World& world) {
    const bool isOff = EventsAreSwitchedOff(world.data);
    const bool hasChanged = world.changedFiles.erase("events") > 0;
    if (world.HasChanged("events are off", isOff ? "yes" : "no")) {
        const Json message = Json::Object({{"killSwitchMsg", world.data.File("events")["killSwitchMessage"]}});
        world.callers.PushToAll(isOff ? "TimedEventsKS_Activated" : "TimedEventsKS_Deactivated", message);
    } else if (hasChanged) {
        world.callers.PushToAll("TimedEvents_ForceRefresh", Json::Object());
    }
}

}  // namespace

std::string EntryToFightWith(Turn& turn, const Player& player, std::string_view eventInstanceId) {
    const std::optional<EventRun> run = FindRunning(turn, eventInstanceId);
    const std::optional<EventEntry> entry = run ? ActiveEntry(turn, player, eventInstanceId) : std::nullopt;
    if (!entry || !entry->IsInPlay(run->Ladder()) || entry->HasRewardToClaim(run->Ladder())) return {};
    return run->PresetDeck().IsObject() || player.HasFullDeck() ? entry->id : std::string();
}

EventRules RulesOfEvent(const Turn& turn, std::string_view eventInstanceId) {
    const std::optional<EventRun> run = FindEventRun(turn.data, eventInstanceId);
    if (!run) return {};
    EventRules rules{run->MatchSettings(), run->PresetDeck()};
    if (rules.deck.IsObject()) rules.gameSettings["deckOverride"] = rules.deck;
    return rules;
}

std::vector<std::string> GoodsShownByEvents(const Turn& turn) {
    std::vector<std::string> goods;
    for (const EventRun& run : RunningEvents(turn)) {
        for (std::string& good : run.GoodsShown(turn.now)) goods.push_back(std::move(good));
    }
    return goods;
}

Feature EventsFeature() {
    const Attribute event = Attribute::Text("eventInstanceId");
    const Attribute entry = Attribute::Int("entryNumber", 1, INT32_MAX);
    const Attribute currency = Attribute::Text("currencyCode").Optional();
    return {
        .name = "events",
        .rules = {{"Events_GetEventsData", {}, GetEvents},
                  {"Events_EnrollPlayer", {event, currency}, EnterEvent},
                  {"Events_PurchaseLife", {event, currency, entry}, BuyLife},
                  {"Events_ClaimReward", {event, entry, Attribute::Object("claimData", 1024)}, ClaimReward},
                  {"Events_UpdateEntryState", {event, entry, Attribute::Flag("markFinalized").Optional()}, UpdateEntry},
                  {"DEV_EventWipePlayerEnrollments", {}, WipeEntries, Rule::Access::Development},
                  {"DEV_EventsFakeProgress",
                   {event, Attribute::Text("progressEventCode"), Attribute::Text("progressData", 0, 1024)},
                   FakeProgress,
                   Rule::Access::Development}},
        .tables = {R"(CREATE TABLE event_entries (id TEXT PRIMARY KEY, player TEXT, event TEXT, number INTEGER,
                       wins INTEGER, losses INTEGER, bought_lives INTEGER, finalized INTEGER,
                       UNIQUE (player, event, number)))",
                   "CREATE TABLE event_claims (entry TEXT, rung INTEGER, awarded TEXT, PRIMARY KEY (entry, rung))"},
        .dataFile = "events",
        .checkData = CheckEvents,
        .onBattleSettled = CountForEntry,
        .onTick = TellOfEventChanges,
    };
}

}  // namespace server
