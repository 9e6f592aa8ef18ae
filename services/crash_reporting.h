#pragma once

#include <functional>
#include <string>

namespace services {

// A crash-reporting service. There is none: what was asked of it is remembered, and nothing is sent.
class CrashReporting {
public:
    struct Status {
        std::string applicationId;
        bool enabled = false;
        bool reportsUnhandledExceptions = false;
        bool initialised = false;
    };

    static void Start(std::string applicationId);
    // Both answer in a later frame.
    static void Enable(std::function<void()> done);
    static void AskIsEnabled(std::function<void(bool)> answered);
    static void ReportUnhandledExceptions(bool report);
    static void Initialise();

    static const Status& CurrentStatus();
};

}  // namespace services
