/*
 * Gathers the sections of settings into one record, which ClientPropertySetResponse wraps as the
 * backend's answer. Reading starts at the response and goes down through the Fields of the set to
 * those of the sections. Both the set and its sections are optional, so test each step before
 * using a value.
 */
#pragma once

#include <optional>

#include "game/online/requests/properties/client_settings.h"
#include "game/online/requests/properties/guild_settings.h"
#include "game/online/requests/properties/match_settings.h"
#include "game/online/requests/properties/player_levels.h"
#include "game/online/requests/properties/progression_settings.h"
#include "game/online/requests/properties/reward_settings.h"
#include "game/online/requests/properties/store_settings.h"
#include "game/online/requests/properties/unit_upgrade_settings.h"

// The property set "Client": the numbers and switches that the backend keeps for the game. Any section may be missing.
struct PropertySet {
    void Fields(RecordFields& field);

    // The member has its type's name, so the leading :: is needed to mean the type and not the
    // member.
    std::optional<::UnitUpgradeSettings> UnitUpgradeSettings;
    std::optional<::GachaSettings> GachaSettings;
    std::optional<::CurrencyPopupContents> CurrencyPopupContents;
    std::optional<::PlayerLevels> PlayerLevels;
    std::optional<::ProgressionSettings> ProgressionSettings;
    std::optional<::DisplayNameValidation> DisplayNameValidation;
    std::optional<::GuildConfigInfo> GuildConfigInfo;
    std::optional<::GuildRoles> GuildRoles;
    std::optional<::MinClientVersion> MinClientVersion;
    std::optional<::RiftdoorUnits> RiftdoorUnits;
    std::optional<::WebData> WebData;
    std::optional<::PrivateMatchmakingTimeout> PrivateMatchmakingTimeout;
    std::optional<::AdvertSettings> AdvertSettings;
    std::optional<::VictoryChestSettings> VictoryChestSettings;
    // Store reads no fields, so its presence is all that this can tell.
    std::optional<::Store> Store;
    std::optional<::AchievementSettings> AchievementSettings;
    std::optional<::PresenceTimeout> PresenceTimeout;
    // Missing is not the same as all switches off; the reader has to choose what it means.
    std::optional<::KillSwitches> KillSwitches;
    std::optional<::PromoCodes> PromoCodes;
    std::optional<::DailyQuestRerollCost> DailyQuestRerollCost;
    std::optional<::DailyLoginRewards> DailyLoginRewards;
    std::optional<::CardDonationSettings> CardDonationSettings;
};

struct ClientPropertySetResponse {
    void Fields(RecordFields& field) { field("propertySet", propertySet); }

    std::optional<PropertySet> propertySet;
};
