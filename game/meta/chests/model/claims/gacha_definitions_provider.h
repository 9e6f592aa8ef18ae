#pragma once

#include "game/core/services/provider.h"
#include "game/online/requests/retry_timer.h"
#include "services/backend/messages.h"

// Fetches the kinds of chests, until it has them.
class GachaDefinitionsProvider : public QM::Provider<GachaDefinitionsProvider> {
public:
    static void Describe(engine::TypeBuilder<GachaDefinitionsProvider>& type);

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override {}

private:
    void Request();
    void OnRequestComplete(const services::BackendAnswer& response);

    RetryTimer m_retry;
};
