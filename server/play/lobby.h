#pragma once

#include <algorithm>
#include <array>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "server/allowance.h"
#include "server/play/battle.h"
#include "server/play/callers.h"

namespace server {

// Who is doing what: looking for an opponent, inviting somebody, fighting. In memory only.
struct Lobby {
    struct Search {
        std::string id;
        std::string userId;
        ConnectionId connection = 0;
        std::string shortCode;
        std::string group;
        int64_t givenUpAt = 0;
        bool ofDevelopers = false;  // it meets only its own kind
    };

    struct Invitation {
        std::string inviter;
        std::string invited;
        std::string group;
        Json event;  // as the invited player's feed has it
        int64_t expiresAt = 0;
        bool accepted = false;
    };

    struct Match {
        Battle battle;
        std::array<std::string, 2> userIds;         // of peers 1 and 2
        std::array<ConnectionId, 2> connections{};  // on which they were told of it
        std::array<std::string, 2> eventEntries{};  // theirs, in a timed event
    };

    struct Presence {
        std::string code;  // in the client's words
        int64_t since = 0;
    };

    struct Result {
        Json data;  // of the push, without the player's
        int64_t toldAt = 0;
        ConnectionId toldOn = 0;  // the newest connection
    };

    bool IsInMatch(const std::string& userId) const {
        return std::ranges::any_of(matches,
                                   [&](const auto& entry) { return std::ranges::count(entry.second.userIds, userId); });
    }
    // Whether the relay has lately waited for this player in vain: most likely his network blocks UDP. Or he leaves.
    bool MissesRelay(const std::string& userId, int64_t now) const {
        const auto found = missesRelayUntil.find(userId);
        return found != missesRelayUntil.end() && now < found->second;
    }
    void RememberMissed(const std::string& userId, int64_t now) {
        constexpr int64_t kRememberedFor = 5 * 60 * 1000;
        std::erase_if(missesRelayUntil, [=](const auto& entry) { return entry.second <= now; });
        missesRelayUntil[userId] = now + kRememberedFor;
    }
    void EndSearchOf(const std::string& userId) {
        std::erase_if(searches, [&](const Search& search) { return search.userId == userId; });
    }
    void EndSearchOn(ConnectionId connection) {
        std::erase_if(searches, [&](const Search& search) { return search.connection == connection; });
    }

    std::vector<Search> searches;                            // oldest first
    std::map<std::string, Invitation> invitations;           // by event id
    std::map<std::string, Match> matches;                    // by match id
    std::map<std::string, int64_t> missesRelayUntil;         // by player
    std::map<std::string, std::string> awaitedReplays;       // by player: of a match against the computer, by its id
    std::map<std::string, Presence> presences;               // by player
    std::map<std::string, int64_t> watchesPresencesUntil;    // by player
    std::set<std::string> untoldPresences;                   // players who change theirs faster than it is passed on
    std::map<std::string, int64_t> computerMatchesOpenedAt;  // by player, on the steady clock
    std::map<std::string, Result> lastResults;               // by player, on the steady clock

    // Of each player, but for the last.
    Allowances invitationsToFight{Allowance(1, 10, 10'000)};  // each opens something on the invited one's screen
    Allowances startsMissed{Allowance(3, 3, 300'000)};        // of matches that a person waits for
    Allowances changesToGuild{Allowance(1, 10)};              // each reaches all members
    Allowances presencesTold{Allowance(1, 10, 5'000)};        // whoever looks at the list hears of each
    Allowances linesToLog{Allowance(1, 20)};                  // they would fill the disk
    Allowances reports{Allowance(1, 20, 60'000)};             // so would these
    Allowances newAccounts{Allowance(100, 100, 3'600'000)};   // from each address, an hour: they stay for ever
};

}  // namespace server
