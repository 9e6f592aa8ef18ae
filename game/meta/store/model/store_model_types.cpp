#include "game/meta/store/model/store_model_types.h"

#include "engine/types/type_info.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/deals/daily_deals_provider.h"
#include "game/meta/store/model/deals/deal_purchases.h"
#include "game/meta/store/model/offers/ladder_reward_claims.h"
#include "game/meta/store/model/offers/offers_provider.h"
#include "game/meta/store/model/offers/store_pack_interstitials.h"
#include "game/meta/store/model/purchases/purchase_provider.h"

void RegisterStoreModelTypes() {
    engine::TypeRegistry::Add<StoreManager, PurchaseProvider, StorePackInterstitialManager>();
    engine::TypeRegistry::Add<OffersProvider, OffersLadderRewardClaimProvider>();
    engine::TypeRegistry::Add<DailyDealsProvider, DailyDealsPurchaseProvider>();
}
