#include "game/meta/store/ui/store_ui_types.h"

#include "engine/content/content_checks.h"
#include "engine/types/type_info.h"
#include "game/meta/store/ui/dialogs/dialog_types.h"
#include "game/meta/store/ui/page/store_check.h"
#include "game/meta/store/ui/page/store_list_snap_button.h"
#include "game/meta/store/ui/page/store_screen.h"
#include "game/meta/store/ui/tiles/currency_tile.h"
#include "game/meta/store/ui/tiles/daily_deal_tile.h"
#include "game/meta/store/ui/tiles/free_comet_tile.h"
#include "game/meta/store/ui/tiles/paid_comet_tile.h"
#include "game/meta/store/ui/tiles/press_forwarder.h"
#include "game/meta/store/ui/tiles/small_tiles.h"
#include "game/meta/store/ui/tiles/step_up_comet_tile.h"
#include "game/meta/store/ui/widgets/card_rewards_carousel.h"
#include "game/meta/store/ui/widgets/promotional_labels.h"
#include "game/meta/store/ui/widgets/simple_virtual_good_display.h"
#include "game/meta/store/ui/widgets/store_billboards.h"
#include "game/meta/store/ui/widgets/store_item_value_tag.h"
#include "game/meta/store/ui/widgets/store_value_fx.h"

namespace {

void AddPage() {
    engine::TypeRegistry::Add<StoreScreen, JaggedList, JaggedList_GameServer, JaggedListSection>();
    engine::TypeRegistry::Add<StoreSectionConfiguration, StoreListSnapButton>();
}

void AddTiles() {
    engine::TypeRegistry::Add<JaggedListTile_BaseStoreItem, JaggedListTile_StoreItem, JaggedListTile_CurrencyItem>();
    engine::TypeRegistry::Add<JaggedListTile_Comet, JaggedListTile_PaidComet, JaggedListTile_StepUpComet>();
    engine::TypeRegistry::Add<FreeCometTile, JaggedListTile_FreeComet, JaggedListTile_VipPassStoreItem>();
    engine::TypeRegistry::Add<JaggedListTile_DailyDeal, JaggedListTile_TimerHeader>();
    engine::TypeRegistry::Add<JaggedListTile_Text, JaggedListTile_Simple, JaggedListTile_Log, PressForwarder>();
}

}  // namespace

void RegisterStoreUITypes() {
    AddPage();
    AddTiles();
    engine::TypeRegistry::Add<PromotionalLabels, CurrencyPackAmount, SimpleVirtualGoodDisplay, StoreItemValueTag>();
    engine::TypeRegistry::Add<CardRewardsCarousel, CardReward, StoreValueFX>();
    engine::TypeRegistry::Add<HomeBillboard_GenericOffer, HomeBillboard_PrimeTime, HomeBillboard_StoreItems>();
    RegisterStoreDialogTypes();
    engine::ContentChecks::Add(CheckStoreContent);
}
