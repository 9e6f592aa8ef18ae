#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "game/online/providers/claims/tracked_response_flow_manager.h"
#include "game/player/model/rewards/reward_item.h"
#include "game/widgets/currency/cost.h"

// What the server took and gave for a deal.
struct DealPurchase : TrackableScriptData {
    void Fields(RecordFields& field) {
        TrackableScriptData::Fields(field);
        field("costPaid", costPaid)("rewards", rewards);
    }

    std::optional<ServerCost> costPaid;
    std::vector<RewardItem> rewards;
};
using DailyDeals_PurchaseDealResponse = TrackableResponse<DealPurchase>;

class DailyDealsPurchaseProvider
    : public TrackedResponseFlowManager<DailyDealsPurchaseProvider, DailyDeals_PurchaseDealResponse, DealPurchase> {
public:
    static void Describe(engine::TypeBuilder<DailyDealsPurchaseProvider>& type);

    // At the price that the player was shown. False: refused, and the callback never runs.
    bool StartPurchase(const std::string& unitId, const UICostPtr& priceToPay,
                       std::function<void(bool success)> callback = {});

private:
    std::string TrackedResponsePrefix() const override { return "dd_purchase"; }
    bool HandleHomescreenTrackedResponseResolution(const DealPurchase& purchase) override;
};
