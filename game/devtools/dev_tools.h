#pragma once

#include <optional>
#include <string>

// The developers' tools. The game has them in development builds only; tests and benchmarks may have them in all.
class DevTools {
public:
    static void Register();  // names their classes and finds their content; before the content is opened
    struct Launch {
        bool hasOwnServer = true;  // which follows the device's date
        int scenario = 0;          // that a bot follows; 0 for none
        std::string logTo = {};    // a web address
        std::optional<int> secondsToSkipLessons = {};
    };
    static void Start(const Launch& launch);  // with the application, before its first frame
    static void Start() { Start({}); }
    static bool HasScenarioFailed();
};
