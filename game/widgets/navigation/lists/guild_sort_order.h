#pragma once

#include "engine/types/enum_table.h"

// By what the members of a guild are listed. The guild calls it Guild::SortOrder.
enum class GuildSortOrder { RankPoints, Permissions, Name, LastSeen, Level, ChestContribution, CardDonations };
const engine::EnumTable& EnumTableOf(GuildSortOrder);
