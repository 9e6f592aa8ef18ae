/*
 * Turns the command line into a single command, registers the game's types, opens the content and
 * then runs it. The command's result is the exit code; an exception from these steps becomes a
 * message on stderr and 1.
 */
#include <cstdio>
#include <exception>

#include "apps/corvane/command_line.h"
#include "engine/content/content.h"
#include "engine/device/standard_streams.h"
#include "engine/text/one_line.h"
#include "game/client/game_types.h"
#ifdef CORVANE_CHECKS
#include "game/devtools/dev_tools.h"
#endif

int main(int argc, char** argv) {
    engine::OpenClosedStreams();
    try {
        const std::function<int()> command = ReadCommandLine(argc, argv);
        RegisterGameTypes();
#ifdef CORVANE_CHECKS
        DevTools::Register();
#endif
        engine::Content::Open();
        return command();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "corvane: %s\n", engine::OneMessage(error.what()).c_str());
        return 1;
    }
}
