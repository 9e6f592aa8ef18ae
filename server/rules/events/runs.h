#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "server/data/calendar.h"
#include "server/data/game_data.h"
#include "server/rules/store.h"

namespace server {

// One time that an event of content/server/events.json takes place. One that was called off is over from its beginning.
class EventRun {
public:
    EventRun(const GameData& data, const Json& event, const Calendar::Run& time);

    const std::string& Id() const { return m_id; }
    const std::string& EventId() const { return (*m_event)["eventId"].AsString(); }
    const Calendar::Run& Time() const { return m_time; }
    const Json& Config() const { return (*m_event)["config"]; }
    const Json& MatchSettings() const { return (*m_event)["match"]; }

    const Json& PresetDeck() const {
        return Config()["presetDeckData"]["presetDeck"];
    }  // null: players bring their own
    const Json& Ladder() const { return Config()["progression"]["battleLadder"]; }
    bool IsBanner() const { return Config()["ui"]["type"].AsString() == "Banner"; }
    std::vector<std::string> GoodsShown(int64_t now) const;

    // What one more entry costs a player who has had so many; nothing for a free one.
    std::optional<Price> EntryCost(int64_t entriesBefore) const;
    const Json& LifeOffer(int64_t wins) const;  // null for none

private:
    const Json* m_event;
    Calendar::Run m_time;
    std::string m_id;
};

std::vector<EventRun> EventsWithin(const GameData& data, int64_t from, int64_t until);
std::vector<EventRun> RunningEvents(const Turn& turn);                            // none while the kill switch is on
std::vector<EventRun> NextEvents(const Turn& turn);                               // of each event the next run
std::optional<EventRun> FindEventRun(const GameData& data, std::string_view id);  // whenever it was

bool EventsAreSwitchedOff(const GameData& data);

void CheckEvents(const DataCheck& file, const GameData& data);

}  // namespace server
