#include "game/meta/store/ui/store_ui_types.h"

#include "engine/types/type_info.h"
#include "game/meta/store/ui/dialogs/mini_store.h"
#include "game/meta/store/ui/dialogs/store_item_details_data_view.h"
#include "game/meta/store/ui/page/store_screen.h"
#include "game/meta/store/ui/widgets/promotional_labels.h"
#include "game/meta/store/ui/widgets/simple_virtual_good_display.h"
#include "game/meta/store/ui/widgets/store_item_value_tag.h"

void RegisterStoreUITypes() {
    engine::TypeRegistry::Add<StoreScreen>();
    engine::TypeRegistry::Add<PromotionalLabels, CurrencyPackAmount, SimpleVirtualGoodDisplay, StoreItemValueTag>();
    engine::TypeRegistry::Add<UIDialog_MiniStore, StoreItemDetailsDataView>();
}
