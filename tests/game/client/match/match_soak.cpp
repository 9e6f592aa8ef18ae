// match_soak [N]: plays and replays N matches, and as many between equal decks. Fails on a replay that parts from its
// match, an error in the log, a match without end, or a side that wins by where it stands.
#include <cstdio>
#include <cstdlib>

#include "engine/base/log.h"
#include "engine/engine.h"
#include "game/client/game_types.h"
#include "game/match/offline/local_unit_loader.h"
#include "game/match/offline/offline_match.h"
#include "game/sim/replay/replay.h"

namespace {

OfflineMatch::Result Play(int seed, const char* nearDeck, const char* farDeck) {
    engine::Content::Open();
    return OfflineMatch({seed, {*LocalUnitLoader::LoadDeck(nearDeck), *LocalUnitLoader::LoadDeck(farDeck)}}).Run();
}

std::string Replay(const OfflineMatch::Result& played) {
    engine::Content::Open();
    const OfflineMatch::Result again = OfflineMatch(std::make_shared<GameReplay>(played.recording)).Run();
    if (!again.divergence.empty()) return again.divergence;
    return again.stateHash == played.stateHash ? "" : "the replay ends in another state";
}

struct Endings {
    int byGeneral = 0, byTime = 0, inOvertime = 0, drawn = 0;

    void Count(const OfflineMatch::Result& match) {
        constexpr int c_byGeneral = 3;  // both wounds and the tower that falls with its general
        const bool generalFell = match.winnerIdx >= 0 && match.victoryPoints[match.winnerIdx] == c_byGeneral;
        ++(match.winnerIdx < 0 ? drawn : generalFell ? byGeneral : match.overtime ? inOvertime : byTime);
    }
};

}  // namespace

int main(int argc, char** argv) {
    const int matches = argc > 1 ? std::atoi(argv[1]) : 10;
    RegisterGameTypes();
    int faults = 0;
    engine::SetLogSink([&](engine::LogLevel level, std::string_view line) {
        if (level != engine::LogLevel::Error) return;
        ++faults;
        std::printf("error in the log: %.*s\n", static_cast<int>(line.size()), line.data());
    });

    Endings endings;
    std::array<int, 2> mirroredWins{};
    for (int seed = 1; seed <= matches; ++seed) {
        try {
            const OfflineMatch::Result match = Play(seed, "A", "B");
            endings.Count(match);
            if (const std::string parted = Replay(match); !parted.empty()) {
                ++faults;
                std::printf("seed %d: %s\n", seed, parted.c_str());
            }
            const char* const equalDecks = seed % 2 == 0 ? "A" : "B";
            const int winner = Play(seed, equalDecks, equalDecks).winnerIdx;
            if (winner >= 0) ++mirroredWins[static_cast<std::size_t>(winner)];
        } catch (const std::exception& error) {
            ++faults;
            std::printf("seed %d: %s\n", seed, error.what());
        }
    }
    std::printf("%d matches ended by a general's death: %d, by time: %d, in overtime: %d, drawn: %d\n", matches,
                endings.byGeneral, endings.byTime, endings.inOvertime, endings.drawn);
    std::printf("between equal decks the near side won %d, the far side %d\n", mirroredWins[0], mirroredWins[1]);
    constexpr int c_enoughToJudge = 100;
    if (matches >= c_enoughToJudge && std::max(mirroredWins[0], mirroredWins[1]) * 100 > matches * 65) {
        ++faults;
        std::printf("one side wins too often\n");
    }
    return faults == 0 ? 0 : 1;
}
