/*
 * Writes a guild's chosen settings as the JSON object that the founding and editing requests carry
 * as "guildConfig".
 */
#include "game/social/model/guilds/guild_requests.h"

services::Json GuildConfig::ToJson() const {
    return services::Json::Object({{"guildName", guildName},
                                   {"infoText", infoText},
                                   {"isPrivate", isPrivate},
                                   {"minRankPoints", minRankPoints},
                                   {"emblemConfig", emblemConfig}});
}
