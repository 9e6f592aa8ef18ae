#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "game/core/text/date_time_helper.h"
#include "game/meta/chests/records/gacha_definition.h"

// A chest won in a match, in its slot. Its times are of the server's clock. What rushing it costs, and whether an
// advert may shorten it: game/meta/chests/model/slots/slot_prices.h.
struct MatchWinGachaBox {
    static constexpr int c_minimumAdvertUnlockTime = 1200;  // seconds

    void Fields(RecordFields& field);
    const GachaDefinition* Definition() const;  // none: nobody knows this kind

    std::chrono::seconds UnlockDuration() const;  // of its kind; a day for one that nobody knows
    QM::DateTime StartTime() const;
    QM::DateTime EndTime() const;
    std::chrono::milliseconds GetTimeRemaining() const;  // below 0 once it has passed; needs the server's clock
    bool TimerIncomplete() const;                        // also while the server's clock is not known
    bool TimerComplete() const { return !TimerIncomplete(); }
    bool IsActivelyUnlockingOrUnlocked() const { return isUnlocking; }
    bool IsActivelyUnlocking() const { return isUnlocking && TimerIncomplete(); }
    bool IsUnlockCompleted() const { return isUnlocking && TimerComplete(); }

    int MaximumAdverts() const;
    float AdvertReductionPercent() const;  // of the whole duration, from 0 to 1
    std::string AdvertPlacementType() const;
    bool AboveMinimumTimeForAdverts() const;
    const std::string& GetVisualDisplayId() const { return VisualDisplayIdOf(visualDisplayId, gachaBoxType); }

    std::string gachaBoxType;  // empty: so is the slot
    std::string visualDisplayId;
    bool isNew = false;  // the player hasn't seen it land yet
    int advertsWatched = 0;
    bool askedForAdvert = false;
    std::optional<GachaPotentialRewards> gachaGuaranteedContents;
    bool isUnlocking = false;          // until it is claimed
    std::int64_t unlockStartTime = 0;  // Unix milliseconds
    bool isFromMatchRewards = false;   // won in the match just played: it comes flying from the battle button
    bool isQueued = false;
    std::int64_t queuedTime = 0;
};
using MatchWinGachaSlots = std::vector<std::optional<MatchWinGachaBox>>;

struct PeriodicGachaBox {
    void Fields(RecordFields& field) { field("pending", pending); }

    bool pending = false;  // it waits to be opened
};

// Where a chest went that a developer was given.
struct GachaBoxIndex {
    void Fields(RecordFields& field) { field("slotIndex", slotIndex)("gachaBoxType", gachaBoxType); }

    int slotIndex = 0;
    std::string gachaBoxType;
};
