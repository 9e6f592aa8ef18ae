/*
 * Plain records of switches, limits and addresses for the client. Fields names the members for
 * reading; a fresh record has its switches off, its numbers at 0 and its texts empty.
 */
#pragma once

#include <string>

#include "game/online/requests/record.h"

// True switches a feature on, despite the type's name.
struct KillSwitches {
    // Needs both switches: with bundles off, matchmaking for them counts as off even if its own
    // switch is on.
    bool MatchmakingForProgressiveBundlesEnabled() const {
        return progressiveBundlesEnabled && matchmakingForProgressiveBundlesEnabled;
    }
    void Fields(RecordFields& field) {
        field("trackedResponsesEnabled", trackedResponsesEnabled);
        field("progressiveBundlesEnabled", progressiveBundlesEnabled);
        field("matchmakingForProgressiveBundlesEnabled", matchmakingForProgressiveBundlesEnabled);
        field("whatsNewEnabled", whatsNewEnabled);
    }

    bool trackedResponsesEnabled = false;
    bool progressiveBundlesEnabled = false;
    bool matchmakingForProgressiveBundlesEnabled = false;
    bool whatsNewEnabled = false;
};

struct MinClientVersion {
    void Fields(RecordFields& field) { field("version", version); }

    std::string version;
};

// A minimum of 3 and a maximum of 16 admit names of 3 and of 16 units; a character outside the
// basic plane counts as two.
struct DisplayNameValidation {
    void Fields(RecordFields& field) {
        field("minLength", minLength);
        field("maxLength", maxLength);
    }

    // In UTF-16 units, both included.
    int MinLength() const { return minLength; }
    int MaxLength() const { return maxLength; }

    int minLength = 0;
    int maxLength = 0;
};

struct WebData {
    void Fields(RecordFields& field) {
        field("newsFeedUrl", newsFeedUrl);
        field("newsFeedRssUrl", newsFeedRssUrl);
        field("helpUrl", helpUrl);
    }

    std::string newsFeedUrl;
    std::string newsFeedRssUrl;
    std::string helpUrl;  // empty: the one in the client's settings
};
