#pragma once

#include <string>
#include <vector>

#include "game/online/requests/record.h"

// The gate's cards by tier. A match takes them from its own settings.
struct RiftdoorUnits {
    struct Tier {
        struct Unit {
            void Fields(RecordFields& field) { field("unitId", unitId); }

            std::string unitId;
        };
        void Fields(RecordFields& field) { field("units", units); }

        std::vector<Unit> units;
    };
    std::string GetUnitIdForTier(int tier) const;  // the first one's; "" without any
    void Fields(RecordFields& field) { field("tiers", tiers); }

    std::vector<Tier> tiers;
};

struct PrivateMatchmakingTimeout {
    void Fields(RecordFields& field) { field("timeoutSeconds", timeoutSeconds); }

    float timeoutSeconds = 0;
};

struct AchievementSettings {
    void Fields(RecordFields& field) {
        field("takedownTimeLimit", takedownTimeLimit);
        field("perfectMatchHPPercentLimit", perfectMatchHPPercentLimit);
    }

    int takedownTimeLimit = 0;  // seconds
    int perfectMatchHPPercentLimit = 0;
};
