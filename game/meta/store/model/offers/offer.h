#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/core/text/date_time_helper.h"
#include "game/meta/store/model/catalogue/store_item.h"
#include "game/online/requests/base_request.h"

enum class OfferType { Unknown, PrimeTime, Standard, TimedVirtualGood };
const engine::EnumTable& EnumTableOf(OfferType);
enum class OfferState { Running, Paused, Ended };
const engine::EnumTable& EnumTableOf(OfferState);

class IOffer {
public:
    virtual ~IOffer() = default;

    virtual bool HasDiscount() const = 0;
    virtual float DiscountFactor() const = 0;
    virtual bool HasBonus() const = 0;
    virtual float BonusFactor() const = 0;
};

// What the server changes in the store for some time: prices, contents, and goods that come and go with the offer.
struct Offer : IOffer {
    struct OffersUI {
        void Fields(RecordFields& field) { field("promotionType", promotionType)("storeSectionIds", storeSectionIds); }

        std::string promotionType;
        std::vector<std::string> storeSectionIds;
    };
    struct OfferConfig {
        void Fields(RecordFields& field);

        std::vector<std::string> targetItems;  // the store ids to which it applies
        OffersUI UI;
        float bonusFactor = 0;
        float discountFactor = 1;
        // A ladder: purchases under the offer are steps, and every few steps there is a reward.
        bool hasProgression = false;
        int ladderStepsBetweenRewards = 0;
        std::vector<std::vector<RewardItem>> ladderRewards;  // the first are those of tier 1
    };
    void Fields(RecordFields& field);

    bool HasDiscount() const override { return config.discountFactor < 1; }
    float DiscountFactor() const override { return config.discountFactor; }
    bool HasBonus() const override { return config.bonusFactor > 1; }
    float BonusFactor() const override { return config.bonusFactor; }
    int GetDiscountPercentage() const;
    int GetBonusPercentage() const;

    OfferType GetOfferType() const;
    OfferState GetOfferStatus() const;
    void SetOfferStatus(OfferState state);
    std::optional<QM::DateTime> GetExpiryTime() const { return QM::DateTimeHelper::ParseISOString(endDate); }

    // In the currency of the base cost, or in its first without one. None where the offer leaves the price alone.
    UICostPtr GetDiscountedCost(const std::string& productId, const UICostPtr& baseCost) const;
    std::vector<StoreItemPtr> GetCustomStoreItems() const;  // of an offer that is about its own goods

    std::string offerInstanceId;
    std::string status;
    std::string endDate;
    OfferConfig config;
    // By store id:
    OrderedMap<std::string, std::vector<RewardItem>> modifiedRewards;
    OrderedMap<std::string, std::vector<ServerCost>> modifiedCosts;
    OrderedMap<std::string, VirtualGoodCompleteData> customVirtualGoods;
};
using OfferPtr = std::shared_ptr<Offer>;
