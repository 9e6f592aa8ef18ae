#include "game/meta/store/ui/tiles/base_store_item_tile.h"

#include <algorithm>

#include "engine/objects/scene_object.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/offers/offers_provider.h"
#include "game/meta/store/model/purchases/purchase_provider.h"
#include "game/meta/store/model/store_messages.h"
#include "game/meta/store/ui/widgets/offer_values.h"
#include "game/meta/store/ui/widgets/store_value_fx.h"
#include "game/platform/offers.h"
#include "game/player/model/player_messages.h"
#include "game/widgets/parts.h"

void JaggedListTile_BaseStoreItem::TileDimensions::Describe(engine::TypeBuilder<TileDimensions>& type) {
    type.Record("TileDimensions");
    ENGINE_FIELDS(width, height);
}

void JaggedListTile_BaseStoreItem::ValueFXMapping::Describe(engine::TypeBuilder<ValueFXMapping>& type) {
    type.Record("ValueFXMapping");
    ENGINE_FIELDS(ObjectToShow, LevelsToShowFor);
}

void JaggedListTile_BaseStoreItem::Describe(engine::TypeBuilder<JaggedListTile_BaseStoreItem>& type) {
    using Tile = JaggedListTile_BaseStoreItem;
    type.Class<AbstractJaggedListTile>("JaggedListTile_BaseStoreItem");
    ENGINE_FIELDS(m_tileDimensions, m_tintByValue, m_showByValue, m_purchaseButton, m_customButton);
    type.Member("Title", &Tile::Title);
    type.Member("TimedOfferActive", [](const Tile& tile) { return tile.m_productOffer != nullptr; });
    type.Member("PrimeTimeActive", &Tile::IsPrimeTime);
    type.Member("DiscountActive", &Tile::HasDiscount);
    type.Member("DiscountPercentage", [](const Tile& tile) {
        return tile.HasDiscount() ? tile.m_productOffer->GetDiscountPercentage() : c_noOfferPercentage;
    });
    type.Member("ActiveOfferId", &Tile::ActiveOfferId);
    type.Operation("OnPurchaseButtonClicked", &Tile::OnPurchaseButtonClicked);
    type.Operation("OnCustomButtonClicked", &Tile::OnCustomButtonClicked);
}

void JaggedListTile_BaseStoreItem::OnCreated() {
    m_listening.To(Messages::OnOffersRefreshed, this, &JaggedListTile_BaseStoreItem::OnOffersRefreshed);
    m_listening.To(Messages::OnOfferExpired, this, &JaggedListTile_BaseStoreItem::OnOfferExpired);
    m_listening.To(Messages::OnPlayerDataRefreshed, this, &JaggedListTile_BaseStoreItem::RefreshOffersAndCosts);
}

void JaggedListTile_BaseStoreItem::OnDestroyed() {
    m_listening.Stop();
}

void JaggedListTile_BaseStoreItem::InitTile(const std::string& tileId) {
    const SettingUp silently(*this);
    AbstractJaggedListTile::InitTile(tileId);
    const StoreManager& store = *StoreManager::Instance();
    const std::string storeId = store.CheckForReplacementStoreId(tileId).value_or(tileId);
    SetName("Tile_StoreItem_" + storeId);
    m_storeItem = store.GetStoreItem(storeId);
    SetHiddenState(!m_storeItem);
    if (!m_storeItem) return;
    RefreshOffersAndCosts();
    ShowValueFX();
}

void JaggedListTile_BaseStoreItem::SetStoreItem(const StoreItemPtr& item) {
    if (m_storeItem == item) return;
    m_storeItem = item;
    RefreshOffersAndCosts();
}

std::string JaggedListTile_BaseStoreItem::Title() const {
    return m_storeItem ? m_storeItem->GetLocalisedDisplayData().name : std::string();
}

// --- Offer and price

void JaggedListTile_BaseStoreItem::RefreshOffersAndCosts() {
    if (!m_storeItem) return;
    const OffersProvider& offers = *OffersProvider::Instance();
    m_productOffer = m_offerInstanceIdOverride ? offers.GetRecentOrActiveOfferFromInstanceId(*m_offerInstanceIdOverride)
                                               : offers.GetActiveOfferByProductId(m_storeItem->StoreId());
    const UICostPtr shards = m_storeItem->TryGetOptionalShardCost(false);
    m_displayedCost = shards && shards->PlayerCanAffordThis() ? shards : PriceWithoutShards();
    OnPriceChanged();
    RefreshBindings();
}

UICostPtr JaggedListTile_BaseStoreItem::PriceWithoutShards() const {
    const UICostPtr primary = m_storeItem->GetPrimaryCost();
    const UICostPtr discounted =
        HasDiscount() ? m_productOffer->GetDiscountedCost(m_storeItem->StoreId(), primary) : nullptr;
    return discounted ? discounted : primary;
}

void JaggedListTile_BaseStoreItem::OnOfferExpired(const std::string& offerInstanceId) {
    if (offerInstanceId == ActiveOfferId()) RefreshOffersAndCosts();
}

void JaggedListTile_BaseStoreItem::OverwriteOffer(const std::string& offerInstanceId) {
    m_offerInstanceIdOverride = offerInstanceId;
    RefreshOffersAndCosts();
}

void JaggedListTile_BaseStoreItem::ShowValueFX() {
    const StoreItem::ValueFXLevel level = m_storeItem->TryGetValueFXLevel().value_or(StoreItem::ValueFXLevel::Normal);
    for (const engine::Ref<engine::Graphic>& graphic : m_tintByValue)
        graphic->SetColor(StoreValueFX::GetColorForValueLevel(level));
    for (const ValueFXMapping& mapping : m_showByValue)
        ShowPart(mapping.ObjectToShow,
                 std::ranges::find(mapping.LevelsToShowFor, level) != mapping.LevelsToShowFor.end());
}

// --- Its buttons

void JaggedListTile_BaseStoreItem::Buy(const UICostPtr& cost, const std::string& offerId) {
    if (!m_storeItem || !cost) return;
    const auto onBought = [self = engine::Ref(this)](bool /*success*/) {
        if (self) self->RefreshBindings();
    };
    PurchaseProvider::Instance()->StartPurchase(m_storeItem->StoreId(), cost, offerId, onBought);
}

void JaggedListTile_BaseStoreItem::OnPurchaseButtonClicked() {
    if (!InputDisabled()) BuyNow();
}

void JaggedListTile_BaseStoreItem::ToggleCustomButton(const std::string& stringID, std::function<void()> buttonAction) {
    ShowPart(m_purchaseButton, false);
    ShowPart(m_customButton, true);
    if (m_customButton) m_customButton->SetStringID(stringID);
    m_customButtonAction = std::move(buttonAction);
}

void JaggedListTile_BaseStoreItem::OnCustomButtonClicked() const {
    if (const std::function<void()> action = m_customButtonAction) action();
}
