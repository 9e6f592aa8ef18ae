#include "apps/corvane/match_commands.h"

#include <charconv>
#include <cstdio>
#include <cstring>
#include <memory>
#include <random>
#include <string>

#include "apps/corvane/match_narrator.h"
#include "apps/corvane/match_view.h"
#include "engine/base/log.h"
#include "engine/device/data_folder.h"
#include "game/core/data/json.h"
#include "game/match/offline/local_unit_loader.h"
#include "game/match/offline/offline_match.h"
#include "game/sim/replay/replay.h"

namespace {

struct MatchArguments {
    int seed = 1;
    std::array<std::string, 2> decks{"A", "B"};
    std::string recordFile;
    bool quiet = false;
    bool window = false;
    std::string screenshotFile;
    int screenshotSeconds = 0;
};

bool ReadNumber(const std::string& text, int& number) {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size();
}

// False for anything that isn't one of the options, or lacks its value.
bool Read(std::span<char*> arguments, MatchArguments& read) {
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string_view option = arguments[i];
        if (option == "--quiet" || option == "--window") {
            (option == "--quiet" ? read.quiet : read.window) = true;
            continue;
        }
        if (++i == arguments.size()) return false;
        const std::string value = arguments[i];
        if (option == "--seed") {
            if (!ReadNumber(value, read.seed)) return false;
        } else if (option == "--at") {
            if (!ReadNumber(value, read.screenshotSeconds)) return false;
        } else if (option == "--screenshot") {
            read.screenshotFile = value;
        } else if (option == "--decks") {
            const std::size_t comma = value.find(',');
            if (comma == std::string::npos) return false;
            read.decks = {value.substr(0, comma), value.substr(comma + 1)};
        } else if (option == "--record") {
            read.recordFile = value;
        } else {
            return false;
        }
    }
    return true;
}

DeckData DeckNamed(const std::string& name) {
    const std::optional<DeckData> deck = LocalUnitLoader::LoadDeck(name);
    if (!deck) throw engine::Error("there is no deck \"" + name + "\"");
    return *deck;
}

void Report(const OfflineMatch::Result& result) {
    const std::string outcome = result.winnerIdx < 0 ? "A draw" : SideName(result.winnerIdx) + " wins";
    const double playedSeconds = static_cast<double>(result.frames) / LockstepManager::c_fps;
    std::printf("%s%s, %d to %d. %d frames, state %08x, %.0f times faster than real time\n", outcome.c_str(),
                result.overtime ? " in overtime" : "", result.victoryPoints[0], result.victoryPoints[1], result.frames,
                static_cast<unsigned>(result.stateHash), playedSeconds / result.realSeconds);
}

// None for a text that isn't JSON.
QM::QMDataObjectPtr ReadDocument(const std::string& file) {
    const std::optional<std::string> text = engine::ReadFile(file);
    if (!text) throw engine::Error("can't read " + file);
    try {
        return std::make_shared<QM::QMDataObject>(*text);
    } catch (const std::exception&) {
        return nullptr;
    }
}

// What a player of these programs reads is the story and what went wrong.
void HushLog() {
    engine::SetLogSink([](engine::LogLevel level, std::string_view message) {
        if (level != engine::LogLevel::Info) std::fprintf(stderr, "%.*s\n", int(message.size()), message.data());
    });
}

int Play(const MatchArguments& wanted) {
    HushLog();
    OfflineMatch match({wanted.seed, {DeckNamed(wanted.decks[0]), DeckNamed(wanted.decks[1])}});
    const auto narrator = wanted.quiet ? nullptr : std::make_unique<MatchNarrator>();
    if (!wanted.screenshotFile.empty()) {
        SaveMatchPicture(match, wanted.screenshotSeconds, wanted.screenshotFile);
        return 0;
    }
    if (wanted.window && !WatchMatch(match)) return 0;
    const OfflineMatch::Result& result = match.Run();
    Report(result);
    if (!wanted.recordFile.empty()) {
        engine::WriteFileSafely(wanted.recordFile, QM::Json::Serialize(*result.recording));
    }
    return 0;
}

}  // namespace

int PlayMatch(std::span<char*> arguments) {
    MatchArguments wanted;
    if (Read(arguments, wanted)) return Play(wanted);
    std::fprintf(stderr,
                 "usage: corvane match [--seed N] [--decks A,B] [--record FILE] [--quiet] [--window]\n"
                 "                     [--screenshot FILE --at SECONDS]\n");
    return 2;
}

int WatchAnyMatch() {
    MatchArguments wanted;
    wanted.seed = static_cast<int>(std::random_device()() >> 1);
    wanted.window = true;
    return Play(wanted);
}

int PlayReplay(std::span<char*> arguments) {
    if (arguments.size() != 1) {
        std::fprintf(stderr, "usage: corvane replay FILE\n");
        return 2;
    }
    const std::string file = arguments[0];
    const auto recording = std::make_shared<GameReplay>(ReadDocument(file));
    if (!recording->IsValid()) throw engine::Error(file + " is no recorded match");
    HushLog();
    OfflineMatch match(recording);
    const MatchNarrator narrator;
    const OfflineMatch::Result& result = match.Run();
    if (!result.divergence.empty()) {
        std::fprintf(stderr, "%s\n", result.divergence.c_str());
        return 1;
    }
    Report(result);
    return 0;
}
