/*
 * Starts crash reporting through a chain of callbacks, which ShouldRun holds back until the terms
 * are accepted.
 */
#include "game/platform/privacy/crash_reporting_provider.h"

#include "game/core/settings/settings.h"
#include "game/platform/privacy/compliance.h"
#include "services/crash_reporting.h"

void CrashReportingProvider_QM::Describe(engine::TypeBuilder<CrashReportingProvider_QM>& type) {
    type.Class<Provider>("CrashReportingProvider_QM");
}

bool CrashReportingProvider_QM::ShouldRun() const {
    return Compliance::GDPRAccepted();
}

void CrashReportingProvider_QM::BeginPerformOperation() {
    using services::CrashReporting;
    CrashReporting::Start(QM::Settings::Instance().CrashReportingAppID());
    CrashReporting::Enable([] {
        // Asked from within Enable's callback, so the answer follows that step. If it is no,
        // neither exception reporting nor Initialise is reached.
        CrashReporting::AskIsEnabled([](bool enabled) {
            if (!enabled) return;
            CrashReporting::ReportUnhandledExceptions(true);
            CrashReporting::Initialise();
        });
    });
}
