#include <algorithm>

#include "engine/text/utf8.h"
#include "server/play/feature.h"
#include "server/rules/feeds.h"
#include "server/rules/guilds/membership.h"

// What members of a guild say to each other.
namespace server {
namespace {

constexpr size_t kLongestLine = 200;  // characters: as many as the field takes
constexpr int64_t kPauseAfterLine = 1000;
constexpr int64_t kLinesAtOnce = 10;

// In one row, without blanks at its ends.
std::string TidiedLine(std::string_view written) {
    std::u32string line = engine::CharactersOf(written);
    const auto isBlank = [](char32_t one) { return one <= U' ' || (one >= 0x7f && one <= 0xa0); };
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
    if (line.empty() || engine::CharactersOf(line).size() > kLongestLine) throw Refusal("INVALID_ATTRIBUTE");
    auto& spentUntil = call.world.lobby.chatLinesSpentUntil;
    const auto spent = spentUntil.find(call.player.Id());
    const int64_t from = std::max(call.now, spent == spentUntil.end() ? 0 : spent->second);
    if (from - call.now > (kLinesAtOnce - 1) * kPauseAfterLine) throw GuildRefusal("CHAT_TOO_FAST");
    call.AfterCommit([&call, from] {
        std::erase_if(call.world.lobby.chatLinesSpentUntil, [&](const auto& one) { return one.second <= call.now; });
        call.world.lobby.chatLinesSpentUntil[call.player.Id()] = from + kPauseAfterLine;
    });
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
