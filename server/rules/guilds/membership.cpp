#include "server/rules/guilds/membership.h"

#include <algorithm>
#include <array>

#include "server/data/day.h"
#include "server/play/feature.h"
#include "server/rules/donations.h"
#include "server/rules/feeds.h"
#include "server/rules/guilds/list.h"
#include "server/rules/guilds/names.h"
#include "server/rules/guilds/records.h"
#include "server/rules/guilds/requests.h"

namespace server {
namespace {

constexpr std::array<std::string_view, 4> kRoleNames = {"Member", "Officer", "CoLeader", "Leader"};

void PostGuildEvent(Turn& turn, const Feed& feed, std::string_view kind, const GuildSummary& guild,
                    std::string_view memberId, int64_t expiresAt = 0, int64_t time = 0) {
    const std::optional<Profile> profile = ProfileOf(turn, memberId);
    PostToFeed(turn, feed,
               {.type = "guild",
                .playerId = std::string(memberId),
                .playerName = profile ? profile->displayName : "",
                .payload = Json::Object({{"guildId", guild.id}, {"guildName", guild.name}, {"guildEventType", kind}}),
                .expiresAt = expiresAt,
                .time = time});
}

void PostInBothFeeds(Turn& turn, std::string_view kind, const GuildSummary& guild, std::string_view memberId) {
    PostGuildEvent(turn, {Feed::Type::Guild, guild.id}, kind, guild, memberId);
    PostGuildEvent(turn, {Feed::Type::Player, std::string(memberId)}, kind, guild, memberId);
}

void SetRole(Turn& turn, std::string_view memberId, GuildRole role) {
    turn.database.Run("UPDATE guild_members SET role = ? WHERE member = ?", {static_cast<int>(role), memberId});
}

void AddMember(Turn& turn, std::string_view guildId, std::string_view memberId, GuildRole role, int64_t joinedAt) {
    const bool isResident = !Player::Exists(turn, memberId);
    turn.database.Run("INSERT OR IGNORE INTO guild_members VALUES (?, ?, ?, ?, ?)",
                      {memberId, guildId, int{isResident}, static_cast<int>(role), joinedAt});
}

void AddGuild(Turn& turn, const Guild& guild) {
    turn.database.Run("INSERT INTO guilds VALUES (?, ?, ?, ?, ?, ?, ?, ?)",
                      {guild.id, guild.name, NameKey(guild.name), guild.description, guild.emblem, guild.leastPoints,
                       int{guild.isPrivate}, guild.created});
}

void EnsureLeader(Turn& turn, std::string_view guildId) {
    const std::vector<GuildMember> members = MembersOf(turn, guildId);  // the highest first, then the oldest
    if (members.empty() || members[0].role == GuildRole::Leader) return;
    const auto person = std::ranges::find(members, false, &GuildMember::isResident);  // residents don't run a guild
    const GuildMember& next = person == members.end() ? members[0] : *person;
    SetRole(turn, next.id, GuildRole::Leader);
    ShowFeedByRole(turn, guildId, next.id, next.role, GuildRole::Leader);
}

void EndGuild(Turn& turn, std::string_view guildId) {
    WithdrawRequestsTo(turn, guildId);
    for (const FeedEvent& event : EventsOf(turn, {Feed::Type::Guild, std::string(guildId)})) {
        RemoveFeedEvent(turn, event.id);
    }
    turn.database.Run("DELETE FROM guild_members WHERE guild = ?", {guildId});
    turn.database.Run("DELETE FROM guilds WHERE id = ?", {guildId});
    ListAnew(turn, guildId);
}

}  // namespace

Refusal GuildRefusal(std::string_view code) {
    Refusal refusal(code);
    refusal.error["userErrorLocCode"] = code;
    return refusal;
}

void RefuseIfTooFast(Call& call) {
    if (!call.world.lobby.changesToGuild.Take(call.player.Id(), call.now)) throw GuildRefusal("GUILD_TOO_FAST");
}

std::optional<Guild> FindGuild(const Turn& turn, std::string_view guildId) {
    const std::optional<Row> row = turn.database.First(
        "SELECT name, description, emblem, least_points, is_private, created FROM guilds WHERE id = ?", {guildId});
    if (!row) return std::nullopt;
    return Guild{{row->Text(0), row->Text(1), row->Text(2), static_cast<int>(row->Int(3)), row->Int(4) != 0},
                 std::string(guildId),
                 row->Int(5)};
}

Guild GuildThatExists(const Turn& turn, std::string_view guildId) {
    std::optional<Guild> guild = FindGuild(turn, guildId);
    if (!guild) throw GuildRefusal("GUILD_GONE");
    return *std::move(guild);
}

bool IsFull(const Turn& turn, std::string_view guildId) {
    return turn.database.First("SELECT count(*) FROM guild_members WHERE guild = ?", {guildId})->Int(0) >=
           turn.data.Property("GuildConfigInfo")["maxSize"].AsInt();
}

// --- Who may do what

bool IsPermitted(const GameData& data, std::string_view matrix, GuildRole role, std::string_view what) {
    const Json& roles = data.Property("GuildRoles")[matrix];
    return std::ranges::count(roles.At(static_cast<size_t>(role)).Items(), Json(what)) > 0;
}

GuildMembership MembershipAllowedTo(Call& call, GuildAction action) {
    std::optional<GuildMembership> own = GuildOf(call, call.player.Id());
    if (!own) throw GuildRefusal("GUILD_NOT_IN_ONE");
    const std::string_view word = kGuildActions[static_cast<size_t>(action)];
    if (!IsPermitted(call.data, "actionPermissionMatrix", own->role, word)) throw GuildRefusal("GUILD_NOT_ALLOWED");
    RefuseIfTooFast(call);
    return *std::move(own);
}

GuildMember MemberBelow(Call& call, const GuildMembership& own, std::string_view memberId) {
    const std::vector<GuildMember> members = MembersOf(call, own.guild.id);
    const auto member = std::ranges::find(members, memberId, &GuildMember::id);
    if (member == members.end()) throw GuildRefusal("GUILD_MEMBER_GONE");
    if (member->role >= own.role) throw GuildRefusal("GUILD_NOT_ALLOWED");
    return *member;
}

// --- Changes

Guild Found(Turn& turn, std::string_view founderId, const GuildSettings& settings) {
    const Guild guild{settings, NewId(), turn.now};
    AddGuild(turn, guild);
    AddMember(turn, guild.id, founderId, GuildRole::Leader, turn.now);
    WithdrawRequestsOf(turn, founderId);
    // It stays for good: clients take an empty feed for one that they haven't fetched.
    PostGuildEvent(turn, {Feed::Type::Guild, guild.id}, "created", guild.Summary(), founderId, FeedEvent::kStays);
    PostGuildEvent(turn, {Feed::Type::Player, std::string(founderId)}, "created", guild.Summary(), founderId);
    ListAnew(turn, guild.id);
    TellGuild(turn, guild.id);
    return guild;
}

void SaveSettings(Turn& turn, const Guild& guild, std::string_view byWhom) {
    const Guild before = GuildThatExists(turn, guild.id);
    turn.database.Run(R"(UPDATE guilds SET name = ?, name_key = ?, description = ?, emblem = ?, least_points = ?,
                          is_private = ? WHERE id = ?)",
                      {guild.name, NameKey(guild.name), guild.description, guild.emblem, guild.leastPoints,
                       int{guild.isPrivate}, guild.id});
    TellProfile(turn, guild);
    ListAnew(turn, guild.id);
    if (guild.name == before.name) return;
    PostGuildEvent(turn, {Feed::Type::Guild, guild.id}, "guildRenamed", guild.Summary(), byWhom);
}

void Enter(Turn& turn, const Guild& guild, std::string_view memberId) {
    AddMember(turn, guild.id, memberId, GuildRole::Member, turn.now);
    WithdrawRequestsOf(turn, memberId);
    PostInBothFeeds(turn, "joined", guild.Summary(), memberId);
    ListAnew(turn, guild.id);
    TellGuild(turn, guild.id);
}

void Depart(Turn& turn, const GuildMembership& membership, std::string_view memberId, Departure how) {
    turn.database.Run("DELETE FROM guild_members WHERE member = ?", {memberId});
    EndCardRequestsOf(turn, memberId);
    if (how == Departure::Kicked) RememberSentAway(turn, memberId, membership.guild.id);
    PostInBothFeeds(turn, how == Departure::Left ? "left" : "kicked", membership.guild, memberId);
    if (MembersOf(turn, membership.guild.id).empty()) return EndGuild(turn, membership.guild.id);
    EnsureLeader(turn, membership.guild.id);
    ListAnew(turn, membership.guild.id);
    TellGuild(turn, membership.guild.id);
}

void Disband(Turn& turn, const GuildSummary& guild, std::string_view byWhom) {
    for (const GuildMember& member : MembersOf(turn, guild.id)) {
        EndCardRequestsOf(turn, member.id);
        if (member.isResident) continue;
        PostGuildEvent(turn, {Feed::Type::Player, member.id}, "disbanded", guild, byWhom);
        if (member.id != byWhom) turn.Push(member.id, "guildDisbanded", Json::Object());
    }
    EndGuild(turn, guild.id);
}

void GiveRole(Turn& turn, std::string_view guildId, const GuildMember& member, GuildRole role,
              std::string_view actingId) {
    const std::optional<Profile> acting = ProfileOf(turn, actingId);
    const auto change = [&](const GuildMember& one, GuildRole newRole) {
        SetRole(turn, one.id, newRole);
        ShowFeedByRole(turn, guildId, one.id, one.role, newRole);
        if (one.id == actingId) return;  // he made room: the other's news tells it
        const std::optional<Profile> profile = ProfileOf(turn, one.id);
        PostToFeed(turn, {Feed::Type::Guild, std::string(guildId)},
                   {.type = "roleChange",
                    .playerId = one.id,
                    .playerName = profile ? profile->displayName : "",
                    .payload = Json::Object({{"isPromoted", newRole > one.role},
                                             {"newRole", static_cast<int>(newRole)},
                                             {"actingPlayerName", acting ? acting->displayName : ""}})});
    };
    const std::vector<GuildMember> members = MembersOf(turn, guildId);
    const auto holder = [&](GuildRole held) { return std::ranges::find(members, held, &GuildMember::role); };
    const auto leader = holder(GuildRole::Leader), coLeader = holder(GuildRole::CoLeader);
    if (role >= GuildRole::CoLeader && coLeader != members.end() && coLeader->id != member.id) {
        change(*coLeader, GuildRole::Officer);
    }
    if (role == GuildRole::Leader && leader != members.end()) change(*leader, GuildRole::CoLeader);
    change(member, role);
    TellGuild(turn, guildId);
}

// --- The tables

std::vector<Sql> GuildTables() {
    return {
        R"(CREATE TABLE guilds (id TEXT PRIMARY KEY, name TEXT, name_key TEXT, description TEXT, emblem TEXT,
            least_points INTEGER, is_private INTEGER, created INTEGER))",
        "CREATE INDEX guilds_by_name ON guilds (name_key)",
        R"(CREATE TABLE guild_members (member TEXT PRIMARY KEY, guild TEXT, is_resident INTEGER, role INTEGER,
            joined_at INTEGER))",
        "CREATE INDEX guild_members_by_guild ON guild_members (guild)",
        "CREATE TABLE donated_cards (member TEXT PRIMARY KEY, cards INTEGER)",
        "CREATE INDEX guilds_led_by_residents ON guild_members (guild) WHERE is_resident AND role = 3",
    };
}

void AddGuildsOfResidents(World& world) {
    constexpr int64_t kAge = 90 * kMillisecondsADay;  // none of them has just been founded
    Turn turn(world);
    for (const Json& entry : turn.data.File("residents")["guilds"].Items()) {
        const bool isNameTaken =
            turn.database.First("SELECT 1 FROM guilds WHERE name_key = ?", {NameKey(entry["name"].AsString())})
                .has_value();
        if (isNameTaken || FindGuild(turn, entry["id"].AsString())) continue;
        const Guild guild{{entry["name"].AsString(), entry["description"].AsString(), entry["emblem"].AsString(),
                           static_cast<int>(entry["rankPointsMin"].AsInt()), entry["isPrivate"].AsBool()},
                          entry["id"].AsString(),
                          turn.now - kAge};
        AddGuild(turn, guild);
        for (const auto& [role, residents] : entry["members"].Members()) {
            const auto value = static_cast<GuildRole>(std::ranges::find(kRoleNames, role) - kRoleNames.begin());
            for (const Json& id : residents.Items()) AddMember(turn, guild.id, id.AsString(), value, guild.created);
        }
        EnsureLeader(turn, guild.id);  // who was to lead it may have joined another one
        PostGuildEvent(turn, {Feed::Type::Guild, guild.id}, "created", guild.Summary(),
                       entry["members"]["Leader"].At(0).AsString(), FeedEvent::kStays, guild.created);
    }
    turn.Commit();
}

}  // namespace server
