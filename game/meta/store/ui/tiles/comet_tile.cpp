#include "game/meta/store/ui/tiles/comet_tile.h"

#include <algorithm>

#include "engine/objects/scene_object.h"
#include "game/meta/store/ui/widgets/offer_values.h"
#include "game/player/model/player_messages.h"
#include "game/widgets/parts.h"

void StoreItemIdTexturePair::Describe(engine::TypeBuilder<StoreItemIdTexturePair>& type) {
    type.Record("StoreItemIdTexturePair");
    ENGINE_FIELDS(storeItemId, renderTexture);
}

void JaggedListTile_Comet::Describe(engine::TypeBuilder<JaggedListTile_Comet>& type) {
    type.Class<JaggedListTile_StoreItem>("JaggedListTile_Comet");
    ENGINE_FIELDS(m_cardRewardsCarousel, m_3dCometRawImage, m_storeItemToCometTextureArray);
    type.Member("CurrentCost", &JaggedListTile_Comet::PriceWithoutShardsText);
    type.Member("OfferEndDateTime",
                [](const JaggedListTile_Comet& tile) { return OfferEndOrNow(tile.ProductOffer()); });
}

void JaggedListTile_Comet::OnCreated() {
    JaggedListTile_StoreItem::OnCreated();
    Heard().To(Messages::OnInventoryChanged, this, &JaggedListTile_Comet::OnInventoryChanged);
}

void JaggedListTile_Comet::ManuallyInitStoreTile(engine::Sprite* itemPromoArt, StoreItemContext context,
                                                 StoreItemPtr storeItem) {
    SetStoreItem(storeItem);
    FillCarousel();
    const bool isDrawnLive = storeItem && ShowLivePicture(storeItem->StoreId());
    if (PromotionalArt()) PromotionalArt()->sceneObject().SetActive(!isDrawnLive);
    JaggedListTile_StoreItem::ManuallyInitStoreTile(isDrawnLive ? nullptr : itemPromoArt, context, storeItem);
}

bool JaggedListTile_Comet::ShowLivePicture(const std::string& storeItemId) {
    const auto found =
        std::ranges::find(m_storeItemToCometTextureArray, storeItemId, &StoreItemIdTexturePair::storeItemId);
    const bool isShown = m_3dCometRawImage && found != m_storeItemToCometTextureArray.end() && found->renderTexture;
    if (isShown) m_3dCometRawImage->SetTexture(found->renderTexture);
    ShowPart(m_3dCometRawImage, isShown);
    return isShown;
}

void JaggedListTile_Comet::FillCarousel() {
    if (m_cardRewardsCarousel && GetStoreItem()) m_cardRewardsCarousel->ShowComet(*GetStoreItem());
}

std::string JaggedListTile_Comet::PriceWithoutShardsText() const {
    return GetStoreItem() ? PriceOf(PriceWithoutShards()) : std::string();
}

void JaggedListTile_Comet::OnInventoryChanged() {
    RefreshButtonAppearance();
    RefreshBindings();
}
