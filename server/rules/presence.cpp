#include "server/rules/presence.h"

#include <algorithm>

#include "server/data/day.h"
#include "server/play/feature.h"
#include "server/rules/guilds/list.h"

namespace server {
namespace {

constexpr const char* kOffline = "OFFLINE";

void KeepLastSeen(Turn& turn, std::string_view playerId) {
    turn.database.Run("INSERT OR REPLACE INTO last_seen VALUES (?, ?)", {playerId, turn.now});
    ListGuildOf(turn, playerId);
}

// To those of his guild who look at their list of members.
void PassOnPresence(Turn& turn, const std::string& playerId, const std::string& code) {
    const std::optional<GuildMembership> membership = GuildOf(turn, playerId);
    if (!membership) return;
    const auto& watching = turn.world.lobby.watchesPresencesUntil;
    for (const GuildMember& member : MembersOf(turn, membership->guild.id)) {
        const auto until = watching.find(member.id);
        if (member.id == playerId || until == watching.end() || until->second < turn.now) continue;
        turn.Push(member.id, "socialPlayerPresence",
                  Json::Object({{"id", playerId}, {"presence", code}, {"online", code != kOffline}}));
    }
}

// Of too many words in a row only the last is told, later. An unchanged one is told, too: it says that he is there.
void PassOnInTime(Turn& turn, const std::string& playerId, const std::string& code) {
    Lobby& lobby = turn.world.lobby;
    if (lobby.presencesTold.Take(playerId, turn.now)) {
        lobby.untoldPresences.erase(playerId);
        PassOnPresence(turn, playerId, code);
    } else {
        lobby.untoldPresences.insert(playerId);
    }
}

void PassOnWhatWaits(World& world) {
    Lobby& lobby = world.lobby;
    if (lobby.untoldPresences.empty() ||
        !world.HasChanged("second of the presences", std::to_string(world.Now() / 1000))) {
        return;
    }
    Turn turn(world);
    for (const std::string& playerId : std::set(lobby.untoldPresences)) {
        const auto found = lobby.presences.find(playerId);
        PassOnInTime(turn, playerId, found == lobby.presences.end() ? std::string(kOffline) : found->second.code);
    }
    turn.Commit();
}

Json UpdatePresence(Call& call) {
    constexpr std::string_view kCodes[] = {"FE", "MM", "MP", "RP", kOffline};
    const std::string& code = call.Text("presenceString");
    if (std::ranges::count(kCodes, code) == 0) throw Refusal("INVALID_ATTRIBUTE");
    if (code == kOffline) KeepLastSeen(call, call.player.Id());
    PassOnInTime(call, call.player.Id(), code);
    call.AfterCommit([&call, code] { call.world.lobby.presences[call.player.Id()] = {code, call.now}; });
    return {};
}

Json WatchPresences(Call& call) {
    const auto time = static_cast<int64_t>(call.data.Property("GuildConfigInfo")["presenceInterestTimeout"].AsDouble());
    call.AfterCommit([&call, until = call.Int("interestedInPresenceUpdates") != 0 ? call.now + time : 0] {
        call.world.lobby.watchesPresencesUntil[call.player.Id()] = until;
    });
    return {};
}

void TellThatHeIsGone(World& world, const std::string& playerId) {
    world.lobby.presences.erase(playerId);
    world.lobby.watchesPresencesUntil.erase(playerId);
    Turn turn(world);
    KeepLastSeen(turn, playerId);
    PassOnInTime(turn, playerId, std::string(kOffline));
    turn.Commit();
}

}  // namespace

Sighting LastSightingOf(const Turn& turn, const GuildMember& member) {
    if (member.isResident) return {kOffline, turn.now - (2 + std::ssize(member.id) % 7) * kMillisecondsAnHour};
    const auto& presences = turn.world.lobby.presences;
    if (const auto found = presences.find(member.id); found != presences.end()) {
        const auto& [code, since] = found->second;
        return {code, code == kOffline ? since : turn.now};
    }
    const std::optional<Row> row = turn.database.First("SELECT time FROM last_seen WHERE player = ?", {member.id});
    return {kOffline, std::max(row ? row->Int(0) : 0, member.joinedAt)};
}

Feature PresenceFeature() {
    return {
        .name = "presence",
        .rules = {{"Player_UpdatePresence", {Attribute::Text("presenceString")}, UpdatePresence},
                  {"Player_UpdateMessageListening", {Attribute::Flag("interestedInPresenceUpdates")}, WatchPresences}},
        .tables = {"CREATE TABLE last_seen (player TEXT PRIMARY KEY, time INTEGER)"},
        .onPlayerGone = TellThatHeIsGone,
        .onTick = PassOnWhatWaits,
    };
}

}  // namespace server
