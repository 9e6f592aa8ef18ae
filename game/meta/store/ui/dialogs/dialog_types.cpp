#include "game/meta/store/ui/dialogs/dialog_types.h"

#include "engine/types/type_info.h"
#include "game/meta/store/ui/dialogs/full_screen_store_pack.h"
#include "game/meta/store/ui/dialogs/mini_store.h"
#include "game/meta/store/ui/dialogs/purchase_success.h"
#include "game/meta/store/ui/dialogs/store_item_details.h"

void RegisterStoreDialogTypes() {
    engine::TypeRegistry::Add<UIDialog_MiniStore, MiniStoreDataView, StoreItemDetailsDataView>();
    engine::TypeRegistry::Add<UIDialog_StoreItemDetails, UIDialog_StoreItemDetails_Comet,
                              UIDialog_StoreItemDetails_Deal, UIDialog_StoreItemDetails_Pack>();
    engine::TypeRegistry::Add<UIDialog_FullScreenStorePack, FullScreenStorePack_ContentPage>();
    engine::TypeRegistry::Add<UIDialog_PurchaseSuccess, UIDialog_PurchaseSuccess_DailyDeal,
                              UIDialog_PurchaseSuccess_VipPass>();
}
