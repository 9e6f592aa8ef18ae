#pragma once

#include <functional>
#include <memory>

#include "engine/time/routine.h"
#include "game/core/services/provider.h"
#include "game/online/requests/retry_timer.h"
#include "game/player/model/player_data.h"
#include "services/backend/messages.h"

// Fetches the inventory, once for each player, and again for whoever can't know what became of a request.
class PlayerInventoryProvider : public QM::Provider<PlayerInventoryProvider> {
public:
    static void Describe(engine::TypeBuilder<PlayerInventoryProvider>& type);

    // For whoever can't know what became of a request: brings cards, chests and balances as the server has them now,
    // and then calls back, once; for a player who logs out meanwhile never. It asks until there is an answer, and tells
    // "OnServerMayKnowMore" for those who keep other data.
    static void FetchAgain(std::function<void()> onFetched = {});

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override {}

private:
    void Request();
    void OnAnswer(const PlayerDataPtr& asker, const services::BackendAnswer& answer);
    void RequestAgain(std::function<void()> onFetched, RetryTimer retry);
    engine::Routine WaitAndRequestAgain(PlayerDataPtr asker, std::function<void()> onFetched, RetryTimer retry);

    std::weak_ptr<PlayerData> m_askedFor;
    RetryTimer m_retry;
};
