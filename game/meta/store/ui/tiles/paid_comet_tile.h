/*
 * Declares a comet tile that can also be bought with shards and may be locked by tier. Progress
 * towards the shard price is the base for the claim state and for the bar's anchor.
 */
#pragma once

#include <string>

#include "game/meta/store/ui/tiles/comet_tile.h"

// Shards buy this comet as well, and a realm may lock it.
class JaggedListTile_PaidComet : public JaggedListTile_Comet {
public:
    static void Describe(engine::TypeBuilder<JaggedListTile_PaidComet>& type);

    void ManuallyInitStoreTile(engine::Sprite* itemPromoArt, StoreItemContext context, StoreItemPtr storeItem) override;
    int GetNotificationCount() const override;
    void OnShardClaimClicked();

protected:
    void OnOffersRefreshed() override;
    void RefreshTierLockedState() override;
    bool ShouldHide() const override;

private:
    UICostPtr ShardCost() const;  // none where only gems buy it
    float ShardProgress() const;
    // Without a shard price the progress is 0, so this is false.
    bool ClaimableWithShards() const { return ShardProgress() >= 1; }
    std::string ShardProgressLabel() const;
    // Capped at the full width: progress of 0.75 gives 0.75 across, and 2.5 gives 1.
    engine::Vec2 ShardProgressAnchor() const { return {std::min(ShardProgress(), 1.0f), 1}; }
    engine::Ref<engine::Sprite> ShardIcon() const;
    std::string PreviousCost() const;

    engine::Ref<engine::SceneObject> m_tierLockedRoot;
    engine::Ref<UIText> m_tierLockedText;

    // Set by each ManuallyInitStoreTile, and false for a tile without an item.
    bool m_hasShardCost = false;
};
