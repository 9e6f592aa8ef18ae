#pragma once

#include <array>
#include <string>

namespace server {

inline constexpr int kFramesASecond = 30;  // at speed 1
inline constexpr int kIntroSeconds = 9;    // with some to spare

// Everything a relay needs to hold one match. Made at pairing; the relay never asks the database.
struct RoomOrder {
    struct Participant {
        int peerId = 0;  // 1 or 2
        std::string userId;
        std::string matchToken;  // secret; lets this player in, once
        std::string
            playerJson;  // {peerId, playerId, displayName, guildName, guildEmblem, rankPoints, level, tier, deck}
    };

    std::string matchId;
    std::string sessionId;  // under which the recording is kept
    int matchType = 0;      // as clients number them
    std::array<Participant, 2> participants;
    std::string gameSettingsJson;    // {matchTier, rngSeed, gameSpeedMultiplier, riftdoorUnits}
    std::string matchMakingVersion;  // a client is ready with "<version>_UD<revision>"
    int unitDefinitionsRevision = 0;
    int shortestBattle = 0;  // in frames: no result is taken sooner
    int longestBattle = 0;   // in frames: then the word of one player is enough
};

// How a match ended.
struct RoomOutcome {
    enum class Kind {
        Decided,       // by the reports, or because one player left
        Void,          // hashes or reports differ, everybody left, or it ran too long: a result without change
        NeverStarted,  // nothing to tell anybody
    };

    Kind kind = Kind::NeverStarted;
    int winnerPeerId = -1;                      // -1: a draw
    std::array<bool, 2> leftEarly{};            // in the order of the participants; also before the start
    std::string recording = {};                 // the replay's document; empty for none
    std::array<int, 2> scores{};                // in that order, too
    std::array<bool, 2> countsFor{true, true};  // of a decided one
    std::array<bool, 2> stayedAway{};           // of one that never started: the relay has waited for this player
};

// Who is told of a room's end.
class RoomListener {
public:
    virtual ~RoomListener() = default;
    // Once for every opened room. When it returns, the result is on disk and its pushes are sent.
    virtual void OnMatchEnded(const std::string& matchId, const RoomOutcome& outcome) = 0;
};

// Where two paired players fight: the relay.
class MatchRooms {
public:
    virtual ~MatchRooms() = default;
    // Never calls the listener from inside this call.
    virtual void Open(const RoomOrder& order, RoomListener& listener) = 0;
    // This player has gone, or won't come. True when the room has waited for him in vain. Its end is told later, too.
    virtual bool Abandon(const std::string& matchId, const std::string& userId) = 0;
    // What a client that came by this file address hands to its real-time component.
    virtual std::string AddressFor(const std::string& fileAddress) const = 0;
};

}  // namespace server
