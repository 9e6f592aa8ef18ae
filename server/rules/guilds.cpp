#include "server/rules/guilds.h"

// There are no guilds yet.
namespace server {

std::optional<GuildMembership> GuildOf(const Turn& /*turn*/, std::string_view /*memberId*/) {
    return std::nullopt;
}

std::vector<GuildMember> MembersOf(const Turn& /*turn*/, std::string_view /*guildId*/) {
    return {};
}

std::vector<GuildSummary> AllGuilds(const Turn& /*turn*/) {
    return {};
}

std::optional<Profile> ProfileOf(const Turn& /*turn*/, std::string_view /*memberId*/) {
    return std::nullopt;
}

void PushToGuild(Turn& /*turn*/, std::string_view /*guildId*/, std::string_view /*extCode*/, const Json& /*data*/) {}

void CountDonatedCards(Turn& /*turn*/, std::string_view /*memberId*/, int /*cards*/) {}

}  // namespace server
