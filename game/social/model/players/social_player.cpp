/*
 * Turns the backend's record of a player into the state that the rest of the game asks for.
 * CopyFrom overwrites a player with each new record, and IsOnline later weighs the copied presence
 * and time of last sight against a configured timeout.
 */
#include "game/social/model/players/social_player.h"

#include "engine/base/letter_case.h"
#include "game/core/text/text.h"
#include "game/online/providers/property_provider.h"
#include "game/online/requests/server_time.h"
#include "game/online/session/game_server_backend.h"

void SocialPlayerData::Fields(RecordFields& field) {
    field("id", id)("hasName", hasName)("displayName", displayName)("role", role)("guildChest", guildChest);
    field("presence", presence)("lastSeen", lastSeen)("rankPoints", rankPoints)("level", level);
    field("totalDonatedCards", totalDonatedCards)("isMatchmakingCompatible", isMatchmakingCompatible);
}

void SocialPlayer::CopyFrom(const SocialPlayerData& data) {
    m_displayName = data.displayName;
    m_hasName = data.hasName;
    m_role = data.role;
    m_rankPoints = data.rankPoints;
    m_level = data.level;
    m_presence = data.presence;
    m_totalDonatedCards = data.totalDonatedCards;
    m_matchmakingCompatible = data.isMatchmakingCompatible;
    // A record without a chest part leaves the earlier chest values standing instead of clearing
    // them.
    if (data.guildChest) {
        m_chestPoints = data.guildChest->points;
        m_chestEventIdx = data.guildChest->idx;
        m_chestLastClaimedIdx = data.guildChest->lastClaimed;
        m_chestEligibleFromEventIdx = data.guildChest->eligibleFromIdx;
    }
    m_lastSeen = QM::DateTimeHelper::FromUnixTime_Milliseconds(data.lastSeen);
    // Worked out anew with each record, so a player made from an id alone does not count as the
    // local one until his first record is copied.
    m_isLocalPlayer = GameServerBackend::IsInstanceValid() && m_playerId == GameServerBackend::Instance()->UserId();
}

void SocialPlayer::MarkAsSeen() {
    if (ServerTime::IsServerTimeValid()) m_lastSeen = ServerTime::UTCTimeNow();
}

std::string SocialPlayer::RoleLocalised(GuildRole role) {
    return QM::Text::Get("STR_SOCIAL_GUILDS_PERMISSIONS_" + engine::UpperCase(engine::EnumName(role)));
}

// Needs both a presence other than offline and a recent sight: with a timeout of 60 seconds, 60
// since the last sight still counts, 61 does not. Without a configured timeout, others are
// offline.
bool SocialPlayer::IsOnline() const {
    if (m_isLocalPlayer) return true;
    const PresenceTimeout* const timeout = PropertyProvider::PresenceTimeout();
    if (!timeout || m_presence.empty() || m_presence == c_offline) return false;
    return ServerTime::UTCTimeNowOrOfDevice() - m_lastSeen <= std::chrono::seconds(timeout->timeoutSeconds);
}
