#pragma once

#include <array>
#include <string_view>

// What "GuildRoles" in the properties may allow a role. Clients are sent these very words.
namespace server {

enum class GuildAction { Invite, AnswerRequest, Kick, Edit, ChangeRole, Disband };
inline constexpr std::array<std::string_view, 6> kGuildActions = {"invite", "answerRequest", "kick",
                                                                  "edit",   "changeRole",    "disband"};

// The kinds of events that a guild's feed can have.
inline constexpr std::array<std::string_view, 8> kGuildFeedEvents = {
    "chat", "match", "guild", "cardDonationRequest", "rename", "roleChange", "tierChange", "membershipInvite"};

}  // namespace server
