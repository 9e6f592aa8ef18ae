/*
 * Fetches the daily deals, keeps the valid ones and tells the store when they change. An answer
 * replaces the whole list in OnGotFetchData and sets the expiry time that FetchIsDue reads later.
 * When a fetch began because the deals ran out, m_retryIfNoNewDeals stays set until new ones come
 * or the operation begins anew, and an answer without new ones queues another try. The end of the
 * operation empties the list but leaves the expiry time and the notification flag as they were.
 */
#include "game/meta/store/model/deals/daily_deals_provider.h"

#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/store_messages.h"
#include "game/player/model/player_manager.h"
#include "game/ui/screens/screen_manager.h"

namespace {

struct ReceivedDeals {
    void Fields(RecordFields& field) {
        field("currentDealIndex", currentDealIndex)("dealsExpireAtUTC", dealsExpireAtUTC);
        field("currentDeals", currentDeals)("newDeals", newDeals);
    }
    int currentDealIndex = 0;
    std::int64_t dealsExpireAtUTC = 0;  // Unix milliseconds
    std::vector<DailyDeal> currentDeals;
    bool newDeals = false;
};

}  // namespace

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

// The catalogue has to be there first. MarkDealAsPurchased asks this too and does nothing while it
// is false.
bool DailyDealsProvider::ShouldRun() const {
    return AutoRefetchProvider::ShouldRun() && StoreManager::Instance()->HasAllData();
}

void DailyDealsProvider::OnCreated() {
    AutoRefetchProvider::OnCreated();
    StoreNotifications::Set(this);
}

void DailyDealsProvider::OnDestroyed() {
    // Another object may have been set since OnCreated, and that one must stay.
    if (&StoreNotifications::Get() == this) StoreNotifications::Set(nullptr);
    AutoRefetchProvider::OnDestroyed();
}

void DailyDealsProvider::BeginPerformOperation() {
    m_retryIfNoNewDeals = false;
    AutoRefetchProvider::BeginPerformOperation();
}

void DailyDealsProvider::EndPerformOperation() {
    // With the list empty HasDeals is false, so FetchIsDue doesn't look at the old expiry time,
    // and the next answer counts as a first arrival.
    m_dailyDeals.clear();
    AutoRefetchProvider::EndPerformOperation();
}

const DailyDeal* DailyDealsProvider::GetDailyDealBySlotID(const std::string& dealSlotRef) const {
    // The result points into m_dailyDeals, so the end of the operation makes it invalid just as
    // the next answer does.
    const auto found = std::ranges::find(m_dailyDeals, dealSlotRef, &DailyDeal::dealReference);
    return found != m_dailyDeals.end() ? &*found : nullptr;
}

void DailyDealsProvider::MarkDealAsPurchased(const std::string& unitId) {
    if (!ShouldRun()) return;
    // A deal that was bought already stays so, and if two slots offer the same unit both are
    // marked.
    for (DailyDeal& deal : m_dailyDeals) deal.alreadyBought |= deal.unitId == unitId;
    Messaging::Dispatch(Messages::OnDailyDealExpired);
}

std::chrono::milliseconds DailyDealsProvider::TimeUntilDealsExpire() const {
    return std::chrono::duration_cast<std::chrono::milliseconds>(m_dealExpiryTimeUTC - ServerTime::UTCTimeNow());
}

// --- What the store's tab and section tell of new deals

void DailyDealsProvider::ShowStoreNotifications() {
    m_shouldShowStoreNotifications = true;
    RefreshStoreScreenNotifications();
}

void DailyDealsProvider::ClearStoreNotifications() {
    m_shouldShowStoreNotifications = false;
    RefreshStoreScreenNotifications();
}

// A store that isn't there yet reads them when it is built.
void DailyDealsProvider::RefreshStoreScreenNotifications() {
    constexpr const char* c_storeScreen = "StoreScreen";
    const ScreenType type = engine::TypeRegistry::Find(c_storeScreen);
    if (!type || !ScreenManager::IsInstanceCreated() || !ScreenManager::Instance()->GetLoadedScreenByType(type)) return;
    Messaging::Dispatch(Messages::OnFENotificationCountChange, c_storeScreen);
    Messaging::Dispatch(Messages::OnSnapUINotificationUpdate);
}

// --- Fetching

bool DailyDealsProvider::FetchIsDue() const {
    // The order matters: without deals there is no expiry to compare, and the time left means
    // nothing before the server's clock is known.
    return HasDeals() && ServerTime::IsServerTimeValid() && DealsHaveExpired();
}

void DailyDealsProvider::OnAboutToFetch(AutoRefetchProviderFetchReason fetchReason) {
    // Other reasons leave the flag alone, so a fetch in between doesn't end the wait for new
    // deals.
    if (fetchReason == AutoRefetchProviderFetchReason::FetchWasDue) m_retryIfNoNewDeals = true;
}

void DailyDealsProvider::SendFetchRequest(GSRequestTracker::Callback handler) {
    GSRequestTracker::Send(BaseRequest("DailyDeals_GetDeals"), std::move(handler));
}

void DailyDealsProvider::OnGotFetchData(const std::string& responseJSON) {
    const auto answer = BaseRequest::ParseResponseOrMessage<ResponseOf<ReceivedDeals>>(responseJSON);
    if (!answer.scriptData) return;
    // Read before the list is replaced, since it decides below which message goes out.
    const bool hadDeals = HasDeals();
    m_dailyDeals = answer.scriptData->currentDeals;
    // Dropping these here lets readers of Deals count on a unit, at least one reward and a cost.
    std::erase_if(m_dailyDeals, [](const DailyDeal& deal) { return !deal.IsValid(); });
    m_dealExpiryTimeUTC = QM::DateTimeHelper::FromUnixTime_Milliseconds(answer.scriptData->dealsExpireAtUTC);
    // The answer that said "new" may have been lost: then the next one tells the same deals, which end in the future.
    const bool areNew = answer.scriptData->newDeals || (m_retryIfNoNewDeals && !DealsHaveExpired());
    // For a fetch that was due, an answer with newDeals false still counts as new if its expiry
    // lies an hour ahead, but not if it passed a second ago.
    if (areNew) ShowStoreNotifications();
    Messaging::Dispatch(hadDeals ? Messages::OnDailyDealExpired : Messages::OnDailyDealsFirstArrived);
    if (m_retryIfNoNewDeals) RetryUnlessNew(areNew);
}

void DailyDealsProvider::RetryUnlessNew(bool areNew) {
    if (areNew) {
        m_retryIfNoNewDeals = false;
        // A retry queued by an earlier answer would only fetch again what has just come.
        return CancelAnyPendingRetries();
    }
    QueueLengtheningRetryAfterFailure("Fetched deals successfully but there were no new ones when we expected them.",
                                      2);
}
