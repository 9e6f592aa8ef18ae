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
    // Shows the item's in `image` and returns true; hides that where the item has none.
    static bool Show(const std::vector<StoreItemIdTexturePair>& pictures, const std::string& storeItemId,
                     const engine::Ref<engine::RawImage>& image);

    std::string storeItemId;
    engine::Ref<engine::RenderTexture> renderTexture;
};

// A tile for a comet, behind which its best cards take turns. Shards buy it as well, and a realm may lock it.
class JaggedListTile_PaidComet : public JaggedListTile_StoreItem {
public:
    static void Describe(engine::TypeBuilder<JaggedListTile_PaidComet>& type);

    void ManuallyInitStoreTile(engine::Sprite* itemPromoArt, StoreItemContext context, StoreItemPtr storeItem) override;
    int GetNotificationCount() const override;
    void OnShardClaimClicked();

    void OnCreated() override;

protected:
    void OnOffersRefreshed() override;
    void RefreshTierLockedState() override;
    bool ShouldHide() const override;

private:
    void FillCarousel();
    void OnInventoryChanged();

    UICostPtr ShardCost() const;  // none where only gems buy it
    float ShardProgress() const;
    bool ClaimableWithShards() const { return ShardProgress() >= 1; }
    std::string ShardProgressLabel() const;
    engine::Vec2 ShardProgressAnchor() const { return {std::min(ShardProgress(), 1.0f), 1}; }
    engine::Ref<engine::Sprite> ShardIcon() const;
    std::string CurrentCost() const;
    std::string PreviousCost() const;

    engine::Ref<engine::SceneObject> m_tierLockedRoot;
    engine::Ref<UIText> m_tierLockedText;
    engine::Ref<CardRewardsCarousel> m_cardRewardsCarousel;
    engine::Ref<engine::RawImage> m_3dCometRawImage;
    std::vector<StoreItemIdTexturePair> m_storeItemToCometTextureArray;

    bool m_hasShardCost = false;
};
