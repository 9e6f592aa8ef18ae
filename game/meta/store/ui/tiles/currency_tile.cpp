#include "game/meta/store/ui/tiles/currency_tile.h"

#include "game/core/text/text_format.h"
#include "game/meta/store/model/store_messages.h"
#include "game/player/model/player_messages.h"
#include "game/ui/screens/screen_manager.h"

// --- A currency

void JaggedListTile_CurrencyItem::Describe(engine::TypeBuilder<JaggedListTile_CurrencyItem>& type) {
    type.Class<JaggedListTile_BaseStoreItem>("JaggedListTile_CurrencyItem");
    ENGINE_FIELDS(m_promotionalArt, m_xPrefixFontSizeSmall, m_xPrefixFontSizeBig);
    type.Member("CurrentRewardValue", &JaggedListTile_CurrencyItem::CurrentRewardValue);
    type.Member("OldRewardValue", &JaggedListTile_CurrencyItem::OldRewardValue);
    type.Operation("TileClicked", &JaggedListTile_CurrencyItem::TileClicked);
}

void JaggedListTile_CurrencyItem::OnCreated() {
    using Tile = JaggedListTile_CurrencyItem;
    JaggedListTile_BaseStoreItem::OnCreated();
    Heard().To(Messages::OnVirtualGoodPurchaseComplete, this, &Tile::OnVirtualGoodPurchaseComplete);
    Heard().To(Messages::OnPlayerTierChangeInFrontEnd, this, &Tile::OnPlayerTierChangeInFrontEnd);
}

void JaggedListTile_CurrencyItem::InitTile(const std::string& tileId) {
    const SettingUp silently(*this);
    JaggedListTile_BaseStoreItem::InitTile(tileId);
    if (!GetStoreItem()) return;
    ShowArt();
    RefreshHiddenState();
}

void JaggedListTile_CurrencyItem::ShowBought(const StoreItemPtr& item, std::vector<RewardItem> granted,
                                             const std::string& offerInstanceId) {
    m_granted = std::move(granted);
    OverwriteOffer(offerInstanceId);
    SetStoreItem(item);
    ShowValueFX();
    ShowArt();
}

void JaggedListTile_CurrencyItem::ShowArt() const {
    if (m_promotionalArt) m_promotionalArt->SetSprite(GetStoreItem()->LoadPromotionalArt(UsesSmallArt()));
}

void JaggedListTile_CurrencyItem::RefreshHiddenState() {
    if (GetStoreItem() && m_granted.empty()) SetHiddenState(GetStoreItem()->ShouldHideInStore());
}

void JaggedListTile_CurrencyItem::OnVirtualGoodPurchaseComplete(bool success, const std::string& storeId) {
    if (success && GetStoreItem() && storeId == GetStoreItem()->StoreId()) RefreshHiddenState();
}

void JaggedListTile_CurrencyItem::OnPlayerTierChangeInFrontEnd(int /*tier*/) {
    RefreshHiddenState();
    RefreshTierLockedState();
}

std::string JaggedListTile_CurrencyItem::CurrentRewardValue() const {
    if (!GetStoreItem() || GetStoreItem()->RewardItems().empty()) return {};
    const std::vector<RewardItem>* given = &m_granted;
    if (given->empty() && HasBonus()) given = ProductOffer()->modifiedRewards.Find(GetStoreItem()->StoreId());
    const RewardItem& reward = given && !given->empty() ? given->front() : GetStoreItem()->RewardItems().front();
    return QM::Format(c_xValuePrefixString, m_xPrefixFontSizeBig) + QM::Format("{0:N0}", reward.AmountToGive());
}

std::string JaggedListTile_CurrencyItem::OldRewardValue() const {
    if (!HasBonus() || !GetStoreItem() || GetStoreItem()->RewardItems().empty()) return {};
    return QM::Format(c_xValuePrefixString, m_xPrefixFontSizeSmall) +
           QM::Format("{0:N0}", GetStoreItem()->RewardItems().front().AmountToGive());
}

void JaggedListTile_CurrencyItem::TileClicked() {
    if (!InputDisabled()) Messaging::Dispatch(Messages::OnShopButtonClicked, GetStoreItem(), DisplayedCost());
}

// --- The season's pass

void JaggedListTile_VipPassStoreItem::Describe(engine::TypeBuilder<JaggedListTile_VipPassStoreItem>& type) {
    type.Class<JaggedListTile_BaseStoreItem>("JaggedListTile_VipPassStoreItem");
    type.Operation("OnTileClicked", &JaggedListTile_VipPassStoreItem::OnTileClicked);
}

void JaggedListTile_VipPassStoreItem::OnTileClicked() const {
    if (!InputDisabled()) ScreenManager::Instance()->Show("VictoryRewardProgressionScreen");
}
