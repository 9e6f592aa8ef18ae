/*
 * Asks the server for the inventory and puts the answer into the data of the player who asked.
 * There are two paths: the provider's own run, which keeps its state in m_askedFor and m_retry,
 * and FetchAgain, where each call carries its own callback and timer from attempt to attempt. Both
 * store what comes through TakeInventory, whose false result leads to another attempt.
 */
#include "game/player/model/cards/inventory_provider.h"

#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/providers/property_provider.h"
#include "game/player/model/for_asker.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_requests.h"

namespace {

bool TakeInventory(PlayerData& player, const services::BackendAnswer& answer) {
    const std::optional<ReceivedInventory> received = ScriptDataOf<ReceivedInventory>(answer);
    if (!received || !received->playerInventory) return false;
    player.UpdateEntireInventory(received->playerInventory);
    return true;
}

}  // namespace

void PlayerInventoryProvider::Describe(engine::TypeBuilder<PlayerInventoryProvider>& type) {
    type.Class<QM::Provider<PlayerInventoryProvider>>("PlayerInventoryProvider");
}

// The player's data come with the inventory, but by a push: as the connection changes, it may reach nobody.
bool PlayerInventoryProvider::ShouldRun() const {
    const PlayerData& player = PlayerManager::Player();
    return ClientCompatibilityProvider::IsAuthenticatedAndCompatible() &&
           !(player.HasReceivedInventory() && player.HasLoadedFullPlayerData()) &&
           PropertyProvider::ArePropertiesLoaded() && GachaDefinitions::Instance().HasValidDefinitions();
}

void PlayerInventoryProvider::BeginPerformOperation() {
    m_retry.Reset();
    Request();
}

void PlayerInventoryProvider::PerformOperation() {
    // If the player has changed since the request, the run starts over with a reset timer instead
    // of waiting out the former player's delay.
    if (!PlayerManager::IsCurrent(m_askedFor)) return BeginPerformOperation();
    if (m_retry.TakeIfDue()) Request();
}

void PlayerInventoryProvider::Request() {
    m_askedFor = PlayerManager::Instance()->PlayerData();
    GSRequestTracker::Send(Player_GetInventoryRequest(),
                           ForAsker(WhileAlive(this, &PlayerInventoryProvider::OnAnswer)));
}

void PlayerInventoryProvider::OnAnswer(const PlayerDataPtr& asker, const services::BackendAnswer& answer) {
    // Even an inventory that was taken counts as a failure while the rest of the player's data is
    // absent, so the request is repeated. Without an asker nothing is stored or retried.
    if (asker && (!TakeInventory(*asker, answer) || !asker->HasLoadedFullPlayerData())) m_retry.OnFailure();
}

// --- Again

void PlayerInventoryProvider::FetchAgain(std::function<void()> onFetched) {
    if (HasInstance()) Instance()->RequestAgain(std::move(onFetched), {});
    // Doesn't wait for the answer, and goes out even when there is no instance to ask.
    Messaging::Dispatch(Messages::OnServerMayKnowMore);
}

void PlayerInventoryProvider::RequestAgain(std::function<void()> onFetched, RetryTimer retry) {
    // The callback and timer are captured by value because the answer comes after this call has
    // returned.
    const auto onAnswer = [=, self = engine::Ref(this)](const PlayerDataPtr& asker,
                                                        const services::BackendAnswer& answer) {
        if (!self || !asker) return;
        if (!TakeInventory(*asker, answer)) {
            self->StartRoutine(self->WaitAndRequestAgain(asker, onFetched, retry));
        } else if (onFetched) {
            onFetched();
        }
    };
    GSRequestTracker::Send(Player_GetInventoryRequest(), ForAsker(onAnswer));
}

engine::Routine PlayerInventoryProvider::WaitAndRequestAgain(PlayerDataPtr asker, std::function<void()> onFetched,
                                                             RetryTimer retry) {
    retry.OnFailure();
    // The timer is a parameter held by value in the routine itself, so the reference stays valid
    // during the wait.
    co_await engine::Until([&retry] { return retry.TakeIfDue(); });
    if (PlayerManager::IsCurrent(asker)) RequestAgain(std::move(onFetched), retry);
}
