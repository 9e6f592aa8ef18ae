#pragma once

#include <chrono>
#include <optional>
#include <string>
#include <vector>

#include "game/online/requests/auto_refetch_provider.h"
#include "game/player/model/rewards/reward_item.h"
#include "game/widgets/widget_surroundings.h"

// Copies of a card that a player can buy once.
struct DailyDeal {
    void Fields(RecordFields& field);

    bool IsValid() const { return !unitId.empty() && !rewards.empty() && cost; }
    bool IsLockedByPlayerLevel() const { return LevelsUntilUnlock() > 0; }
    int LevelsUntilUnlock() const;  // 0 or less: none

    std::string unitId;         // a purchase names the deal by it
    std::string dealReference;  // the slot of the store that shows it
    int unlockLevel = 0;
    bool alreadyBought = false;
    std::vector<RewardItem> rewards;
    std::optional<ServerCost> cost;
};

// Keeps today's deals. All end at once, and others take their place.
class DailyDealsProvider : public AutoRefetchProvider<DailyDealsProvider>, public StoreNotifications {
public:
    static void Describe(engine::TypeBuilder<DailyDealsProvider>& type);

    bool HasDeals() const { return !m_dailyDeals.empty(); }
    const std::vector<DailyDeal>& Deals() const { return m_dailyDeals; }
    const DailyDeal* GetDailyDealBySlotID(const std::string& dealSlotRef) const;  // until the next answer
    void MarkDealAsPurchased(const std::string& unitId);

    QM::DateTime CurrentDealsExpiryTimeUTC() const { return m_dealExpiryTimeUTC; }
    std::chrono::milliseconds TimeUntilDealsExpire() const;  // needs the server's clock
    bool DealsHaveExpired() const { return TimeUntilDealsExpire() <= std::chrono::milliseconds(0); }

    // New deals are there, and the player hasn't left the store since.
    bool ShouldShowStoreNotifications() const { return m_shouldShowStoreNotifications; }
    void ShowStoreNotifications();
    void ClearStoreNotifications() override;

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void EndPerformOperation() override;
    void OnCreated() override;
    void OnDestroyed() override;

protected:
    bool FetchOnFirstBegin() const override { return true; }
    bool FetchOnEveryBegin() const override { return true; }
    bool FetchIsDue() const override;
    void OnAboutToFetch(AutoRefetchProviderFetchReason fetchReason) override;
    void OnGotFetchError() override {}
    void OnGotFetchData(const std::string& responseJSON) override;
    void SendFetchRequest(GSRequestTracker::Callback handler) override;

private:
    static void RefreshStoreScreenNotifications();
    void RetryUnlessNew(bool areNew);

    std::vector<DailyDeal> m_dailyDeals;
    bool m_retryIfNoNewDeals = false;  // a fetch began because the deals were over
    QM::DateTime m_dealExpiryTimeUTC{};
    bool m_shouldShowStoreNotifications = false;
};
