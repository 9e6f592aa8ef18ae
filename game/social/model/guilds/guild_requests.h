/*
 * Defines the guild messages exchanged with the backend: requests that name their call and set its
 * attributes, and records for the data in answers and pushes. The strings given to
 * SetEventAttribute and in Fields are the names used on the wire, so a member may be renamed but
 * its string may not. GuildsProvider sends most of these requests and reads the records, where an
 * optional member lets it tell missing data from empty data.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "game/online/requests/base_request.h"
#include "game/social/model/guilds/guild.h"

// What the client asks the backend about guilds, and what that answers and pushes.

// --- Which guilds there are

struct Guilds_GetRequest : BaseRequest {
    explicit Guilds_GetRequest(const std::string& teamId) : BaseRequest("Guilds_Get") {  // empty: the player's own
        SetEventAttribute("teamId", teamId);
    }
};
// Serves both the answer to Guilds_Get and the "guildUpdate" push. In the answer, no guild or one
// with an empty teamId means that the player is in none; a push without a guild is ignored.
struct ReceivedGuild {
    void Fields(RecordFields& field) { field("guild", guild); }
    std::optional<GuildData> guild;
};
using Guilds_GetResponse = ResponseOf<ReceivedGuild>;

struct Guilds_GetRecommendedRequest : BaseRequest {
    Guilds_GetRecommendedRequest() : BaseRequest("Guilds_GetRecommended") {}
};
// Suggestions are profiles only, without member lists or chest events.
struct RecommendedGuilds {
    void Fields(RecordFields& field) { field("suggestions", suggestions); }
    std::vector<GuildProfileData> suggestions;
};
using Guilds_GetRecommendedResponse = ResponseOf<RecommendedGuilds>;

// GuildsProvider trims the text before it comes here; the request passes it on as given.
struct Guilds_SearchByNameRequest : BaseRequest {
    explicit Guilds_SearchByNameRequest(const std::string& searchText) : BaseRequest("Guilds_SearchByName") {
        SetEventAttribute("searchText", searchText);
    }
};
struct FoundGuilds {
    void Fields(RecordFields& field) { field("matches", matches); }
    std::vector<GuildProfileData> matches;
};
using Guilds_SearchByNameResponse = ResponseOf<FoundGuilds>;

// --- Founding and editing

// What a leader chooses.
struct GuildConfig {
    std::string guildName;
    std::string infoText;
    bool isPrivate = false;
    int minRankPoints = 0;
    std::string emblemConfig;

    services::Json ToJson() const;
};

// The error of a refused one names the fields that the player can mend.
struct RefusedGuildConfig {
    // Read from the "error" part of a failed answer. When the list is empty or can't be read, a
    // dialog tells the player instead.
    void Fields(RecordFields& field) { field("badFields", badFields); }
    std::vector<std::string> badFields;  // "guildName", "infoText"
};

struct Guilds_CreateAndJoinRequest : BaseRequest {
    explicit Guilds_CreateAndJoinRequest(const GuildConfig& config) : BaseRequest("Guilds_CreateAndJoin") {
        SetEventAttribute("guildConfig", config.ToJson());
    }
};
// The amount is what was taken, as a positive number: 500 here is applied to the player's currency
// as -500.
struct FoundedGuild {
    void Fields(RecordFields& field) {
        field("currencyType", currencyType)("amountDebited", amountDebited)("guildJoinTime", guildJoinTime);
    }

    std::string currencyType;
    int amountDebited = 0;
    std::int64_t guildJoinTime = 0;  // in Unix milliseconds
};
using Guilds_CreateAndJoinResponse = ResponseOf<FoundedGuild>;

// Sends the whole configuration, not just what has changed, and no guild id.
struct Guilds_UpdateRequest : BaseRequest {
    explicit Guilds_UpdateRequest(const GuildConfig& config) : BaseRequest("Guilds_Update") {
        SetEventAttribute("guildConfig", config.ToJson());
    }
};

// --- Joining and leaving

struct Guilds_JoinRequest : BaseRequest {
    explicit Guilds_JoinRequest(const std::string& teamId) : BaseRequest("Guilds_Join") {
        SetEventAttribute("teamId", teamId);
    }
};
// For a private guild the player is not a member yet, so the provider keeps guildJoinTime only
// when requestedToJoinPrivate is false.
struct JoinedGuild {
    void Fields(RecordFields& field) {
        field("requestedToJoinPrivate", requestedToJoinPrivate)("guildJoinTime", guildJoinTime);
    }

    bool requestedToJoinPrivate = false;  // its officers have been asked
    std::int64_t guildJoinTime = 0;       // in Unix milliseconds
};
using Guilds_JoinResponse = ResponseOf<JoinedGuild>;

// Leaving and disbanding name no guild and carry no attributes.
struct Guilds_LeaveRequest : BaseRequest {
    Guilds_LeaveRequest() : BaseRequest("Guilds_Leave") {}
};
struct Guilds_DisbandRequest : BaseRequest {
    Guilds_DisbandRequest() : BaseRequest("Guilds_Disband") {}
};
// The player's reply to an invitation: one request both accepts and declines, depending on
// approved.
struct Guilds_AcknowledgeGuildInviteRequest : BaseRequest {
    Guilds_AcknowledgeGuildInviteRequest(const std::string& targetGuildId, bool approved)
        : BaseRequest("Guilds_AcknowledgeGuildInvite") {
        SetEventAttribute("targetGuildId", targetGuildId);
        SetEventAttribute("approved", approved);
    }
};

// --- Members

struct Guilds_SetMemberRoleRequest : BaseRequest {
    Guilds_SetMemberRoleRequest(const std::string& targetPlayerId, GuildRole newRole)
        : BaseRequest("Guilds_SetMemberRole") {
        SetEventAttribute("targetPlayerId", targetPlayerId);
        // The role travels as its number, CoLeader as 2 for instance, so the values of GuildRole
        // can't be reordered without changing what is asked for.
        SetEventAttribute("newRole", static_cast<int>(newRole));
    }
};
struct Guilds_SendGuildInviteRequest : BaseRequest {
    explicit Guilds_SendGuildInviteRequest(const std::string& targetPlayerId) : BaseRequest("Guilds_SendGuildInvite") {
        SetEventAttribute("targetPlayerId", targetPlayerId);
    }
};
struct Guilds_KickRequest : BaseRequest {
    explicit Guilds_KickRequest(const std::string& kickedPlayerId) : BaseRequest("Guilds_Kick") {
        SetEventAttribute("kickedPlayerId", kickedPlayerId);
    }
};
// The counterpart for someone who wants to join: it names the player, where the reply to an
// invitation names the guild.
struct Guilds_AcknowledgeJoinRequestRequest : BaseRequest {
    Guilds_AcknowledgeJoinRequestRequest(const std::string& requestingPlayerId, bool approved)
        : BaseRequest("Guilds_AcknowledgeJoinRequest") {
        SetEventAttribute("requestingPlayerId", requestingPlayerId);
        SetEventAttribute("approved", approved);
    }
};

// --- Pushes

using GuildUpdateMessage = BaseMessage<ReceivedGuild>;  // "guildUpdate"

// The guild is looked up by guildId, not by the teamId inside the profile. A push without a
// profile changes nothing.
struct UpdatedGuildProfile {
    void Fields(RecordFields& field) { field("guildId", guildId)("profile", profile); }

    std::string guildId;
    std::optional<GuildProfileData> profile;
};
using GuildProfileUpdateMessage = BaseMessage<UpdatedGuildProfile>;  // "guildProfileUpdate"

// Carries a single event, which is merged by its chestIdx; the guild's other events stay as they
// are.
struct UpdatedGuildChest {
    void Fields(RecordFields& field) { field("guildId", guildId)("chestEvent", chestEvent); }

    std::string guildId;
    std::optional<GuildChestEventData> chestEvent;
};
using GuildChestUpdateMessage = BaseMessage<UpdatedGuildChest>;  // "guildChestUpdate"
