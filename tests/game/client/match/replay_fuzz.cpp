// replay_fuzz [SECONDS [SEED]]: a shared replay is another player's document. Plays the recording of a real match, with
// values swapped for hostile ones, as whole matches. Each may be refused or end otherwise, but it ends.
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>

#include "engine/base/log.h"
#include "engine/content/content.h"
#include "game/appflow/offline/offline_match.h"
#include "game/client/game_types.h"
#include "game/core/data/json.h"
#include "game/online/requests/record.h"
#include "game/sim/replay/replay.h"
#include "tests/services/spoiled_json.h"

namespace {

using services::Json;

Json RecordAMatch() {
    engine::Content::Open();
    const auto match = OfflineMatch({1, {*OfflineMatch::LoadDeck("A"), *OfflineMatch::LoadDeck("B")}}).Run();
    return *Json::Parse(QM::Json::Serialize(*match.recording));
}

// What the client reads, too, but a battle like this one doesn't need.
void AddOtherFields(Json& recording) {
    Json players = Json::Array();
    for (Json player : recording["playerData"]["players"].Items()) {
        player["tier"] = 1;
        player["clanId"] = "owls";
        player["clanName"] = player["guildName"] = "Night Owls";
        player["guildEmblem"] = "V1:020A00101F00";
        players.Add(player);
    }
    Json& settings = recording["gameSettings"];
    settings["arenaEnvOverride"] = "meadow";
    settings["deckOverride"] = players.At(0)["deck"];
    settings["gameSpeedMultiplier"] = 1;
    settings["structureLevelOverride"] = 1;
    recording["playerData"]["players"] = players;
}

Json Spoil(const Json& recording, std::mt19937& random) {
    constexpr unsigned c_oneIn[] = {50, 500, 5000};  // of some ten thousand values
    Json spoiled = Spoiled(recording, random, c_oneIn[random() % std::size(c_oneIn)]);
    if (random() % 4 != 0) return spoiled;
    const Json command = recording["commands"].At(random() % recording["commands"].Size());
    for (int i = 0; i < 1500; ++i) spoiled["commands"].Add(command);
    return spoiled;
}

// False: it never ended.
bool Play(const Json& document) {
    engine::Content::Open();
    const auto replay = std::make_shared<GameReplay>(ToDataObject(document));
    if (!replay->IsValid()) return true;
    try {
        OfflineMatch(replay).Run();
    } catch (const engine::Error& error) {
        return std::string_view(error.what()) != "the match doesn't end";
    }
    return true;
}

}  // namespace

int main(int count, char** arguments) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(count > 1 ? std::atoi(arguments[1]) : 10);
    const unsigned firstSeed = count > 2 ? static_cast<unsigned>(std::atoll(arguments[2])) : std::random_device()();
    engine::SetLogSink([](engine::LogLevel, std::string_view) {});
    RegisterGameTypes();
    Json recording = RecordAMatch();
    AddOtherFields(recording);
    unsigned seed = firstSeed;
    do {
        constexpr unsigned c_mostSeconds = 300;
        std::fprintf(stderr, "seed %u\n", seed);  // the last one is to blame for whatever ends the program
        alarm(c_mostSeconds);
        std::mt19937 random(seed);
        if (!Play(Spoil(recording, random))) return 1;
        ++seed;
    } while (std::chrono::steady_clock::now() < end);
    std::printf("%u replays from seed %u\n", seed - firstSeed, firstSeed);
}
