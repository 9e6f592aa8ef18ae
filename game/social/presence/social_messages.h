#pragma once

#include <string>

#include "engine/types/enum_table.h"
#include "game/core/messages/messaging.h"

// What became known of guilds and other players. It lies this low because the player's own model listens, too.

// From where a guild is known.
enum class GuildSource { Unknown = -1, Recommended, SearchResults, Leaderboard };
inline const engine::EnumTable& EnumTableOf(GuildSource) {
    static constexpr engine::EnumMember members[] = {
        {"Unknown", -1}, {"Recommended", 0}, {"SearchResults", 1}, {"Leaderboard", 2}};
    static constexpr engine::EnumTable table{"GuildSource", members};
    return table;
}

namespace Messages {
inline constexpr QM::Message<> OnPlayerGuildStateChanged{"OnPlayerGuildStateChanged"};   // into a guild, or out of it
inline constexpr QM::Message<std::string> OnGuildProfileUpdate{"OnGuildProfileUpdate"};  // the guild's id
inline constexpr QM::Message<std::string> OnGuildMemberListUpdate{"OnGuildMemberListUpdate"};  // the guild's id
inline constexpr QM::Message<GuildSource> OnKnownGuildDataUpdated{"OnKnownGuildDataUpdated"};
inline constexpr QM::Message<> OnGuildChestEventUpdated{"OnGuildChestEventUpdated"};
inline constexpr QM::Message<std::string> OnSocialPlayerUpdate{"OnSocialPlayerUpdate"};  // the player's id
inline constexpr QM::Message<> OnAutoRejectAllPrivateMatchInvites{"OnAutoRejectAllPrivateMatchInvites"};
}  // namespace Messages
