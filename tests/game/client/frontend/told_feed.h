#pragma once

#include <string>
#include <utility>

#include "game/online/matchmaking/matchmaking_surroundings.h"
#include "game/online/requests/server_time.h"
#include "game/online/session/game_server_backend.h"
#include "game/social/model/players/social_data_store.h"

// Events of the player's own feed or of his guild's, as if the server had told them. The server knows nothing of them.
class ToldFeed {
public:
    explicit ToldFeed(FeedType type, std::string player = "Ada") : m_type(type), m_player(std::move(player)) {}

    void Tell(const std::string& type, const std::string& payload, int minutesAgo) const {
        const std::int64_t now = ServerTime::UnixMillisecondsNow();
        const std::string feedId = m_type == FeedType::Guild ? SocialDataStore::Instance()->CurrentGuildId()
                                                             : GameServerBackend::Instance()->UserId();
        FeedEventData event;
        event.id = "told " + type + std::to_string(minutesAgo);
        event.type = type;
        event.playerId = event.playerDisplayName = m_player;
        event.timeStamp = now - minutesAgo * 60'000LL;
        event.expireAt = now + 3'600'000;
        event.payload = *services::Json::Parse(payload);
        SocialDataStore::Instance()->UpdateFeedEvent(m_type, feedId, event, false);
    }
    void TellMatch(int minutesAgo) const {
        Tell("match", R"({"players": ["Ada", "b"], "playerDisplayNames": ["Ada", "Morgan"], "scores": [3, 1],
                          "playerGuildNames": ["Foxes", ""], "playerRanks": [320, 305], "matchTier": 2, "views": 4})",
             minutesAgo);
    }
    void TellCardRequest(int minutesAgo) const {
        const std::string end = std::to_string(ServerTime::UnixMillisecondsNow() + 7 * 3'600'000LL);
        Tell("cardDonationRequest",
             R"({"unitId": "uFootman", "requestedCount": 8, "receivedCount": 3, "endTime": )" + end + "}", minutesAgo);
    }
    // From somebody who has all content.
    void TellChallenge() const {
        std::string bundles;
        for (std::size_t i = 0; i < MatchContent::Get().OnDevice().size(); ++i) bundles += i == 0 ? "1" : ", 1";
        Tell(
            "privateMatchInvite",
            R"({"senderId": "b", "senderDisplayName": "Morgan", "matchGroup": "g", "bundleData": {"playerBundles": [)" +
                bundles + R"(], "playerDeckBundles": []}})",
            0);
    }

private:
    FeedType m_type;
    std::string m_player;
};
