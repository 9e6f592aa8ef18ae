#include "game/meta/store/ui/store_ui_types.h"

#include "engine/types/type_info.h"
#include "game/meta/store/ui/page/store_screen.h"
#include "game/meta/store/ui/widgets/promotional_labels.h"
#include "game/meta/store/ui/widgets/simple_virtual_good_display.h"

void RegisterStoreUITypes() {
    engine::TypeRegistry::Add<StoreScreen, PromotionalLabels, SimpleVirtualGoodDisplay>();
}
