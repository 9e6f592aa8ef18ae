#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "game/meta/chests/records/chest_contents.h"

// A chest won in a match, in its slot.
struct MatchWinGachaBox {
    void Fields(RecordFields& field);

    bool IsActivelyUnlockingOrUnlocked() const { return isUnlocking; }
    bool IsActivelyUnlocking() const;  // its timer runs, as far as the server's clock is known
    const std::string& GetVisualDisplayId() const {
        return visualDisplayId.empty() || visualDisplayId == "undefined" ? gachaBoxType : visualDisplayId;
    }

    std::string gachaBoxType;  // empty: so is the slot
    std::string visualDisplayId;
    bool isNew = false;
    int advertsWatched = 0;
    bool askedForAdvert = false;
    std::optional<GachaPotentialRewards> gachaGuaranteedContents;
    bool isUnlocking = false;
    std::int64_t unlockStartTime = 0;  // Unix milliseconds
    bool isFromMatchRewards = false;
    bool isQueued = false;
    std::int64_t queuedTime = 0;
};

struct PeriodicGachaBox {
    void Fields(RecordFields& field) { field("pending", pending); }

    bool pending = false;  // it waits to be opened
};
