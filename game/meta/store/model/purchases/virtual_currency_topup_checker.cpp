#include "game/meta/store/model/purchases/virtual_currency_topup_checker.h"

#include "engine/base/letter_case.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/online/providers/property_provider.h"
#include "game/player/model/player_manager.h"
#include "game/ui/standard_dialogs/ask.h"
#include "game/widgets/dialogs/store_dialogs.h"

bool VirtualCurrencyTopupChecker::DisplayTopupIfNeeded(CurrencyType currencyType, std::int64_t requiredCurrencyAmount,
                                                       bool shouldGetUserConfirmation) {
    if (PlayerManager::Player().CanAfford(currencyType, requiredCurrencyAmount)) return false;
    DisplayTopup(currencyType, requiredCurrencyAmount, shouldGetUserConfirmation);
    return true;
}

void VirtualCurrencyTopupChecker::DisplayTopup(CurrencyType currencyType, std::int64_t requiredCurrencyAmount,
                                               bool shouldGetUserConfirmation) {
    const std::string name =
        "STR_" + engine::UpperCase(CurrencyHelper::GetStringFromCurrencyType(currencyType)) + "_NODIGIT";
    if (!CurrencyIsBuyable(currencyType)) {
        Ask({.title = "STR_ERROR",
             .body = {"STR_USER_ERROR_CANNOT_AFFORD_BODY_NO_TOPUP", name},
             .buttons = {Yes("STR_OK")}});
        return;
    }
    const auto openMiniStore = [=](bool yes) {
        if (yes) DialogDefinition_MiniStore(currencyType, requiredCurrencyAmount, true).EnqueueNow();
    };
    if (!shouldGetUserConfirmation) return openMiniStore(true);
    Ask({.title = "STR_ERROR",
         .body = {"STR_USER_ERROR_CANNOT_AFFORD_BODY_TOPUP", name},
         .buttons = {No("STR_NO"), Yes("STR_YES")}},
        openMiniStore);
}

const CurrencyPopup* VirtualCurrencyTopupChecker::GetPopupContentsForCurrency(CurrencyType currency) {
    const CurrencyPopupContents* const contents = PropertyProvider::CurrencyPopupContents();
    if (contents && currency == CurrencyType::hardCurrency) return &contents->hard;
    if (contents && currency == CurrencyType::softCurrency) return &contents->soft;
    return nullptr;
}

bool VirtualCurrencyTopupChecker::CurrencyIsBuyable(CurrencyType currency) {
    const CurrencyPopup* const popup = GetPopupContentsForCurrency(currency);
    return popup && std::ranges::all_of(popup->filterableStoreIds, [](const std::string& id) {
               return StoreManager::Instance()->GetStoreItem(id) != nullptr;
           });
}

std::vector<std::string> VirtualCurrencyTopupChecker::ChooseBestItems(const CurrencyPopup& popup, CurrencyType currency,
                                                                      std::int64_t requiredCurrencyAmount,
                                                                      int maxDisplayableItems) {
    const std::vector<std::string>& packs = popup.filterableStoreIds;  // from the smallest on
    const auto most = static_cast<std::size_t>(std::max(maxDisplayableItems, 0));
    if (packs.empty()) return popup.storeIds;
    if (packs.size() <= most) return packs;
    if (requiredCurrencyAmount <= 0) return {packs.begin(), packs.begin() + static_cast<std::ptrdiff_t>(most)};

    const std::int64_t shortfall = requiredCurrencyAmount - PlayerManager::Player().GetCurrencyCount(currency);
    std::vector<std::string> chosen;
    for (const std::string& id : packs) {
        const StoreItemPtr item = StoreManager::Instance()->GetStoreItem(id);
        if (chosen.size() < most && GetRewardAmount(item.get(), currency) >= shortfall) chosen.push_back(id);
    }
    return chosen.empty() ? std::vector(packs.end() - static_cast<std::ptrdiff_t>(most), packs.end()) : chosen;
}

std::int64_t VirtualCurrencyTopupChecker::GetRewardAmount(const StoreItem* item, CurrencyType currency) {
    if (!item) return 0;
    const std::string code = CurrencyHelper::GetStringFromCurrencyType(currency);
    const auto reward = std::ranges::find(item->RewardItems(), code, &RewardItem::CurrencyType);
    return reward != item->RewardItems().end() ? reward->AmountToGive() : 0;
}
