#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/meta/chests/records/chest_contents.h"

struct AdvertRewardSettings {
    void Fields(RecordFields& field) { field("placementId", placementId)("rewardMultiplier", rewardMultiplier); }

    std::string placementId;
    int rewardMultiplier = 0;
};

// One thing that the backend grants: currency, a chest, cards or a flag. With variants by tier, every read gives the
// one of the player's tier at that moment.
class RewardItem {
public:
    enum class RewardType { Nothing = -1, Unit, Currency, GachaDelayed, GachaImmediate, Flag };
    enum class RewardFlag { Vip };
    enum class RewardUIType {
        SpecificUnitGuaranteed,
        Currency,
        SpecificUnitChance,
        QualityStack,
        GenericGeneralGuaranteed,
        Unknown = 30
    };
    struct RewardItemData {
        void Fields(RecordFields& field);

        std::string currencyType;
        int amountToGive = 0;  // of the currency, or copies of the card
        int gachaBoxAwardedSlotIndex = -1;
        std::string gachaBoxType;  // of a chest that goes into that slot
        std::string unitId;
        std::string instantGachaBoxId;  // of a chest that is opened at once
        std::optional<::GachaAwarded> gachaAwarded;
        std::optional<::AdvertRewardSettings> advertRewardSettings;
        std::string flag;
    };

    void Fields(RecordFields& field);

    RewardType GetRewardType() const;
    std::string CurrencyType() const { return Resolved().currencyType; }
    int AmountToGive() const { return Resolved().amountToGive; }
    int GachaBoxAwardedSlotIndex() const { return Resolved().gachaBoxAwardedSlotIndex; }
    std::string GachaBoxType() const { return Resolved().gachaBoxType; }
    std::string UnitId() const { return Resolved().unitId; }
    std::string InstantGachaBoxId() const { return Resolved().instantGachaBoxId; }
    const std::optional<::GachaAwarded>& GachaAwarded() const { return Resolved().gachaAwarded; }
    const std::optional<::AdvertRewardSettings>& AdvertRewardSettings() const {
        return Resolved().advertRewardSettings;
    }
    bool IsVip() const;
    const GachaPotentialRewards& GetGachaGuaranteedContents() const;  // of the instant chest, at the tier shown
    std::string ToString() const;                                     // for the player

    // --- Each makes it a single reward: that of the present tier.
    void SetCurrencyType(std::string code) { Single().currencyType = std::move(code); }
    void SetAmountToGive(int amount) { Single().amountToGive = amount; }
    void SetGachaBoxAwardedSlotIndex(int slot) { Single().gachaBoxAwardedSlotIndex = slot; }
    void SetGachaBoxType(std::string type) { Single().gachaBoxType = std::move(type); }
    void SetUnitId(std::string unitId) { Single().unitId = std::move(unitId); }
    void SetInstantGachaBoxId(std::string type) { Single().instantGachaBoxId = std::move(type); }
    void SetGachaAwarded(std::optional<::GachaAwarded> contents) { Single().gachaAwarded = std::move(contents); }
    void SetAdvertRewardSettings(std::optional<::AdvertRewardSettings> advert) {
        Single().advertRewardSettings = std::move(advert);
    }

private:
    const RewardItemData& Resolved() const;
    RewardItemData& Single();

    RewardItemData m_single;
    std::vector<RewardItemData> m_byTier;  // the first is tier 1
    mutable GachaPotentialRewards m_gachaGuaranteedContents;
};
const engine::EnumTable& EnumTableOf(RewardItem::RewardFlag);

// Gives the signed-in player what the server has given already.
class RewardHelper {
public:
    static void ProcessRewardItems(const std::vector<RewardItem>& rewardItems, bool immediate);
    static void ProcessRewardItem(const RewardItem& rewardItem, bool immediate);
    static void AwardUnit(const std::string& unitId, int amount);
};
