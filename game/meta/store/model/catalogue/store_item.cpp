#include "game/meta/store/model/catalogue/store_item.h"

#include "game/player/model/currencies.h"

const engine::EnumTable& EnumTableOf(StoreItem::ValueFXLevel) {
    static constexpr engine::EnumMember members[] = {{"Normal", 0}, {"Medium", 2}, {"High", 4}, {"Super", 6}};
    static constexpr engine::EnumTable table{"StoreItem.ValueFXLevel", members};
    return table;
}

void StoreItem::SetVirtualGood(::VirtualGood good) {
    m_virtualGood = std::move(good);
    VirtualGoodTags = m_virtualGood.tags;
}

bool StoreItem::IsInstantGacha() const {
    return false;
}

bool StoreItem::IsCurrencyPack() const {
    const auto isCurrency = [](const RewardItem& item) {
        return CurrencyHelper::IsValidCurrencyTypeString(item.CurrencyType());
    };
    return !IsTierPack() && !m_rewardItems.empty() && std::ranges::all_of(m_rewardItems, isCurrency);
}

std::optional<int> StoreItem::ShouldShowValuePercentage() const {
    return std::nullopt;
}
std::optional<float> StoreItem::ShouldShowValueMultiple() const {
    return std::nullopt;
}
std::optional<StoreItem::ValueFXLevel> StoreItem::TryGetValueFXLevel() const {
    return std::nullopt;
}
std::optional<int> StoreItem::HasExpiryDurationTag() const {
    return std::nullopt;
}
bool StoreItem::IsPrimaryProductForCurrency(CurrencyType /*currencyType*/) const {
    return false;
}

CometCarouselSortMode StoreItem::GetCometCarouselSortMode() const {
    return CometCarouselSortMode::NoSortingPreference;
}
std::vector<UnitStackType> StoreItem::GetStackTypesToIncludeInCometCarousel() const {
    return {};
}
StoreItem::StackTypePreferences StoreItem::GetCometCarouselStackTypeDisplayPreferences() const {
    return {};
}

bool StoreItem::IsLockedOutInTier(int /*currentTier*/) const {
    return false;
}
bool StoreItem::IsRestrictedToTier(int /*tier*/) const {
    return false;
}
bool StoreItem::GetShouldHideInStore(bool /*considerGroups*/) const {
    return true;
}

bool StoreItem::StartUnstartedExpiryTimer(std::function<void()> /*timerStartedCallback*/) {
    return false;
}

UICostPtr StoreItem::GetPrimaryCost() const {
    return nullptr;
}
UICostPtr StoreItem::TryGetOptionalShardCost(bool /*defaultToFirstAvailableStandardCurrency*/) const {
    return nullptr;
}
bool StoreItem::HasOptionalShardCost() const {
    return false;
}
UICostPtr StoreItem::GetAffordableShardCostOrFallbackOnPrimary() const {
    return nullptr;
}
std::int64_t StoreItem::GetOptionalShardCostAmount(CurrencyType /*currencyType*/) const {
    return 0;
}
std::int64_t StoreItem::GetPlayerShardsAmount() const {
    return -1;
}
std::string StoreItem::GetPlayerShardsAmountString() const {
    return {};
}

StoreItem::LocalisedTexts StoreItem::GetLocalisedDisplayData() const {
    return {};
}
void StoreItem::SetupPurchaseCounterUI(UIText& /*textField*/) const {}
engine::Sprite* StoreItem::LoadPromotionalArt(bool /*getSmallVersion*/) const {
    return nullptr;
}
engine::Sprite* StoreItem::GetCTASprite() const {
    return nullptr;
}
