#pragma once

#include <string>
#include <vector>

#include "engine/canvas/image.h"
#include "game/meta/store/ui/tiles/base_store_item_tile.h"

// A tile for an amount of a currency. In prime time the amount is larger, and the old one stands beside it.
class JaggedListTile_CurrencyItem : public JaggedListTile_BaseStoreItem {
public:
    static void Describe(engine::TypeBuilder<JaggedListTile_CurrencyItem>& type);
    static constexpr const char* c_xValuePrefixString = "<size={0}>x</size>";

    using JaggedListTile_BaseStoreItem::InitTile;
    void InitTile(const std::string& tileId) override;
    // After a purchase: what it gave, whether or not the good is still on sale.
    void ShowBought(const StoreItemPtr& item, std::vector<RewardItem> granted, const std::string& offerInstanceId);
    void TileClicked();

    void OnCreated() override;

protected:
    virtual void OnVirtualGoodPurchaseComplete(bool success, const std::string& storeId);
    virtual void OnPlayerTierChangeInFrontEnd(int tier);
    virtual void RefreshHiddenState();
    virtual void RefreshTierLockedState() {}

private:
    std::string CurrentRewardValue() const;
    std::string OldRewardValue() const;
    bool HasBonus() const { return IsPrimeTime() && ProductOffer()->HasBonus(); }

    void ShowArt() const;

    engine::Ref<engine::Image> m_promotionalArt;
    int m_xPrefixFontSizeSmall = 0;
    int m_xPrefixFontSizeBig = 0;

    std::vector<RewardItem> m_granted;  // none: it is on sale
};

// A tile for the season's pass. A tap shows the rewards that it unlocks.
class JaggedListTile_VipPassStoreItem : public JaggedListTile_BaseStoreItem {
public:
    static void Describe(engine::TypeBuilder<JaggedListTile_VipPassStoreItem>& type);

    void OnTileClicked() const;
};
