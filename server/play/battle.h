#pragma once

#include <array>
#include <string>
#include <string_view>

namespace server {

enum class MatchKind { Unranked, Ranked, Event };  // as clients number them
enum class Outcome { Loss, Win, Tie };

// What is known of a battle from its beginning.
struct Battle {
    std::string sessionId = {};  // under which the replay is kept
    MatchKind kind = MatchKind::Ranked;
    int tier = 1;                   // of the arena
    std::string specialArena = {};  // its environment; empty in the tier's own arena
};

// A battle that has just ended, as one of its players is told of it.
struct SettledBattle : Battle {
    static constexpr std::string_view kComputerId = "NPC";

    struct Side {
        std::string id;  // the computer's is kComputerId, whoever it plays
        std::string name;
        std::string guild;   // its name; empty for none
        int rankPoints = 0;  // before the battle
        int score = 0;       // 0 to 3
        Outcome outcome = Outcome::Tie;
    };
    const Side& Own() const { return sides[place]; }
    const Side& Other() const { return sides[1 - place]; }

    std::array<Side, 2> sides = {};  // in the replay's order
    int place = 0;                   // this player's, in `sides`
    std::string eventEntry = {};     // with which the player fought in a timed event; empty for none
    bool counts = true;              // of any kind; a void one doesn't
    bool leftEarly = false;          // this player did
};

}  // namespace server
