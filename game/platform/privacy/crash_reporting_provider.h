#pragma once

#include "game/core/services/provider.h"

// Starts crash reporting, once the player has consented.
class CrashReportingProvider_QM : public QM::Provider<CrashReportingProvider_QM> {
public:
    static void Describe(engine::TypeBuilder<CrashReportingProvider_QM>& type);

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override {}
    void EndPerformOperation() override {}
};
