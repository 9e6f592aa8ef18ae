/*
 * Records each request in the one Status that engine::ProcessState holds, and fetches it anew on
 * each call instead of keeping a reference. The calls need no order among themselves: a caught
 * error is recorded whether or not reporting was enabled.
 */
#include "services/crash_reporting.h"

#include "engine/base/error.h"
#include "engine/base/process_state.h"
#include "engine/time/loop.h"

namespace services {

void CrashReporting::Start(std::string applicationId) {
    engine::ProcessState<Status>().applicationId = std::move(applicationId);
}

void CrashReporting::Enable(std::function<void()> done) {
    engine::ProcessState<Status>().enabled = true;
    engine::Loop::Deliver(std::move(done));
}

void CrashReporting::AskIsEnabled(std::function<void(bool)> answered) {
    // The status is read when the answer is delivered, not when the question is put, so an Enable
    // made in between already counts.
    engine::Loop::Deliver([answered = std::move(answered)] { answered(CurrentStatus().enabled); });
}

void CrashReporting::ReportUnhandledExceptions(bool report) {
    engine::ProcessState<Status>().reportsUnhandledExceptions = report;
}

void CrashReporting::Initialise() {
    engine::ProcessState<Status>().initialised = true;
}

void CrashReporting::ReportCaught(CaughtError error) {
    engine::ProcessState<Status>().caughtErrors.push_back(std::move(error));
}

void CrashReporting::GenerateTestCrash() {
    constexpr const char* c_what = "Test crash";
    // Recorded before the throw, since nothing after it would run.
    if (CurrentStatus().reportsUnhandledExceptions) ReportCaught({c_what, {}});
    throw engine::Error(c_what);
}

const CrashReporting::Status& CrashReporting::CurrentStatus() {
    return engine::ProcessState<Status>();
}

}  // namespace services
