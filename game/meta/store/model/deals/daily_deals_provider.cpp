#include "game/meta/store/model/deals/daily_deals_provider.h"

#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/player/model/player_manager.h"

void DailyDeal::Fields(RecordFields& field) {
    field("unitId", unitId)("dealReference", dealReference)("unlockLevel", unlockLevel);
    field("alreadyBought", alreadyBought)("rewards", rewards)("cost", cost);
}

int DailyDeal::LevelsUntilUnlock() const {
    return unlockLevel - PlayerManager::Player().Level();
}

void DailyDealsProvider::Describe(engine::TypeBuilder<DailyDealsProvider>& type) {
    type.Class<AutoRefetchProvider>("DailyDealsProvider");
}

bool DailyDealsProvider::ShouldRun() const {
    return AutoRefetchProvider::ShouldRun() && StoreManager::Instance()->HasAllData();
}

void DailyDealsProvider::OnCreated() {
    AutoRefetchProvider::OnCreated();
    StoreNotifications::Set(this);
}

void DailyDealsProvider::OnDestroyed() {
    if (&StoreNotifications::Get() == this) StoreNotifications::Set(nullptr);
    AutoRefetchProvider::OnDestroyed();
}

const DailyDeal* DailyDealsProvider::GetDailyDealBySlotID(const std::string& /*dealSlotRef*/) const {
    return nullptr;
}
void DailyDealsProvider::MarkDealAsPurchased(const std::string& /*unitId*/) {}

std::chrono::milliseconds DailyDealsProvider::TimeUntilDealsExpire() const {
    return std::chrono::duration_cast<std::chrono::milliseconds>(m_dealExpiryTimeUTC - ServerTime::UTCTimeNow());
}

void DailyDealsProvider::ShowStoreNotifications() {}
void DailyDealsProvider::ClearStoreNotifications() {}

void DailyDealsProvider::OnAboutToFetch(AutoRefetchProviderFetchReason /*fetchReason*/) {}
void DailyDealsProvider::OnGotFetchData(const std::string& /*responseJSON*/) {}
void DailyDealsProvider::SendFetchRequest(GSRequestTracker::Callback handler) {
    GSRequestTracker::Send(BaseRequest("DailyDeals_GetDeals"), std::move(handler));
}
