#include <algorithm>

#include "engine/text/letters.h"
#include "engine/text/utf8.h"
#include "server/play/feature.h"
#include "server/rules/accounts.h"
#include "server/rules/feeds.h"
#include "server/rules/guilds/membership.h"

// What members of a guild say to each other.
namespace server {
namespace {

constexpr size_t kLongestLine = 200;  // characters: as many as the field takes

// In one row, without blanks at its ends.
std::string TidiedLine(std::string_view written) {
    std::u32string line = engine::CharactersOf(written);
    const auto isBlank = [](char32_t one) { return one == U' ' || one == 0xa0 || engine::IsControlCharacter(one); };
    std::ranges::replace_if(line, isBlank, U' ');
    const size_t first = std::min(line.find_first_not_of(U' '), line.size());
    const size_t end = line.find_last_not_of(U' ') + 1;  // 0 for one of blanks alone
    std::string tidied;
    for (size_t i = first; i < end; ++i) engine::AppendCharacter(tidied, line[i]);
    return tidied;
}

Json PostLine(Call& call) {
    const std::optional<GuildMembership> own = GuildOf(call, call.player.Id());
    if (!own) throw GuildRefusal("GUILD_NOT_IN_ONE");
    const std::string line = TidiedLine(call.Text("message"));
    const std::u32string characters = engine::CharactersOf(line);
    if (std::ranges::all_of(characters, IsInvisible) || characters.size() > kLongestLine) {
        throw Refusal("INVALID_ATTRIBUTE");
    }
    RefuseIfTooFast(call);
    PostToFeed(call, {Feed::Type::Guild, own->guild.id},
               {.type = "chat",
                .playerId = call.player.Id(),
                .playerName = call.player.Load().displayName,
                .payload = Json::Object({{"msg", line}})});
    return {};
}

}  // namespace

Feature ChatFeature() {
    return {.name = "chat", .rules = {{"Feeds_PostGuildChat", {Attribute::Text("message", 1, 4096)}, PostLine}}};
}

}  // namespace server
