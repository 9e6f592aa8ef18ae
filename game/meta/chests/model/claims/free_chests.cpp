#include "game/meta/chests/model/claims/free_chests.h"

#include <chrono>
#include <utility>

#include "game/online/providers/property_provider.h"
#include "game/online/requests/server_time.h"
#include "game/player/model/cards/inventory_provider.h"
#include "game/player/model/player_manager.h"

QM::DateTime NextFreeChestTime(const PlayerInventory& inventory) {
    const double interval = 1000.0 * PropertyProvider::GachaSettingsOrDefaults().periodicGachaBoxTimer;
    return QM::DateTimeHelper::FromUnixTime_Milliseconds(inventory.lastPeriodicGachaAward + interval);
}

void FreeChestForecast::ReadInventory() {
    const PlayerInventory* const inventory = PlayerManager::Player().Inventory();
    if (!inventory) return;
    m_inventoryPendingCount = inventory->GetPeriodicCometCount();
    m_expectedAdditionalPendingCount = 0;
    m_nextAwardTime = NextFreeChestTime(*inventory);
    if (IsNextDue() && std::exchange(m_askedAfterAward, inventory->lastPeriodicGachaAward) != m_askedAfterAward)
        PlayerInventoryProvider::FetchAgain();
}

bool FreeChestForecast::CountIfDue() {
    if (!IsNextDue()) return false;
    ++m_expectedAdditionalPendingCount;
    m_nextAwardTime += std::chrono::seconds(PropertyProvider::GachaSettingsOrDefaults().periodicGachaBoxTimer);
    return true;
}

bool FreeChestForecast::IsFull() const {
    return PendingBoxCount() >= PropertyProvider::GachaSettingsOrDefaults().periodicGachaBoxSlots;
}

bool FreeChestForecast::IsNextDue() const {
    return !IsFull() && ServerTime::IsServerTimeValid() && ServerTime::UTCTimeNow() > m_nextAwardTime;
}
