#include "game/player/model/cards/inventory_provider.h"

#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/providers/property_provider.h"
#include "game/player/model/for_asker.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_requests.h"

void PlayerInventoryProvider::Describe(engine::TypeBuilder<PlayerInventoryProvider>& type) {
    type.Class<QM::Provider<PlayerInventoryProvider>>("PlayerInventoryProvider");
}

bool PlayerInventoryProvider::ShouldRun() const {
    return ClientCompatibilityProvider::IsAuthenticatedAndCompatible() &&
           !PlayerManager::Player().HasReceivedInventory() && PropertyProvider::ArePropertiesLoaded();
}

void PlayerInventoryProvider::BeginPerformOperation() {
    m_retry.Reset();
    Request();
}

void PlayerInventoryProvider::PerformOperation() {
    if (!PlayerManager::IsCurrent(m_askedFor)) return BeginPerformOperation();
    if (m_retry.TakeIfDue()) Request();
}

void PlayerInventoryProvider::Request() {
    m_askedFor = PlayerManager::Instance()->PlayerData();
    GSRequestTracker::Send(Player_GetInventoryRequest(),
                           ForAsker(WhileAlive(this, &PlayerInventoryProvider::OnAnswer)));
}

void PlayerInventoryProvider::OnAnswer(const PlayerDataPtr& asker, const services::BackendAnswer& answer) {
    if (!asker) return;
    const std::optional<ReceivedInventory> received = ScriptDataOf<ReceivedInventory>(answer);
    if (!received || !received->playerInventory) return m_retry.OnFailure();
    asker->UpdateEntireInventory(received->playerInventory);
}
