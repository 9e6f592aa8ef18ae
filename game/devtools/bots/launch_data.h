#pragma once

#include <optional>
#include <string>

// What a test harness handed over as it launched the game: a scenario, and where to report. Without, 0 and nowhere.
class IntentLaunchReceiever {
public:
    // From the command line, before the first scene. `url` may be empty: then nothing is sent.
    static void Launch(int scenario, std::string url);

    static std::optional<int> Scenario();
    static std::optional<std::string> URL();
    static void Setup();        // keeps what was handed over
    static void EndScenario();  // ends the game

    // One that timed out ends like a good one: whoever launched it learns the difference from the exit code.
    static void MarkFailed();
    static bool HasFailed();
};
