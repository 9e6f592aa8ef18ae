/*
 * Plays a match to its end, either a new one between two named decks or a recorded one, and prints
 * the outcome. Both paths build an OfflineMatch, begin the sound mix before a frame has run, may
 * hand the match to a window, and then call Run for the result. Unknown names and unreadable files
 * end in engine::Error, while a replay that diverges prints its divergence and answers 1.
 */
#include "apps/corvane/match_commands.h"

#include <cstdio>
#include <cstdlib>
#include <functional>
#include <memory>
#include <string>

#include "apps/corvane/match_narrator.h"
#include "apps/corvane/match_view.h"
#include "apps/corvane/sound_commands.h"
#include "engine/base/log.h"
#include "engine/device/data_folder.h"
#include "game/appflow/offline/offline_match.h"
#include "game/core/data/json.h"
#include "game/match/arena/arena_definition_data.h"
#include "game/sim/replay/replay.h"

namespace {

DeckData DeckNamed(const std::string& name) {
    const std::optional<DeckData> deck = OfflineMatch::LoadDeck(name);
    if (!deck) throw engine::Error("there is no deck \"" + name + "\"");
    return *deck;
}

// Stops on an unknown name with a message that lists the tiered arenas. Each listed name brings
// its own leading space, so the text after "only" needs no separator.
void RequireArena(const std::string& name) {
    const ArenaDefinitionData& arenas = ArenaDefinitionData::Instance();
    if (arenas.GetArenaDefByName(name)) return;
    std::string known;
    for (const ArenaDefinition& arena : arenas.TieredArenas()) known += " " + arena.ArenaEnvironment();
    throw engine::Error("there is no arena \"" + name + "\", only" + known);
}

// A negative winner means a draw and must be caught here, as SideName would call it Red. The speed
// is match time over real time: 180 seconds of play computed in 2 are 90 times faster.
void Report(const OfflineMatch::Result& result) {
    const std::string outcome = result.winnerIdx < 0 ? "A draw" : SideName(result.winnerIdx) + " wins";
    const double playedSeconds = static_cast<double>(result.frames) / LockstepManager::c_fps;
    std::printf("%s%s, %d to %d. %d frames, state %08x, %.0f times faster than real time\n", outcome.c_str(),
                result.overtime ? " in overtime" : "", result.victoryPoints[0], result.victoryPoints[1], result.frames,
                static_cast<unsigned>(result.stateHash), playedSeconds / result.realSeconds);
}

// None for a text that isn't JSON.
QM::QMDataObjectPtr ReadDocument(const std::string& file) {
    // The two failures stay apart: a file that can't be read throws, while a text that can't be
    // parsed gives a null pointer, which PlayReplay passes to GameReplay before it asks IsValid.
    const std::optional<std::string> text = engine::ReadFile(file);
    if (!text) throw engine::Error("can't read " + file);
    try {
        return std::make_shared<QM::QMDataObject>(*text);
    } catch (const std::exception&) {
        return nullptr;
    }
}

}  // namespace

void HushLog() {
    if (std::getenv("CORVANE_LOG")) return;  // as in tests: all of it
    engine::SetLogSink([](engine::LogLevel level, std::string_view message) {
        // A string_view need not end in a null character, so its length goes along as the
        // precision.
        if (level != engine::LogLevel::Info) std::fprintf(stderr, "%.*s\n", int(message.size()), message.data());
    });
}

int PlayMatch(const MatchOptions& wanted) {
    HushLog();
    if (!wanted.arena.empty()) RequireArena(wanted.arena);
    OfflineMatch match({.seed = wanted.seed,
                        .decks = {DeckNamed(wanted.decks[0]), DeckNamed(wanted.decks[1])},
                        .arena = wanted.arena});
    // Stays in scope until the function returns, so it can tell the whole match, whichever way it
    // is run.
    const auto narrator = wanted.quiet ? nullptr : std::make_unique<MatchNarrator>();
    if (!wanted.screenshotFile.empty()) {
        SaveMatchPicture(match, wanted.screenshotSeconds, wanted.screenshotFile, wanted.quality);
        return 0;
    }
    if (!wanted.soundFile.empty()) BeginMix(match, wanted.soundFile);
    // Closing the window early leaves without a report, a mix summary or a recording. True also
    // covers a missing display, and Run then plays the match.
    if (wanted.window && !WatchMatch(match, wanted.quality)) return 0;
    const OfflineMatch::Result& result = match.Run();
    Report(result);
    if (!wanted.soundFile.empty()) ReportMix(wanted.soundFile);
    if (!wanted.recordFile.empty()) {
        engine::WriteFileSafely(wanted.recordFile, QM::Json::Serialize(*result.recording));
    }
    return 0;
}

int PlayReplay(const std::string& file, const std::string& soundFile, bool window) {
    const auto recording = std::make_shared<GameReplay>(ReadDocument(file));
    if (!recording->IsValid()) throw engine::Error(file + " is no recorded match");
    HushLog();
    OfflineMatch match(recording);
    const MatchNarrator narrator;
    if (!soundFile.empty()) BeginMix(match, soundFile);
    if (window && !WatchMatch(match, "")) return 0;
    const OfflineMatch::Result& result = match.Run();
    if (!result.divergence.empty()) {
        std::fprintf(stderr, "%s\n", result.divergence.c_str());
        return 1;
    }
    Report(result);
    if (!soundFile.empty()) ReportMix(soundFile);
    return 0;
}
