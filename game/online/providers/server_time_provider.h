#pragma once

#include "game/core/services/provider.h"

// Asks for the server's clock whenever it is missing, or somebody wants it anew.
class ServerTimeProvider : public QM::Provider<ServerTimeProvider> {
public:
    static void Describe(engine::TypeBuilder<ServerTimeProvider>& type);

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override {}
    void EndPerformOperation() override {}
};
