#include "server/rules/guilds.h"

#include <algorithm>
#include <ranges>
#include <tuple>

#include "server/data/day.h"
#include "server/play/feature.h"
#include "server/rules/guilds/list.h"
#include "server/rules/guilds/membership.h"
#include "server/rules/guilds/names.h"
#include "server/rules/guilds/records.h"

namespace server {
namespace {

// --- Which guilds there are

// The player's own whole; of another one its profile.
Json GetGuild(Call& call) {
    const std::optional<GuildMembership> own = GuildOf(call, call.player.Id());
    const std::string& asked = call.Text("teamId");
    if (asked.empty() ? !own.has_value() : !FindGuild(call, asked).has_value()) return {};
    const Guild guild = GuildThatExists(call, asked.empty() ? own->guild.id : asked);
    if (own && own->guild.id == guild.id) {
        return Json::Object({{"guild", DescribeGuildFor(call, guild, call.player.Id())}});
    }
    return Json::Object({{"guild", Json::Object({{"teamId", guild.id}, {"profile", DescribeProfile(call, guild)}})}});
}

// Where people are first, then those whose members are about as good as the player.
Json GetRecommendedGuilds(Call& call) {
    constexpr size_t kMost = 20;
    const int points = call.player.Load().rankPoints;
    const int64_t places = call.data.Property("GuildConfigInfo")["maxSize"].AsInt();
    const auto fits = [&](const ListedGuild& guild) {
        return guild.leastPoints <= points && guild.figures.members > 0 && guild.figures.members < places;
    };
    const auto order = [&](const ListedGuild* guild) {
        const GuildFigures& figures = guild->figures;
        return std::tuple(figures.seenAt <= call.now - 14 * kMillisecondsADay,
                          std::abs(figures.AverageRankPoints() - points), std::string_view(guild->id));
    };
    std::vector<const ListedGuild*> suggested(kMost);
    const auto end =
        std::ranges::partial_sort_copy(call.world.guilds | std::views::filter(fits) |
                                           std::views::transform([](const ListedGuild& one) { return &one; }),
                                       suggested, {}, order, order);
    suggested.erase(end.out, suggested.end());
    Json suggestions = Json::Array();
    for (const ListedGuild* guild : suggested) {
        suggestions.Add(DescribeProfile(call, GuildThatExists(call, guild->id), guild->figures));
    }
    return Json::Object({{"suggestions", suggestions}});
}

Json SearchGuilds(Call& call) {
    Json matches = Json::Array();
    for (const Row& row : call.database.All(
             "SELECT id FROM guilds WHERE instr(name_key, ?) ORDER BY length(name_key), name_key LIMIT 50",
             {NameKey(call.Text("searchText"))})) {
        matches.Add(DescribeProfile(call, *FindGuild(call, row.Text(0))));
    }
    return Json::Object({{"matches", matches}});
}

// --- Founding and editing

// What the player can mend is named by its field.
GuildSettings CheckedSettings(Call& call, const Guild& before) {
    const Json& config = call.attributes["guildConfig"];
    const GuildSettings settings{config["guildName"].AsString(), config["infoText"].AsString(),
                                 config["emblemConfig"].AsString(), static_cast<int>(config["minRankPoints"].AsInt()),
                                 config["isPrivate"].AsBool()};
    const int64_t points = config["minRankPoints"].AsInt(-1);
    if (points < 0 || points > call.data.MaxRankPoints() || !config["isPrivate"].IsBool() ||
        !IsGuildEmblem(settings.emblem, before.emblem)) {
        throw Refusal("INVALID_ATTRIBUTE");
    }
    const bool isTaken =
        call.database.First("SELECT 1 FROM guilds WHERE name_key = ? AND id != ?", {NameKey(settings.name), before.id})
            .has_value();
    Json badFields = Json::Array();
    if (isTaken || !IsGuildName(call.data, settings.name)) badFields.Add("guildName");
    if (!IsGuildDescription(call.data, settings.description)) badFields.Add("infoText");
    if (badFields.Size() == 0) return settings;
    Refusal refusal("BAD_FIELDS");
    refusal.error["badFields"] = badFields;
    throw refusal;
}

Json FoundGuild(Call& call) {
    const Json& info = call.data.Property("GuildConfigInfo");
    if (GuildOf(call, call.player.Id())) throw GuildRefusal("GUILD_ALREADY_IN_ONE");
    if (call.player.Load().level < info["minCreationLevel"].AsInt()) throw GuildRefusal("GUILD_LEVEL_TOO_LOW");
    const GuildSettings settings = CheckedSettings(call, {});
    const Json& cost = info["creationCost"];
    call.player.Spend(cost["currencyType"].AsString(), cost["amount"].AsInt());
    Found(call, call.player.Id(), settings);
    return Json::Object(
        {{"currencyType", cost["currencyType"]}, {"amountDebited", cost["amount"]}, {"guildJoinTime", call.now}});
}

Json EditGuild(Call& call) {
    const GuildMembership own = MembershipAllowedTo(call, GuildAction::Edit);
    const Guild before = GuildThatExists(call, own.guild.id);
    SaveSettings(call, {CheckedSettings(call, before), before.id, before.created}, call.player.Id());
    return {};
}

// --- Leaving, and sending away

Json LeaveGuild(Call& call) {
    const std::optional<GuildMembership> own = GuildOf(call, call.player.Id());
    if (!own) throw GuildRefusal("GUILD_NOT_IN_ONE");
    RefuseIfTooFast(call);
    Depart(call, *own, call.player.Id(), Departure::Left);
    return {};
}

Json DisbandGuild(Call& call) {
    Disband(call, MembershipAllowedTo(call, GuildAction::Disband).guild, call.player.Id());
    return {};
}

Json KickMember(Call& call) {
    const GuildMembership own = MembershipAllowedTo(call, GuildAction::Kick);
    const GuildMember member = MemberBelow(call, own, call.Text("kickedPlayerId"));
    Depart(call, own, member.id, Departure::Kicked);
    call.Push(member.id, "guildMemberRemoved", Json::Object());
    return {};
}

Json SetMemberRole(Call& call) {
    const GuildMembership own = MembershipAllowedTo(call, GuildAction::ChangeRole);
    const GuildMember member = MemberBelow(call, own, call.Text("targetPlayerId"));
    const auto role = static_cast<GuildRole>(call.Int("newRole"));
    if (role > own.role) throw GuildRefusal("GUILD_NOT_ALLOWED");
    if (role != member.role) GiveRole(call, own.guild.id, member, role, call.player.Id());
    return {};
}

void ListOwnGuildAnew(Turn& turn, Player& player) {
    ListGuildOf(turn, player.Id());
}

// --- Residents

// What the data file lacks of one follows from his points and his id.
Profile ProfileOfResident(const GameData& data, const Json& resident) {
    const int points = static_cast<int>(resident["rankPoints"].AsInt());
    const int tier = data.TierFor(points, 0);
    const int level = static_cast<int>(data.File("opponents")["tiers"].At(tier - 1)["level"].AsInt());
    int habit = 0;  // 0 to 9
    for (const char letter : resident["id"].AsString()) habit = (habit * 7 + letter) % 10;
    return {
        .displayName = resident["name"].AsString(),
        .hasName = true,
        .xp = static_cast<int>(data.Property("PlayerLevels")["levels"].At(level - 1)["cumulativeXpRequired"].AsInt()),
        .level = level,
        .rankPoints = points,
        .tier = tier,
        .highestRankPoints = points + 3 * habit,
        .highestTier = tier,
        .won = points / 8 + 4 * habit,
        .lost = points / 10 + 3 * habit,
        .tied = points / 200,
        .winStreak = habit % 3,
        .loseStreak = 0};
}

void StartGuilds(World& world) {
    AddGuildsOfResidents(world);
    ListAllGuilds(Turn(world));
}

void CheckGuildData(const DataCheck& file, const GameData& /*data*/) {
    for (const DataCheck& word : file["refusedWords"].Items()) {
        word.Require(NameKey(word.Text()) == word.Text(), "write it in small letters");
    }
}

}  // namespace

std::optional<GuildMembership> GuildOf(const Turn& turn, std::string_view memberId) {
    const std::optional<Row> row = turn.database.First(
        "SELECT id, name, emblem, role, joined_at FROM guild_members JOIN guilds ON id = guild WHERE member = ?",
        {memberId});
    if (!row) return std::nullopt;
    return GuildMembership{
        {row->Text(0), row->Text(1), row->Text(2)}, static_cast<GuildRole>(row->Int(3)), row->Int(4)};
}

std::vector<GuildMember> MembersOf(const Turn& turn, std::string_view guildId) {
    std::vector<GuildMember> members;
    for (const Row& row : turn.database.All(R"(SELECT member, is_resident, role, joined_at FROM guild_members
                                                WHERE guild = ? ORDER BY role DESC, joined_at, rowid)",
                                            {guildId})) {
        members.push_back({row.Text(0), row.Int(1) != 0, static_cast<GuildRole>(row.Int(2)), row.Int(3)});
    }
    return members;
}

std::optional<Profile> ProfileOf(const Turn& turn, std::string_view memberId) {
    const std::vector<Json>& residents = turn.data.File("residents")["players"].Items();
    const auto resident =
        std::ranges::find_if(residents, [&](const Json& one) { return one["id"].AsString() == memberId; });
    if (resident != residents.end()) return ProfileOfResident(turn.data, *resident);
    return Player::Find(turn, memberId);
}

void PushToGuild(Turn& turn, std::string_view guildId, std::string_view extCode, const Json& data) {
    for (const GuildMember& member : MembersOf(turn, guildId)) {
        if (turn.world.callers.IsConnected(member.id)) turn.Push(member.id, std::string(extCode), data);
    }
}

void CountDonatedCards(Turn& turn, std::string_view memberId, int cards) {
    turn.database.Run("INSERT INTO donated_cards VALUES (?, ?) ON CONFLICT DO UPDATE SET cards = cards + ?2",
                      {memberId, cards});
    TellOfMember(turn, memberId);
}

Feature GuildsFeature() {
    constexpr int64_t kConfigBytes = 4096;
    return {
        .name = "guilds",
        .rules = {{"Guilds_Get", {Attribute::Text("teamId")}, GetGuild},
                  {"Guilds_GetRecommended", {}, GetRecommendedGuilds},
                  {"Guilds_SearchByName", {Attribute::Text("searchText", 0, 256)}, SearchGuilds},
                  {"Guilds_CreateAndJoin", {Attribute::Object("guildConfig", kConfigBytes)}, FoundGuild},
                  {"Guilds_Update", {Attribute::Object("guildConfig", kConfigBytes)}, EditGuild},
                  {"Guilds_Leave", {}, LeaveGuild},
                  {"Guilds_Disband", {}, DisbandGuild},
                  {"Guilds_Kick", {Attribute::Text("kickedPlayerId")}, KickMember},
                  {"Guilds_SetMemberRole",
                   {Attribute::Text("targetPlayerId"), Attribute::Int("newRole", 0, 3)},
                   SetMemberRole}},
        .tables = GuildTables(),
        .dataFile = "guilds",
        .checkData = CheckGuildData,
        .onRankChanged = ListOwnGuildAnew,
        .onStart = StartGuilds,
    };
}

}  // namespace server
