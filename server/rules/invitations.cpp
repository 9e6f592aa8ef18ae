#include <algorithm>

#include "server/play/feature.h"
#include "server/rules/computer_matches.h"
#include "server/rules/guilds/membership.h"

// One player asks another for an unranked match.
namespace server {
namespace {

constexpr int64_t kBundleListBytes = 8192;

int64_t InvitationEnd(const Call& call) {
    const double seconds = call.data.Property("PrivateMatchmakingTimeout")["timeoutSeconds"].AsDouble();
    return call.now + static_cast<int64_t>(seconds * 1000);
}

void PushToFeed(Turn& turn, const Lobby::Invitation& invitation, bool deleted) {
    turn.Push(invitation.invited, "FeedEvent",
              Json::Object({{"feedType", "player"},
                            {"feedId", invitation.invited},
                            {"deleted", deleted},
                            {"event", invitation.event}}));
}

void ForgetInvitation(Turn& turn, const std::string& eventId) {
    turn.AfterCommit([&lobby = turn.world.lobby, eventId] { lobby.invitations.erase(eventId); });
}

// An accepted one stays until its time is up: while it is there, both may search in its group.
void WithdrawOpenInvitationsOf(Turn& turn, const std::string& playerId) {
    for (const auto& [eventId, invitation] : turn.world.lobby.invitations) {
        if (invitation.inviter != playerId || invitation.accepted) continue;
        PushToFeed(turn, invitation, true);
        ForgetInvitation(turn, eventId);
    }
}

// The request's invitation, if the caller has that part in it.
Lobby::Invitation& InvitationOf(Call& call, std::string Lobby::Invitation::*part) {
    auto& invitations = call.world.lobby.invitations;
    const auto found = invitations.find(call.Text("eventId"));
    if (found == invitations.end() || found->second.*part != call.player.Id() || found->second.expiresAt <= call.now) {
        throw Refusal("UNKNOWN_INVITATION");
    }
    return found->second;
}

// Only members of the own guild can be challenged. Who has challenged the player himself waits for an answer to that.
bool CanBeInvited(Call& call, const std::string& invited) {
    const std::optional<GuildMembership> own = GuildOf(call, call.player.Id()), theirs = GuildOf(call, invited);
    if (!own || !theirs || own->guild.id != theirs->guild.id || invited == call.player.Id()) return false;
    const Lobby& lobby = call.world.lobby;
    const bool hasInvitedThePlayer = std::ranges::any_of(lobby.invitations, [&](const auto& entry) {
        const Lobby::Invitation& earlier = entry.second;
        return earlier.inviter == invited && earlier.invited == call.player.Id() && earlier.expiresAt > call.now;
    });
    return !hasInvitedThePlayer && call.world.callers.IsConnected(invited) && !lobby.IsInMatch(invited) &&
           !IsFightingTheComputer(call, invited);
}

Json InviteToMatch(Call& call) {
    const std::string& invited = call.Text("invitedPlayerId");
    Lobby& lobby = call.world.lobby;
    if (!CanBeInvited(call, invited)) {
        Refusal refusal("INVITEE_UNAVAILABLE");
        refusal.error["userErrorLocCode"] = "private_matchmaking_invitee_unavailable";
        throw refusal;
    }
    if (!lobby.invitationsToFight.Take(call.player.Id(), call.now)) throw GuildRefusal("GUILD_TOO_FAST");
    WithdrawOpenInvitationsOf(call, call.player.Id());  // a player has one out

    const std::string eventId = NewId();
    Lobby::Invitation invitation{call.player.Id(), invited, NewId(), {}, InvitationEnd(call)};
    const Json payload = Json::Object({{"senderId", call.player.Id()},
                                       {"senderDisplayName", call.player.Load().displayName},
                                       {"matchGroup", invitation.group},
                                       {"bundleData", call.attributes["bundleData"]}});
    invitation.event = Json::Object({{"id", eventId},
                                     {"type", "privateMatchInvite"},
                                     {"time", call.now},
                                     {"expireAt", invitation.expiresAt},
                                     {"payload", payload}});
    call.AfterCommit([&lobby, eventId, invitation] { lobby.invitations[eventId] = invitation; });
    PushToFeed(call, invitation, false);
    return Json::Object({{"feedEventId", eventId}});
}

Json AcknowledgeInvitation(Call& call) {
    Lobby::Invitation& invitation = InvitationOf(call, &Lobby::Invitation::invited);
    if (invitation.accepted) throw Refusal("UNKNOWN_INVITATION");
    Json bundles = Json::Array();
    for (const Json& bundle : call.attributes["bundlesRequired"]["data"].Items()) bundles.Add(bundle.AsInt() ? 1 : 0);
    const bool accepted = call.Int("accepted");
    call.Push(invitation.inviter, "privateMatchAcknowledgement",
              Json::Object({{"accepted", accepted},
                            {"matchGroup", invitation.group},
                            {"bundleCompatibility", call.Int("bundleCompatibility")},
                            {"bundlesRequired", bundles}}));
    if (!accepted) {
        ForgetInvitation(call, call.Text("eventId"));
        return {};
    }
    call.AfterCommit([&invitation, end = InvitationEnd(call)] {
        invitation.accepted = true;
        invitation.expiresAt = end;  // accepted at the last moment, there is still time to search
    });
    return {};
}

Json WithdrawInvitation(Call& call) {
    PushToFeed(call, InvitationOf(call, &Lobby::Invitation::inviter), true);
    ForgetInvitation(call, call.Text("eventId"));
    return {};
}

void WithdrawThoseOfWhoIsGone(World& world, const std::string& playerId) {
    Turn turn(world);
    WithdrawOpenInvitationsOf(turn, playerId);
    turn.Commit();
}

void ExpireInvitations(World& world) {
    const auto isOver = [&](const auto& entry) { return entry.second.expiresAt <= world.Now(); };
    if (std::ranges::none_of(world.lobby.invitations, isOver)) return;
    Turn turn(world);
    for (const auto& [eventId, invitation] : world.lobby.invitations) {
        if (invitation.expiresAt > turn.now) continue;
        if (!invitation.accepted) PushToFeed(turn, invitation, true);
        ForgetInvitation(turn, eventId);
    }
    turn.Commit();
}

}  // namespace

Feature InvitationsFeature() {
    return {
        .name = "invitations",
        .rules = {{"Matchmaking_RequestPrivateUnrankedMatch",
                   {Attribute::Text("invitedPlayerId"), Attribute::Object("bundleData", kBundleListBytes)},
                   InviteToMatch},
                  {"Matchmaking_AcknowledgePrivateUnrankedMatch",
                   {Attribute::Text("eventId"), Attribute::Flag("accepted"),
                    Attribute::Int("bundleCompatibility", 0, 2),
                    Attribute::Object("bundlesRequired", kBundleListBytes)},
                   AcknowledgeInvitation},
                  {"Matchmaking_AbortPrivateUnrankedMatch", {Attribute::Text("eventId")}, WithdrawInvitation}},
        .onPlayerGone = WithdrawThoseOfWhoIsGone,
        .onTick = ExpireInvitations,
    };
}

}  // namespace server
