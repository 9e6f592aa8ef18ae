#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace services {

// A crash-reporting service. There is none: what was asked of it is remembered, and nothing is sent.
class CrashReporting {
public:
    struct CaughtError {
        std::string what;
        std::map<std::string, std::string> properties;
    };
    struct Status {
        std::string applicationId;
        bool enabled = false;
        bool reportsUnhandledExceptions = false;
        bool initialised = false;
        std::vector<CaughtError> caughtErrors;
    };

    static void Start(std::string applicationId);
    // Both answer in a later frame.
    static void Enable(std::function<void()> done);
    static void AskIsEnabled(std::function<void(bool)> answered);
    static void ReportUnhandledExceptions(bool report);
    static void Initialise();
    static void ReportCaught(CaughtError error);
    [[noreturn]] static void GenerateTestCrash();  // raises an error that nobody expects

    static const Status& CurrentStatus();
};

}  // namespace services
