#include "game/meta/store/ui/tiles/step_up_comet_tile.h"

#include "engine/objects/scene_object.h"
#include "game/meta/store/model/store_messages.h"
#include "game/meta/store/ui/widgets/offer_values.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"
#include "game/ui/screens/base_screen.h"

void JaggedListTile_StepUpComet::Describe(engine::TypeBuilder<JaggedListTile_StepUpComet>& type) {
    using Tile = JaggedListTile_StepUpComet;
    type.Class<JaggedListTile_StoreItem>("JaggedListTile_StepUpComet");
    ENGINE_FIELDS(m_cardRewardsCarousel, m_3dCometRawImage, m_storeItemToCometTextureArray, m_rewardLadder);
    type.Member("CurrentCost", [](const Tile& tile) {
        return tile.GetStoreItem() ? PriceOf(tile.PriceWithoutShards()) : std::string();
    });
    type.Member("OfferEndDateTime", [](const Tile& tile) { return OfferEndOrNow(tile.ProductOffer()); });
}

void JaggedListTile_StepUpComet::OnCreated() {
    using Tile = JaggedListTile_StepUpComet;
    JaggedListTile_StoreItem::OnCreated();
    Heard().To(Messages::OnPlayerOfferRecordRefreshed, this, &Tile::OnPlayerOfferRecordRefreshed);
    Heard().To(Messages::OnScrnShowCompl, this, &Tile::OnScreenShown);
    Heard().To(Messages::OnInventoryChanged, this, &Tile::OnInventoryChanged);
}

void JaggedListTile_StepUpComet::ManuallyInitStoreTile(engine::Sprite* itemPromoArt, StoreItemContext context,
                                                       StoreItemPtr storeItem) {
    const SettingUp silently(*this);
    SetStoreItem(storeItem);
    const bool isDrawnLive = storeItem && StoreItemIdTexturePair::Show(m_storeItemToCometTextureArray,
                                                                       storeItem->StoreId(), m_3dCometRawImage);
    if (PromotionalArt()) PromotionalArt()->sceneObject().SetActive(!isDrawnLive);
    JaggedListTile_StoreItem::ManuallyInitStoreTile(isDrawnLive ? nullptr : itemPromoArt, context, storeItem);
    UpdateOfferLadder(false);
}

// --- The ladder

const OffersProvider::PlayerOfferRecord* JaggedListTile_StepUpComet::OwnRecord() const {
    return ProductOffer() ? OffersProvider::Instance()->GetOfferRecord(ProductOffer()->offerInstanceId) : nullptr;
}

void JaggedListTile_StepUpComet::UpdateOfferLadder(bool showProgressAnimation) {
    if (!GetStoreItem()) return;
    if (m_cardRewardsCarousel) m_cardRewardsCarousel->ShowComet(*GetStoreItem());
    if (!m_rewardLadder || !ProductOffer()) return;
    const OffersProvider::PlayerOfferRecord* const record = OwnRecord();
    const int tier = record && record->state.tierLock >= 1 ? record->state.tierLock : PlayerManager::Player().Tier();
    m_rewardLadder->SetRewardsAndProgress(*ProductOffer(), record, tier - 1, showProgressAnimation);
}

void JaggedListTile_StepUpComet::OnPlayerOfferRecordRefreshed() {
    const OffersProvider::PlayerOfferRecord* const record = OwnRecord();
    if (record && record->state.progression > 0) m_updatePending = true;
}

void JaggedListTile_StepUpComet::OnScreenShown(BaseScreen* screen) {
    if (screen->Type().ShortName() != "StoreScreen") return;
    if (ProductOffer() && !OwnRecord()) OffersProvider::Instance()->EnrollInOffer(ProductOffer()->offerInstanceId);
    if (std::exchange(m_updatePending, false)) UpdateOfferLadder(true);
}

void JaggedListTile_StepUpComet::OnInventoryChanged() {
    RefreshButtonAppearance();
    RefreshBindings();
}
