#include <algorithm>

#include "server/play/feature.h"
#include "server/rules/developers.h"
#include "server/rules/events.h"
#include "server/rules/guilds.h"
#include "server/rules/match_results.h"
#include "services/crypto.h"

// Two people find each other.
namespace server {
namespace {

constexpr std::string_view kRankedCode = "MULTI_1VS1";
constexpr std::string_view kUnrankedCode = "MULTI_1VS1_U";
constexpr std::string_view kEventCode = "MULTI_1VS1_E";  // the group is the event's instance
constexpr int64_t kSearchTime = 10'000;
constexpr int kReportSeconds = 1;  // a report's way to the relay

void TellNotFound(World& world, const Lobby::Search& search) {
    world.callers.Send(search.connection, Json::Object({{"type", "matchNotFound"}, {"messageId", search.id}}));
}

MatchKind KindOf(const Lobby::Search& search) {
    if (search.shortCode == kEventCode) return MatchKind::Event;
    return search.shortCode == kRankedCode ? MatchKind::Ranked : MatchKind::Unranked;
}

// The entry of an event match; empty for others.
std::string EntryOf(Turn& turn, const Lobby::Search& search) {
    const bool isEvent = KindOf(search) == MatchKind::Event;
    return isEvent ? EntryToFightWith(turn, Player(turn, search.userId), search.group) : std::string();
}

bool MayFight(Turn& turn, const Lobby::Search& search) {
    if (KindOf(search) == MatchKind::Event) return !EntryOf(turn, search).empty();
    return Player(turn, search.userId).HasFullDeck();
}

RoomOrder::Participant DescribeParticipant(const Turn& turn, const Player& player, int peerId, const Json& presetDeck) {
    const Profile profile = player.Load();
    const std::optional<GuildMembership> membership = GuildOf(turn, player.Id());
    Json data = Json::Object({{"peerId", peerId},
                              {"playerId", player.Id()},
                              {"displayName", profile.displayName},
                              {"guildName", membership ? membership->guild.name : ""},
                              {"guildEmblem", membership ? membership->guild.emblem : ""},
                              {"rankPoints", profile.rankPoints},
                              {"level", profile.level},
                              {"tier", profile.tier},
                              {"deck", presetDeck.IsObject() ? presetDeck : player.EquippedDeck()}});
    if (membership) {  // a replay shows a guild mate on the viewer's own side
        data["clanId"] = membership->guild.id;
        data["clanName"] = membership->guild.name;
    }
    return {peerId, player.Id(), services::RandomHex(32), data.ToText()};
}

int LongestBattleSeconds(const GameData& data) {
    const Json& clock = data.Definition("logicMatchController")["unitData"];
    const int64_t fight = clock["timeLimitInSeconds"].AsInt() + clock["overtimeDurationInSeconds"].AsInt();
    return kIntroSeconds + static_cast<int>(fight) + kReportSeconds;
}

void OpenRoomFor(Turn& turn, const std::array<Lobby::Search, 2>& pair) {
    World& world = turn.world;
    RoomOrder order;
    order.matchId = NewId();
    order.sessionId = NewId();
    const MatchKind kind = KindOf(pair[0]);
    const EventRules rules = kind == MatchKind::Event ? RulesOfEvent(turn, pair[0].group) : EventRules();
    order.matchType = static_cast<int>(kind);
    order.matchMakingVersion = turn.data.File("versions")["matchMakingVersion"].AsString();
    order.unitDefinitionsRevision = turn.data.Revision();
    order.shortestBattle = world.settings.development ? 0 : kShortestBattleSeconds * kFramesASecond;
    order.longestBattle = LongestBattleSeconds(turn.data) * kFramesASecond;
    Json participants = Json::Array();
    int highestTier = 1;
    for (int side = 0; side < 2; ++side) {
        const Player player(turn, pair[side].userId);
        const Profile profile = player.Load();
        order.participants[side] = DescribeParticipant(turn, player, side + 1, rules.deck);
        participants.Add(
            Json::Object({{"userId", player.Id()}, {"peerId", side + 1}, {"displayName", profile.displayName}}));
        highestTier = std::max(highestTier, profile.tier);
    }
    const Json settings = NewGameSettings(turn, highestTier, rules.gameSettings);
    order.gameSettingsJson = settings.ToText();

    world.rooms.Open(order, world.roomListener);
    const Battle battle{.sessionId = order.sessionId,
                        .kind = kind,
                        .tier = static_cast<int>(settings["matchTier"].AsInt()),
                        .specialArena = settings["arenaEnvOverride"].AsString()};
    world.lobby.matches[order.matchId] = {battle,
                                          {pair[0].userId, pair[1].userId},
                                          {pair[0].connection, pair[1].connection},
                                          {EntryOf(turn, pair[0]), EntryOf(turn, pair[1])}};
    std::erase_if(world.lobby.invitations, [&](const auto& entry) { return entry.second.group == pair[0].group; });
    for (int side = 0; side < 2; ++side) {
        world.lobby.awaitedReplays.erase(pair[side].userId);
        const Caller& caller = *world.callers.Find(pair[side].connection);
        const Json found = Json::Object({{"matchId", order.matchId},
                                         {"participants", participants},
                                         {"relayAddress", world.rooms.AddressFor(caller.link.fileAddress)},
                                         {"matchToken", order.participants[side].matchToken}});
        world.callers.Send(caller.id, Json::Object({{"type", "matchFound"}, {"body", found}}));
    }
}

// Two at one table share a group that one of them has made: his own id, and 17 digits for the time.
constexpr std::size_t kTableDigits = 17;

bool IsTableGroup(const std::string& group) {
    return group.size() > kTableDigits && std::all_of(group.end() - kTableDigits, group.end(),
                                                      [](char letter) { return letter >= '0' && letter <= '9'; });
}

bool HasMadeGroup(const Lobby::Search& search) {
    return IsTableGroup(search.group) && search.group.substr(0, search.group.size() - kTableDigits) == search.userId;
}

// The search waits in the list whatever happens: should this fail, GiveUpSearches tells the client in the end.
void PairOrWait(World& world, const Lobby::Search& search) {
    std::vector<Lobby::Search>& searches = world.lobby.searches;
    searches.push_back(search);
    Turn turn(world);  // only reads
    // Anybody may name such a group; but nobody is paired in it without who has made it.
    const bool isInvited = std::ranges::any_of(world.lobby.invitations,
                                               [&](const auto& entry) { return entry.second.group == search.group; });
    const auto mayMeet = [&](const Lobby::Search& other) {
        return search.shortCode != kUnrankedCode || isInvited || HasMadeGroup(search) || HasMadeGroup(other);
    };
    // Invited friends may try again at once: they have no computer to fall back on.
    const auto comes = [&](const Lobby::Search& one) {
        return one.shortCode == kUnrankedCode || !world.lobby.MissesRelay(one.userId, turn.now);
    };
    const auto partner = std::ranges::find_if(searches, [&](const Lobby::Search& other) {
        // The deck may have been taken apart since the search began, or the event be over.
        return other.id != search.id && other.shortCode == search.shortCode && other.group == search.group &&
               other.ofDevelopers == search.ofDevelopers && mayMeet(other) && comes(other) && comes(search) &&
               MayFight(turn, other);
    });
    if (partner == searches.end()) return;
    OpenRoomFor(turn, {*partner, search});
    searches.erase(partner);
    searches.pop_back();
}

bool IsInvitedTo(const Call& call, const std::string& group) {
    return std::ranges::any_of(call.world.lobby.invitations, [&](const auto& entry) {
        const Lobby::Invitation& invitation = entry.second;
        return invitation.accepted && invitation.group == group && invitation.expiresAt > call.now &&
               (invitation.inviter == call.player.Id() || invitation.invited == call.player.Id());
    });
}

// Whoever searches has left his match, or won't come to the room that still waits for him.
void LeaveOldMatch(Call& call) {
    World& world = call.world;
    for (const auto& [matchId, match] : world.lobby.matches) {
        if (std::ranges::count(match.userIds, call.player.Id()) == 0) continue;
        if (world.rooms.Abandon(matchId, call.player.Id())) world.lobby.RememberMissed(call.player.Id(), call.now);
    }
}

bool MustPlayTheComputer(const Call& call) {
    const Lobby& lobby = call.world.lobby;
    const auto comes = [&](const std::string& userId) {
        return !userId.empty() && !lobby.MissesRelay(userId, call.now);
    };
    return !comes(call.player.Id()) || std::ranges::none_of(call.world.callers.All(), [&](const auto& entry) {
        return entry.second.userId != call.player.Id() && comes(entry.second.userId);
    });
}

Json CancelSearch(Call& call) {
    call.AfterCommit([&call] { call.world.lobby.EndSearchOf(call.player.Id()); });
    return Json::Object();
}

// Nor will he come to a room that was opened while his cancel was on its way.
Json CancelByPlayer(Call& call) {
    LeaveOldMatch(call);
    return CancelSearch(call);
}

Json BeginSearch(Call& call, const std::string& sentCode, bool mayForceComputer) {
    constexpr std::string_view kVerified = "_MANUAL";
    const std::string code =
        sentCode.substr(0, sentCode.size() - (sentCode.ends_with(kVerified) ? kVerified.size() : 0));
    const std::string& group = call.Text("matchGroup");
    if (code != kRankedCode && code != kUnrankedCode && code != kEventCode) throw Refusal("UNKNOWN_SHORT_CODE");
    // Friends who named the same one would always meet, and win in turns.
    if (code == kRankedCode && !group.empty()) throw Refusal("INVALID_ATTRIBUTE");
    if (code == kUnrankedCode && !IsInvitedTo(call, group) && !IsTableGroup(group)) throw Refusal("NOT_INVITED");
    const Lobby::Search search{NewId(),
                               call.player.Id(),
                               call.caller.id,
                               code,
                               group,
                               call.now + kSearchTime,
                               UsesDevelopersMatchmaking(call, call.player)};
    if (!MayFight(call, search)) throw Refusal(code == kEventCode ? "NO_ENTRY_TO_FIGHT_WITH" : "DECK_NOT_FULL");

    CancelSearch(call);
    LeaveOldMatch(call);
    if (mayForceComputer && code != kUnrankedCode && MustPlayTheComputer(call)) {
        return Json::Object({{"forceSp", true}});
    }
    call.afterAnswer = [&world = call.world, search] { PairOrWait(world, search); };
    return Json::Object({{"matchID", search.id}, {"matchGroup", group}, {"shortCode", sentCode}});
}

Json SearchForMatch(Call& call) {
    return BeginSearch(call, call.Text("matchShortCode"), true);
}

Json VerifiedSearch(Call& call) {
    return BeginSearch(call, call.Text("shortCode"), true);
}

Json PlainMatchmaking(Call& call) {
    const std::string& action = call.Text("action");
    if (!action.empty() && action != "cancel") throw Refusal("UNKNOWN_ACTION");
    const Json scriptData = action.empty() ? BeginSearch(call, call.Text("shortCode"), false) : CancelByPlayer(call);
    return Json::Object({{"scriptData", scriptData}});
}

void GiveUpSearches(World& world) {
    std::erase_if(world.lobby.searches, [&](const Lobby::Search& search) {
        if (world.Now() < search.givenUpAt) return false;
        TellNotFound(world, search);
        return true;
    });
}

}  // namespace

Feature MatchmakingFeature() {
    const Attribute group = Attribute::Text("matchGroup").Optional();
    return {
        .name = "matchmaking",
        .rules = {{".matchmaking",
                   {Attribute::Text("shortCode"), group, Attribute::Text("action").Optional()},
                   PlainMatchmaking},
                  {"Matchmaking_Search", {Attribute::Text("matchShortCode"), group}, SearchForMatch},
                  {"Matchmaking_VerifiedSearch", {Attribute::Text("shortCode"), group}, VerifiedSearch},
                  {"CancelCustomMatchmakingRequest", {}, CancelByPlayer}},
        .onTick = GiveUpSearches,
    };
}

}  // namespace server
