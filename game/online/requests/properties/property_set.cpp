/*
 * Connects the section names in the backend's property set with the members of PropertySet, and
 * looks up the gate's card for a tier.
 */
#include "game/online/requests/properties/property_set.h"

#include <algorithm>

void PropertySet::Fields(RecordFields& field) {
    // The texts are the backend's keys: renaming a member must leave them as they are.
    field("UnitUpgradeSettings", UnitUpgradeSettings);
    field("GachaSettings", GachaSettings);
    field("CurrencyPopupContents", CurrencyPopupContents);
    field("PlayerLevels", PlayerLevels);
    field("ProgressionSettings", ProgressionSettings);
    field("DisplayNameValidation", DisplayNameValidation);
    field("GuildConfigInfo", GuildConfigInfo);
    field("GuildRoles", GuildRoles);
    field("MinClientVersion", MinClientVersion);
    field("RiftdoorUnits", RiftdoorUnits);
    field("WebData", WebData);
    field("PrivateMatchmakingTimeout", PrivateMatchmakingTimeout);
    field("AdvertSettings", AdvertSettings);
    field("VictoryChestSettings", VictoryChestSettings);
    field("Store", Store);
    field("AchievementSettings", AchievementSettings);
    field("PresenceTimeout", PresenceTimeout);
    field("KillSwitches", KillSwitches);
    field("PromoCodes", PromoCodes);
    field("DailyQuestRerollCost", DailyQuestRerollCost);
    field("DailyLoginRewards", DailyLoginRewards);
    field("CardDonationSettings", CardDonationSettings);
}

std::string RiftdoorUnits::GetUnitIdForTier(int tier) const {
    // Checked before the subtraction: tier 0 would otherwise become a huge unsigned index.
    if (tier < 1 || tier > static_cast<int>(tiers.size())) return {};
    const Tier& found = tiers[static_cast<std::size_t>(tier - 1)];
    // A copy, so the id outlives the settings it came from.
    return found.units.empty() ? std::string() : found.units.front().unitId;
}
