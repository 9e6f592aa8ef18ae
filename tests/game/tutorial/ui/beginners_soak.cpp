// beginners_soak [runs] [seed]: scripted beginners play the three battles of the training, each from the sign-in on. It
// tells how often they won and how long that took, and fails where the first two battles are ever lost, the first isn't
// over in 60 to 100 s, or the third is lost more often than once in ten. One more run watches a player who does
// nothing.
#include <cstdio>
#include <map>

#include "engine/time/clock.h"
#include "game/match/flow/game_manager.h"
#include "game/tutorial/model/tutorials_manager.h"
#include "tests/game/client/application/real_client.h"
#include "tests/game/client/journeys/card_player.h"

namespace {

struct Record {
    int won = 0, lost = 0;
    double shortest = 1e9, longest = 0, total = 0;  // seconds, of those that were won
};

class Beginner : RealClient {
public:
    explicit Beginner(std::uint32_t seed) {
        pictureFolder.clear();
        Seed(seed);
        changeServerSettings = [](server::HostSettings& settings) { settings.server.teachesNewPlayers = true; };
        Start();
    }

    // Up to the end of the last battle.
    void Learn(std::map<std::string, Record>& records) {
        while (NextBattle() != "") Fight(records[NextBattle()]);
    }
    void Fight(Record& record) {
        AwaitBattle();
        const double begun = engine::Clock::SinceStart();
        CardPlayer player;
        while (GameManager::Instance()->IsInGameplayState()) TakeATurn(player);
        Note(record, engine::Clock::SinceStart() - begun);
        Await("the end", [] { return !GameManager::Instance()->IsInGameplayState(); });
        Await("the record", [] { return !TutorialProgress::Get().IsSavePending(); });
    }
    // Whether the general is still there after so many seconds.
    bool Survives(double seconds) {
        AwaitBattle();
        for (double passed = 0; passed < seconds && GameManager::Instance()->IsInGameplayState(); passed += 1) {
            ListenToBrugnarr();
            Wait(1);
        }
        return GameManager::Instance()->IsInGameplayState();
    }

private:
    void AwaitBattle() {
        Await(
            "a battle",
            [] {
                GoOn();
                if (State() == GameStates::ArenaLoader) Drag({640, 360}, {640, 360});
                if (IsAtHome()) TapIfInReach("HomeScreen/Battle");  // whoever knows such games passes the lessons over
                return GameManager::Instance()->IsInGameplayState();
            },
            200);
    }
    static std::string NextBattle() {
        if (!TutorialProgress::Get().IsRunning()) return "battle_FTUE_0";  // he hasn't signed in
        for (const char* set : {"battle_FTUE_0", "battle_FTUE_1", "battle_last"}) {
            if (!TutorialProgress::Get().IsSetComplete(set)) return set;
        }
        return "";
    }
    static void ListenToBrugnarr() {
        if (DialogName() == "DLG_FTUE") Drag({640, 360}, {640, 360});
    }
    // A beginner thinks for two or three seconds before each card.
    static void TakeATurn(CardPlayer& player) {
        constexpr double c_timeToThink = 2;
        ListenToBrugnarr();
        const int cards = player.CardsPlayed();
        player.TakeATurn();
        if (player.CardsPlayed() > cards) Wait(c_timeToThink);
    }
    static void Note(Record& record, double seconds) {
        const GameManager& match = *GameManager::Instance();
        if (match.WinnerPeerId() != match.GetLocalPlayer()->PeerId()) {
            ++record.lost;
            return;
        }
        ++record.won;
        record.total += seconds;
        record.shortest = std::min(record.shortest, seconds);
        record.longest = std::max(record.longest, seconds);
    }
};

bool IsWellBalanced(const std::map<std::string, Record>& records) {
    constexpr double c_shortestFirst = 60, c_longestFirst = 100;
    const Record& first = records.at("battle_FTUE_0");
    const Record& last = records.at("battle_last");
    return first.lost == 0 && records.at("battle_FTUE_1").lost == 0 && first.shortest >= c_shortestFirst &&
           first.longest <= c_longestFirst && last.lost * 9 <= last.won;
}

}  // namespace

int main(int argc, char** argv) {
    const int runs = argc > 1 ? std::atoi(argv[1]) : 100;
    const int seed = argc > 2 ? std::atoi(argv[2]) : 1;
    constexpr double c_longAbsence = 240;
    try {
        bool survives = Beginner(1).Survives(c_longAbsence);
        Beginner second(2);
        Record first;
        second.Fight(first);
        survives = second.Survives(c_longAbsence) && survives;
        std::printf("who does nothing %s\n", survives ? "is left in peace" : "is beaten");
        std::fflush(stdout);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    std::map<std::string, Record> records;
    try {
        for (int run = 0; run < runs; ++run) Beginner(static_cast<std::uint32_t>(seed + run)).Learn(records);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    for (const auto& [set, record] : records) {
        std::printf("%-14s won %d, lost %d; %.0f to %.0f s, %.0f s on average\n", set.c_str(), record.won, record.lost,
                    record.shortest, record.longest, record.total / std::max(record.won, 1));
    }
    return IsWellBalanced(records) ? 0 : 1;
}
