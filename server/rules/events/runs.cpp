#include "server/rules/events/runs.h"

#include <algorithm>

#include "server/data/day.h"

namespace server {

EventRun::EventRun(const GameData& data, const Json& event, const Calendar::Run& time)
    : m_event(&event), m_time(time), m_id(RunId(event["eventId"].AsString(), time)) {
    const std::vector<Json>& calledOff = data.File("events")["calledOff"].Items();
    if (std::ranges::count(calledOff, Json(m_id)) > 0) m_time.end = m_time.begin;
}

std::vector<std::string> EventRun::GoodsShown(int64_t now) const {
    const Json& store = Config()["store"];
    const auto early = static_cast<int64_t>(store["endEarly_hrs"].AsDouble() * kMillisecondsAnHour);
    std::vector<std::string> goods;
    if (now >= m_time.end - early) return goods;
    for (const Json& good : store["showDynamicStoreItems"]["virtualGoods"].Items()) goods.push_back(good.AsString());
    return goods;
}

std::optional<Price> EventRun::EntryCost(int64_t entriesBefore) const {
    const Json& entry = Config()["entry"];
    const int64_t paidBefore = entriesBefore - entry["freeEntries"]["numberPerEvent"].AsInt();
    if (!entry.Has("cost") || paidBefore < 0) return std::nullopt;
    const Json& cost = AtOrLast(entry["cost"]["varying"], paidBefore);
    return Price{cost["currencyType"].AsString(), cost["amount"].AsInt()};
}

const Json& EventRun::LifeOffer(int64_t wins) const {
    static const Json none;
    const int64_t rung = std::clamp<int64_t>(wins, 0, std::max<int64_t>(Ladder()["maxWins"].AsInt(), 1) - 1);
    const Json& offer = AtOrLast(Ladder()["purchaseLives"], rung);
    return offer["purchasesAllowed"].AsBool() ? offer : none;
}

std::vector<EventRun> EventsWithin(const GameData& data, int64_t from, int64_t until) {
    const Json& file = data.File("events");
    const Calendar calendar(file);
    std::vector<EventRun> events;
    for (const Json& event : file["events"].Items()) {
        for (const Calendar::Run& time : calendar.RunsWithin(event["runs"], from, until)) {
            const EventRun run(data, event, time);
            if (run.Time().end > std::max(from, run.Time().begin)) events.push_back(run);  // not called off
        }
    }
    return events;
}

std::vector<EventRun> RunningEvents(const Turn& turn) {
    if (EventsAreSwitchedOff(turn.data)) return {};
    return EventsWithin(turn.data, turn.now, turn.now + 1);
}

std::vector<EventRun> NextEvents(const Turn& turn) {
    const int64_t cycle = turn.data.File("events")["days"].AsInt() * kMillisecondsADay;
    std::vector<EventRun> next;
    for (const EventRun& run : EventsWithin(turn.data, turn.now, turn.now + 2 * cycle)) {
        const bool isLater =
            std::ranges::any_of(next, [&](const EventRun& earlier) { return earlier.EventId() == run.EventId(); });
        if (run.Time().begin > turn.now && !isLater) next.push_back(run);
    }
    return next;
}

std::optional<EventRun> FindEventRun(const GameData& data, std::string_view id) {
    const std::optional<int64_t> begin = MidnightOf(std::string(id.substr(id.find('@') + 1)));
    if (!begin) return std::nullopt;
    const Json& file = data.File("events");
    for (const Json& event : file["events"].Items()) {
        for (const Calendar::Run& time : Calendar(file).RunsWithin(event["runs"], *begin, *begin + 1)) {
            if (EventRun run(data, event, time); run.Id() == id) return run;
        }
    }
    return std::nullopt;
}

bool EventsAreSwitchedOff(const GameData& data) {
    return data.File("events")["killSwitch"].AsBool();
}

}  // namespace server
