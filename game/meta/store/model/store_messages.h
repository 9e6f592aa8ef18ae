#pragma once

#include <string>

#include "game/core/messages/messaging.h"
#include "game/meta/store/model/catalogue/store_item.h"

// A place in the store to which it scrolls.
struct StoreScrollPayload {
    std::string SectionId;
    int RowIndex = -1;  // -1: the section's top
};

// What the store, its offers and its deals tell. "OnVirtualGoodsRecievedFromServer" and "OnOffersRefreshed" are heard
// below it, too: they stand with the game's configuration and in game/platform/offers.h.
namespace Messages {

// --- The catalogue
inline constexpr QM::Message<> OnRequestStoreRefresh{"OnRequestStoreRefresh"};  // other goods are shown from now on
inline constexpr QM::Message<> OnStoreItemsRefreshed{"OnStoreItemsRefreshed"};  // the page has its own sections
inline constexpr QM::Message<StoreItemPtr> OnStoreItExpTimerStart{"OnStoreItExpTimerStart"};
inline constexpr QM::Message<> OnGotTimersUpdateFromServer{"OnGotTimersUpdateFromServer"};

inline constexpr QM::Message<> OnSnapUINotificationUpdate{"OnSnapUINotificationUpdate"};  // a section's badge changed

// --- Purchases
inline constexpr QM::Message<StoreItemPtr, UICostPtr> OnShopButtonClicked{"OnShopButtonClicked"};  // it wants details
inline constexpr QM::Message<bool, std::string> OnVirtualGoodPurchaseComplete{
    "OnVirtualGoodPurchaseComplete"};  // whether it succeeded, and the store id
inline constexpr QM::Message<> OnFullScreenStorePackPurchaseStarted{"OnFullScreenStorePackPurchaseStarted"};
inline constexpr QM::Message<> OnFullScreenStorePackPurchaseCompleted{"OnFullScreenStorePackPurchaseCompleted"};

// --- Offers and deals
inline constexpr QM::Message<std::string> OnOfferExpired{"OnOfferExpired"};  // its instance's id
inline constexpr QM::Message<> OnPlayerOfferRecordRefreshed{"OnPlayerOfferRecordRefreshed"};
inline constexpr QM::Message<> OnDailyDealsFirstArrived{"OnDailyDealsFirstArrived"};
inline constexpr QM::Message<> OnDailyDealExpired{"OnDailyDealExpired"};  // there are others, or one was bought

// --- Lessons in the store. A list is named by its id.
inline constexpr QM::Message<std::string, std::string> OnFTUE_LockStoreToTile{"OnFTUE_LockStoreToTile"};
inline constexpr QM::Message<std::string> OnFTUE_UnlockStoreTiles{"OnFTUE_UnlockStoreTiles"};
inline constexpr QM::Message<StoreScrollPayload> OnFTUE_ScrollStoreToRow{"OnFTUE_ScrollStoreToRow"};

}  // namespace Messages
