#pragma once

#include <memory>

#include "game/core/services/provider.h"
#include "game/player/model/player_data.h"
#include "game/player/model/retry_timer.h"
#include "services/backend/messages.h"

// Fetches the inventory, once for each player.
class PlayerInventoryProvider : public QM::Provider<PlayerInventoryProvider> {
public:
    static void Describe(engine::TypeBuilder<PlayerInventoryProvider>& type);

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override {}

private:
    void Request();
    void OnAnswer(const PlayerDataPtr& asker, const services::BackendAnswer& answer);

    std::weak_ptr<PlayerData> m_askedFor;
    RetryTimer m_retry;
};
