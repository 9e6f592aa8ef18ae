/*
 * Holds a player in two forms: the plain record that the backend sends, and the longer-lived
 * object that screens and the store share. A record is read through Fields and then copied into
 * the object, whose id stays fixed from construction. The setters change single values between
 * records, and the next CopyFrom overwrites them, except for chest values when the record brings
 * none.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "game/core/text/date_time_helper.h"
#include "game/online/requests/record.h"
#include "game/social/model/guilds/guild_role.h"

// A player's part in the events of the guild's chest.
struct GuildChestPlayerData {
    void Fields(RecordFields& field) {
        field("idx", idx)("points", points)("lastClaimed", lastClaimed)("eligibleFromIdx", eligibleFromIdx);
    }

    int idx = 0;  // of the event to which the points belong
    int points = 0;
    // The index of an event, like idx, and no count of claims.
    int lastClaimed = 0;
    int eligibleFromIdx = 0;
};

// A player, as the backend sends one.
struct SocialPlayerData {
    void Fields(RecordFields& field);

    std::string id = {};
    bool hasName = false;
    std::string displayName = {};
    GuildRole role = GuildRole::NoGuild;
    // Empty when the record says nothing of the chest, which CopyFrom tells apart from a part full
    // of zeros.
    std::optional<GuildChestPlayerData> guildChest = {};
    std::string presence = {};
    std::int64_t lastSeen = 0;  // in Unix milliseconds
    int rankPoints = 0;
    int level = 1;
    int totalDonatedCards = 0;
    bool isMatchmakingCompatible = true;
};

// A player who is known through guilds and profiles.
class SocialPlayer {
public:
    static constexpr const char* c_offline = "OFFLINE";  // as presence

    explicit SocialPlayer(std::string playerId) : m_playerId(std::move(playerId)) {}
    explicit SocialPlayer(const SocialPlayerData& data) : m_playerId(data.id) { CopyFrom(data); }

    void CopyFrom(const SocialPlayerData& data);  // all but the id
    void MarkAsSeen();                            // now, by the server's clock

    const std::string& PlayerId() const { return m_playerId; }
    const std::string& DisplayName() const { return m_displayName; }
    bool HasName() const { return m_hasName; }
    bool IsLocalPlayer() const { return m_isLocalPlayer; }
    int RankPoints() const { return m_rankPoints; }
    int Level() const { return m_level; }
    void SetLevel(int level) { m_level = level; }
    int TotalDonatedCards() const { return m_totalDonatedCards; }

    GuildRole Role() const { return m_role; }
    void SetRole(GuildRole role) { m_role = role; }
    std::string RoleLocalised() const { return RoleLocalised(m_role); }
    static std::string RoleLocalised(GuildRole role);

    const std::string& Presence() const { return m_presence; }
    // Leaves the time of last sight alone, so a new presence by itself does not bring a player
    // back online after the timeout; MarkAsSeen renews that time.
    void SetPresenceString(std::string presence) { m_presence = std::move(presence); }
    bool IsOnline() const;
    bool IsInGame() const { return m_presence == "MP" || m_presence == "RP"; }
    QM::DateTime LastSeen() const { return m_lastSeen; }
    bool IsMatchmakingCompatible() const { return m_matchmakingCompatible; }

    int GuildChestPoints() const { return m_chestPoints; }
    int GuildChestIdx() const { return m_chestEventIdx; }  // of the event to which the points belong
    int GuildChestLastClaimed() const { return m_chestLastClaimedIdx; }
    void SetLastChestClaimed(int chestIdx) { m_chestLastClaimedIdx = chestIdx; }
    // Points belong to one event: a player with 120 points for event 7 gives 120 when asked for 7,
    // and 0 for event 8.
    int GetGuildChestContribution(int chestIdx) const { return chestIdx == m_chestEventIdx ? m_chestPoints : 0; }
    // The first eligible event counts too: from index 5 on, 4 is refused and 5 accepted. Before
    // any chest record the bound is -1, which lets every index from 0 up pass.
    bool GetEligibleForGuildChest(int chestIdx) const { return chestIdx >= m_chestEligibleFromEventIdx; }

private:
    std::string m_playerId;
    std::string m_displayName;
    bool m_hasName = false;
    GuildRole m_role = GuildRole::Member;
    int m_rankPoints = 0;
    int m_level = 1;
    std::string m_presence;
    int m_totalDonatedCards = 0;
    QM::DateTime m_lastSeen;
    bool m_isLocalPlayer = false;
    bool m_matchmakingCompatible = true;
    // The chest values stay at -1 until a record with a chest part arrives, so they differ from
    // real zeros.
    int m_chestPoints = -1;
    int m_chestEventIdx = -1;
    int m_chestEligibleFromEventIdx = -1;
    int m_chestLastClaimedIdx = -1;
};
using SocialPlayerPtr = std::shared_ptr<SocialPlayer>;  // one object for each id in the store
