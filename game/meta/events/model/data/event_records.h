/*
 * Plain structs that hold timed events, the player's entries and announced events as they were
 * received. Each has a Fields method that pairs its members with their keys, and a member that is
 * itself a record is read through its own. An optional member tells a part that wasn't sent from
 * one sent with default values, and the classes built from these records decide whether they can
 * do without it. Little is checked here: dates are still text, and prices, ladders and ids may be
 * unusable.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "game/meta/events/model/ladder/battle_ladder.h"
#include "game/online/requests/base_request.h"
#include "game/player/catalogue/deck_data.h"
#include "game/widgets/display/effects/generic_event_ui.h"

// Timed events as the server tells of them. What the game works with is made of these: TimedEventInstance,
// PlayerEventRecord and FutureTimedEvent.

std::optional<TimedEventUIType> TimedEventUITypeOf(const std::string& name);  // in any letter case

// The event itself, the same for all its entries. TimedEventInstance::UpdateWithServerData takes
// it in and refuses it when a date can't be parsed or a part it needs is missing.
struct TimedEventInstance_Server {
    struct ProgressionConfig {
        void Fields(RecordFields& field) { field("battleLadder", battleLadder); }

        std::optional<BattleLadderConfig> battleLadder;
    };
    struct EntryConfig {
        struct EntryCostConfig {
            void Fields(RecordFields& field) { field("fixedCost", fixedCost)("varying", varying); }

            std::optional<ServerCost> fixedCost;  // if there is one, the others don't count
            std::vector<ServerCost> varying;      // of the first paid entry, the second and so on; the last repeats
        };
        struct FreeEntriesConfig {
            void Fields(RecordFields& field) { field("numberPerEvent", numberPerEvent); }

            // Counted over the player's entries in this event: with 2, the third entry is the
            // first paid one. It matters only when there is a cost.
            int numberPerEvent = 0;
        };
        void Fields(RecordFields& field);

        bool allowRepeatEntry = false, allowConcurrentEntry = false;
        int maxLadderCompletions = 0;  // below 1: any number
        // None means that entering costs nothing, however often. A cost with neither a fixed price
        // nor a varying one makes the event unusable.
        std::optional<EntryCostConfig> cost;
        FreeEntriesConfig freeEntries;
    };
    struct ShardCollection {
        void Fields(RecordFields& field);

        std::string currency;
        std::vector<std::string> virtualGoods;  // what is bought with it, by store id
    };
    struct PresetDeckData {
        void Fields(RecordFields& field);

        DeckData presetDeck;
        int featuredUnitIndex = 0;
    };
    struct StoreConfig {
        struct ShowStoreItemsConfig {
            void Fields(RecordFields& field) {
                field("virtualGoods", virtualGoods)("showExpiryTimer", showExpiryTimer);
            }

            std::vector<std::string> virtualGoods;
            bool showExpiryTimer = false;
        };
        struct ItemReplacement {
            void Fields(RecordFields& field) { field("replace", replace)("with", with); }

            std::string replace, with;  // store ids
        };
        struct ReplaceStoreItemsConfig {
            void Fields(RecordFields& field) { field("replacements", replacements); }

            std::vector<ItemReplacement> replacements;
        };
        void Fields(RecordFields& field);

        ShowStoreItemsConfig showDynamicStoreItems;
        ReplaceStoreItemsConfig replaceStoreIds;
        // Counted back from the end of the event, so 1.5 stops the store changes an hour and a
        // half before it. A negative number moves that moment past the end.
        float endEarly_hrs = 0;
    };
    struct Config {
        void Fields(RecordFields& field);

        // An event without a look is refused, as is one whose look lacks the description for its
        // type.
        std::optional<UIConfig> ui;
        ProgressionConfig progression;
        std::optional<EntryConfig> entry;
        // None is fine for an event without shards, but one that is sent must have a known
        // currency.
        std::optional<ShardCollection> shardCollection;
        std::optional<PresetDeckData> presetDeckData;
        StoreConfig store;
    };
    void Fields(RecordFields& field);
    bool IsAborted() const;

    std::string eventInstanceId;
    std::string status;
    std::string minClient = "0.0.0";
    std::string startDate, endDate;
    Config config;
};

struct PlayerEventRecord_Server : DataObjectWithDollarOID {
    struct ProgressionState {
        void Fields(RecordFields& field) { field("battleLadder", battleLadder); }

        std::optional<BattleLadderState> battleLadder;
    };
    struct State {
        void Fields(RecordFields& field) { field("finalized", finalized)("progression", progression); }

        bool finalized = false;
        ProgressionState progression;
    };
    void Fields(RecordFields& field);
    bool IsAborted() const;

    std::string eventInstanceId;
    int entryNumber = 0;
    std::string status;
    std::string endDate;
    // An entry without a state isn't valid, not even an aborted one.
    std::optional<State> state;
};

struct FutureEventSummary_Server {
    void Fields(RecordFields& field);

    std::string eventId;
    std::string minClient = "0.0.0";
    std::string startDate;
    // No end date is sent for these, so the end is worked out: a start at noon and 48 give noon
    // two days later.
    int duration_hrs = 0;
    std::optional<UIConfig> uiConfig;
};
