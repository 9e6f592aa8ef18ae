/*
 * Carries the rules for guilds as records that hold data and no logic. Each lists its members in
 * Fields; a member that is a record itself, such as creationCost, is read through its own Fields.
 * Units differ between the records, so check them before comparing or adding durations.
 */
#pragma once

#include <string>
#include <vector>

#include "game/online/requests/record.h"

struct GuildConfigInfo {
    struct Cost {
        void Fields(RecordFields& field) {
            field("currencyType", currencyType);
            field("amount", amount);
        }

        std::string currencyType;
        int amount = 0;
    };
    void Fields(RecordFields& field) {
        field("creationCost", creationCost);
        field("maxSize", maxSize);
        field("minCreationLevel", minCreationLevel);
        field("presenceInterestTimeout", presenceInterestTimeout);
    }

    Cost creationCost;
    int maxSize = 0;
    int minCreationLevel = 0;
    float presenceInterestTimeout = 0;  // milliseconds
};

struct GuildRoles {
    void Fields(RecordFields& field) {
        field("actionPermissionMatrix", actionPermissionMatrix);
        field("feedPermissionMatrix", feedPermissionMatrix);
    }

    // The inner lists may differ in length, so check the bounds of the row at hand, not of the
    // first one.
    std::vector<std::vector<std::string>> actionPermissionMatrix;
    std::vector<std::vector<std::string>> feedPermissionMatrix;
};

// In whole seconds, whereas presenceInterestTimeout above is in milliseconds: 30 here lasts as
// long as 30000 there.
struct PresenceTimeout {
    void Fields(RecordFields& field) { field("timeoutSeconds", timeoutSeconds); }

    int timeoutSeconds = 0;
};

struct CardDonationSettings {
    struct RequestTimeInterval {
        void Fields(RecordFields& field) {
            field("durationInHours", durationInHours);
            field("skipCurrencyType", skipCurrencyType);
            field("skipCurrencyMaxAmount", skipCurrencyMaxAmount);
            field("rushPercentageToReduceTimeBy", rushPercentageToReduceTimeBy);
        }

        // Whole hours: RecordFields refuses a fraction such as 1.5 for an int instead of rounding
        // it.
        int durationInHours = 0;
        std::string skipCurrencyType;
        int skipCurrencyMaxAmount = 0;
        float rushPercentageToReduceTimeBy = 0;
    };
    void Fields(RecordFields& field) {
        field("requestDurationInHours", requestDurationInHours);
        field("minGuildMembershipTimeBeforeDonatingInHours", minGuildMembershipTimeBeforeDonatingInHours);
        field("requestTimeIntervalConfig", requestTimeIntervalConfig);
        field("maxContributionPerDonator", maxContributionPerDonator);
        field("requestLimits", requestLimits);
    }

    int requestDurationInHours = 0;
    int minGuildMembershipTimeBeforeDonatingInHours = 0;
    RequestTimeInterval requestTimeIntervalConfig;
    float maxContributionPerDonator = 0;
    std::vector<std::vector<int>> requestLimits;
};
