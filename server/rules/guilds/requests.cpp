#include "server/rules/guilds/requests.h"

#include "server/data/day.h"
#include "server/play/feature.h"
#include "server/rules/feeds.h"
#include "server/rules/guilds/membership.h"

namespace server {
namespace {

constexpr int64_t kRequestStays = 7 * kMillisecondsADay;  // as long as its event in the feeds

struct MembershipRequest {
    std::string memberId;
    std::string guildId;
    bool isInvitation = false;
    std::string guildEvent;   // in the guild's feed
    std::string playerEvent;  // in the player's, for an invitation
};

MembershipRequest ReadRequest(const Row& row) {
    return {row.Text(0), row.Text(1), row.Int(2) != 0, row.Text(3), row.Text(4)};
}

std::optional<MembershipRequest> FindRequest(const Turn& turn, std::string_view memberId, std::string_view guildId) {
    const std::optional<Row> row = turn.database.First(
        R"(SELECT member, guild, is_invitation, guild_event, player_event FROM guild_requests
            WHERE member = ? AND guild = ? AND made_at > ?)",
        {memberId, guildId, turn.now - kRequestStays});
    return row ? std::optional(ReadRequest(*row)) : std::nullopt;
}

void Withdraw(Turn& turn, const MembershipRequest& request) {
    turn.database.Run("DELETE FROM guild_requests WHERE member = ? AND guild = ?", {request.memberId, request.guildId});
    RemoveFeedEvent(turn, request.guildEvent);
    if (!request.playerEvent.empty()) RemoveFeedEvent(turn, request.playerEvent);
}

// Whoever looks at the guild's feed gets them all. Players who ask to join don't count, and never give way.
void WithdrawOldestInvitations(Turn& turn, std::string_view guildId) {
    constexpr int kMostInvitations = 100;
    for (const Row& row : turn.database.All(
             R"(SELECT member, guild, is_invitation, guild_event, player_event FROM guild_requests
                 WHERE guild = ? AND is_invitation ORDER BY rowid DESC LIMIT -1 OFFSET ?)",
             {guildId, kMostInvitations})) {
        Withdraw(turn, ReadRequest(row));
    }
}

void Make(Turn& turn, const Guild& guild, std::string_view memberId, std::string_view inviterId) {
    const bool isInvitation = !inviterId.empty();
    turn.database.Run("DELETE FROM guild_requests WHERE made_at <= ?", {turn.now - kRequestStays});
    const auto event = [&](std::string_view aboutWhom) {
        return FeedEvent{.type = "membershipInvite",
                         .playerId = std::string(aboutWhom),
                         .playerName = ProfileOf(turn, aboutWhom)->displayName,
                         .payload = Json::Object({{"guildId", guild.id}, {"guildName", guild.name}}),
                         .expiresAt = turn.now + kRequestStays};
    };
    const std::string guildEvent = PostToFeed(turn, {Feed::Type::Guild, guild.id}, event(memberId));
    const std::string playerEvent =
        isInvitation ? PostToFeed(turn, {Feed::Type::Player, std::string(memberId)}, event(inviterId)) : "";
    const bool asksResident = isInvitation && !Player::Exists(turn, memberId);
    const int64_t answerAt = asksResident ? turn.now + turn.world.Random(10'000, 50'000) : 0;
    turn.database.Run("INSERT OR REPLACE INTO guild_requests VALUES (?, ?, ?, ?, ?, ?, ?)",
                      {memberId, guild.id, int{isInvitation}, turn.now, answerAt, guildEvent, playerEvent});
    if (isInvitation) WithdrawOldestInvitations(turn, guild.id);
}

void RefuseIfFull(const Turn& turn, const Guild& guild) {
    if (IsFull(turn, guild.id)) throw GuildRefusal("GUILD_FULL");
}

bool WasSentAway(const Turn& turn, std::string_view memberId, std::string_view guildId) {
    return turn.database
        .First("SELECT 1 FROM sent_away WHERE member = ? AND guild = ? AND time > ?",
               {memberId, guildId, turn.now - kMillisecondsADay})
        .has_value();
}

// --- Of a player

Json JoinGuild(Call& call) {
    if (GuildOf(call, call.player.Id())) throw GuildRefusal("GUILD_ALREADY_IN_ONE");
    const Guild guild = GuildThatExists(call, call.Text("teamId"));
    const std::optional<MembershipRequest> request = FindRequest(call, call.player.Id(), guild.id);
    const bool isInvited = request && request->isInvitation;
    if (!isInvited && call.player.Load().rankPoints < guild.leastPoints) throw GuildRefusal("GUILD_RANK_TOO_LOW");
    RefuseIfFull(call, guild);
    RefuseIfTooFast(call);
    if (isInvited || (!guild.isPrivate && !WasSentAway(call, call.player.Id(), guild.id))) {
        Enter(call, guild, call.player.Id());
        return Json::Object({{"requestedToJoinPrivate", false}, {"guildJoinTime", call.now}});
    }
    if (!request) Make(call, guild, call.player.Id(), "");
    return Json::Object({{"requestedToJoinPrivate", true}});
}

Json AnswerInvitation(Call& call) {
    const std::optional<MembershipRequest> request = FindRequest(call, call.player.Id(), call.Text("targetGuildId"));
    if (!request || !request->isInvitation) throw GuildRefusal("GUILD_INVITE_GONE");
    if (call.Int("approved") == 0) {
        Withdraw(call, *request);
        return {};
    }
    if (GuildOf(call, call.player.Id())) throw GuildRefusal("GUILD_ALREADY_IN_ONE");
    const Guild guild = GuildThatExists(call, request->guildId);
    RefuseIfFull(call, guild);
    Enter(call, guild, call.player.Id());
    return {};
}

// --- Of an officer

Json Invite(Call& call) {
    const GuildMembership own = MembershipAllowedTo(call, GuildAction::Invite);
    const std::string& invited = call.Text("targetPlayerId");
    if (!ProfileOf(call, invited)) throw Refusal("UNKNOWN_PLAYER");
    const std::optional<GuildMembership> theirs = GuildOf(call, invited);
    if (theirs && theirs->guild.id == own.guild.id) throw GuildRefusal("GUILD_ALREADY_MEMBER");
    const Guild guild = GuildThatExists(call, own.guild.id);
    RefuseIfFull(call, guild);
    const std::optional<MembershipRequest> request = FindRequest(call, invited, guild.id);
    if (request && request->isInvitation) return {};
    if (request && !theirs) {  // both want it
        Enter(call, guild, invited);
        return {};
    }
    Make(call, guild, invited, call.player.Id());
    return {};
}

Json AnswerJoinRequest(Call& call) {
    const GuildMembership own = MembershipAllowedTo(call, GuildAction::AnswerRequest);
    const std::optional<MembershipRequest> request = FindRequest(call, call.Text("requestingPlayerId"), own.guild.id);
    if (!request) throw GuildRefusal("GUILD_INVITE_GONE");
    if (call.Int("approved") == 0) {
        Withdraw(call, *request);
        return {};
    }
    if (request->isInvitation) throw GuildRefusal("GUILD_INVITE_UNANSWERED");  // the invited player's answer counts
    const Guild guild = GuildThatExists(call, own.guild.id);
    RefuseIfFull(call, guild);
    Enter(call, guild, request->memberId);
    return {};
}

// --- Of residents, who let in whoever asks and join whoever invites them

// The invited ones when they have thought about it. Who asks to join is let in by whoever leads the guild by then: a
// person answers himself, and a resident waits for a day with somebody who was sent away.
std::optional<Row> NextForResidents(World& world) {
    constexpr int64_t kTimeToThink = 30'000;
    const int64_t now = world.Now();
    return world.database.First(
        R"(SELECT member, guild, is_invitation, guild_event, player_event FROM guild_requests
            WHERE is_invitation AND answer_at BETWEEN 1 AND ?1
           UNION ALL
           SELECT asking.member, asking.guild, is_invitation, guild_event, player_event
            FROM guild_members AS leader JOIN guild_requests AS asking ON asking.guild = leader.guild
            WHERE leader.is_resident AND leader.role = 3 AND NOT is_invitation AND made_at BETWEEN ?2 AND ?3
                  AND NOT EXISTS (SELECT 1 FROM sent_away WHERE sent_away.member = asking.member
                                   AND sent_away.guild = asking.guild AND time > ?4))",
        {now, now - kRequestStays + 1, now - kTimeToThink, now - kMillisecondsADay});
}

void LetResidentsAnswer(World& world) {
    if (!world.HasChanged("seconds of the residents' answers", std::to_string(world.Now() / 5000))) return;
    for (std::optional<Row> row = NextForResidents(world); row; row = NextForResidents(world)) {
        Turn turn(world);
        const MembershipRequest request = ReadRequest(*row);
        const std::optional<Guild> guild = FindGuild(turn, request.guildId);
        if (guild && !IsFull(turn, guild->id) && !GuildOf(turn, request.memberId)) {
            Enter(turn, *guild, request.memberId);
        } else {
            Withdraw(turn, request);
        }
        turn.Commit();
    }
}

}  // namespace

void WithdrawRequestsOf(Turn& turn, std::string_view memberId) {
    for (const Row& row : turn.database.All(
             "SELECT member, guild, is_invitation, guild_event, player_event FROM guild_requests WHERE member = ?",
             {memberId})) {
        Withdraw(turn, ReadRequest(row));
    }
}

void WithdrawRequestsTo(Turn& turn, std::string_view guildId) {
    for (const Row& row : turn.database.All(
             "SELECT member, guild, is_invitation, guild_event, player_event FROM guild_requests WHERE guild = ?",
             {guildId})) {
        Withdraw(turn, ReadRequest(row));
    }
}

void RememberSentAway(Turn& turn, std::string_view memberId, std::string_view guildId) {
    turn.database.Run("DELETE FROM sent_away WHERE time <= ?", {turn.now - kMillisecondsADay});
    turn.database.Run("INSERT OR REPLACE INTO sent_away VALUES (?, ?, ?)", {memberId, guildId, turn.now});
}

Feature GuildRequestsFeature() {
    return {
        .name = "guild requests",
        .rules = {{"Guilds_Join", {Attribute::Text("teamId")}, JoinGuild},
                  {"Guilds_AcknowledgeGuildInvite",
                   {Attribute::Text("targetGuildId"), Attribute::Flag("approved")},
                   AnswerInvitation},
                  {"Guilds_SendGuildInvite", {Attribute::Text("targetPlayerId")}, Invite},
                  {"Guilds_AcknowledgeJoinRequest",
                   {Attribute::Text("requestingPlayerId"), Attribute::Flag("approved")},
                   AnswerJoinRequest}},
        .tables = {R"(CREATE TABLE guild_requests (member TEXT, guild TEXT, is_invitation INTEGER, made_at INTEGER,
                       answer_at INTEGER, guild_event TEXT, player_event TEXT, PRIMARY KEY (member, guild)))",
                   "CREATE INDEX guild_requests_by_guild ON guild_requests (guild)",
                   "CREATE INDEX guild_requests_by_answer ON guild_requests (answer_at)",
                   "CREATE TABLE sent_away (member TEXT, guild TEXT, time INTEGER, PRIMARY KEY (member, guild))"},
        .onTick = LetResidentsAnswer,
    };
}

}  // namespace server
