#pragma once

#include <string>
#include <vector>

#include "engine/canvas/image.h"
#include "engine/shown/pictures/render_texture.h"
#include "game/meta/store/ui/tiles/store_item_tile.h"
#include "game/meta/store/ui/widgets/card_rewards_carousel.h"

// The picture that a camera draws of one item's comet.
struct StoreItemIdTexturePair {
    static void Describe(engine::TypeBuilder<StoreItemIdTexturePair>& type);

    std::string storeItemId;
    engine::Ref<engine::RenderTexture> renderTexture;
};

// What the tiles of comets share: the comet turns live, where a camera draws it, and its best cards take turns.
class JaggedListTile_Comet : public JaggedListTile_StoreItem {
public:
    static void Describe(engine::TypeBuilder<JaggedListTile_Comet>& type);

    void ManuallyInitStoreTile(engine::Sprite* itemPromoArt, StoreItemContext context, StoreItemPtr storeItem) override;

    void OnCreated() override;

protected:
    void FillCarousel();
    std::string PriceWithoutShardsText() const;

    engine::Ref<CardRewardsCarousel> m_cardRewardsCarousel;

private:
    bool ShowLivePicture(const std::string& storeItemId);
    void OnInventoryChanged();

    engine::Ref<engine::RawImage> m_3dCometRawImage;
    std::vector<StoreItemIdTexturePair> m_storeItemToCometTextureArray;
};
