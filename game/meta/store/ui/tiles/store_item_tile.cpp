/*
 * Turns a store item into a tile with art, texts, a button, labels and a countdown. The InitTile
 * overloads and InitStoreItemTile lead to ManuallyInitStoreTile, which stores the item and the
 * context and then builds or refreshes each part. The context decides much of it: a tile that
 * leads back shows no price or timer and isn't hidden by the item's rules. Afterwards messages and
 * OnUpdate refresh only what can change: visibility, the purchase count, the tier lock and the
 * timer. The button and hit area are made once and kept.
 */
#include "game/meta/store/ui/tiles/store_item_tile.h"

#include <utility>

#include "engine/canvas/rect_transform.h"
#include "engine/canvas/sprite.h"
#include "engine/content/content.h"
#include "engine/objects/scene_object.h"
#include "game/core/text/capitals.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/store_messages.h"
#include "game/meta/store/ui/tiles/press_forwarder.h"
#include "game/meta/store/ui/widgets/offer_values.h"
#include "game/online/requests/server_time.h"
#include "game/player/model/player_messages.h"
#include "game/ui/text/tag.h"
#include "game/widgets/parts.h"

namespace {

// Anchors at opposite corners with zero offsets make the rectangle follow its parent's size.
void FillParent(engine::RectTransform& rect) {
    rect.SetAnchorMin({0, 0});
    rect.SetAnchorMax({1, 1});
    rect.SetOffsetMin({});
    rect.SetOffsetMax({});
}

}  // namespace

void JaggedListTile_StoreItem::Describe(engine::TypeBuilder<JaggedListTile_StoreItem>& type) {
    type.Class<JaggedListTile_BaseStoreItem>("JaggedListTile_StoreItem");
    ENGINE_FIELDS(m_titleText, m_descriptionText, m_tierText, m_promotionalLabels, m_promotionalArt,
                  m_promotionalArtCropped, m_genericButtonTemplate, m_buttonPlacement, m_forcedButtonStyle,
                  m_expiryTimerWidget, m_purchaseLimitText, m_moreInfoRoot);
    type.Member("MoreInfoBoxVisible", &JaggedListTile_StoreItem::MoreInfoBoxVisible);
}

void JaggedListTile_StoreItem::OnCreated() {
    JaggedListTile_BaseStoreItem::OnCreated();
    Heard().To(Messages::OnVirtualGoodPurchaseComplete, this, &JaggedListTile_StoreItem::OnVirtualGoodPurchaseComplete);
    Heard().To(Messages::OnPlayerTierChangeInFrontEnd, this, &JaggedListTile_StoreItem::OnPlayerTierChangeInFrontEnd);
}

// --- Setting it up

void JaggedListTile_StoreItem::InitTile(const SectionData::TileRowData::TileData& tileData) {
    // Both settings must be in place before the set-up below, which already draws the button and
    // the timer. The flag is reset because InitStoreItemTile may have left it set.
    m_forceHideExpiryTimer = false;
    m_purchaseButtonStyle = tileData.buttonStyle;
    InitTile(tileData.tileDataId);
}

void JaggedListTile_StoreItem::InitStoreItemTile(const std::string& storeItemId, bool forceHideExpiryTimer) {
    // Set before InitTile, as the timer is refreshed in there.
    m_forceHideExpiryTimer = forceHideExpiryTimer;
    InitTile(storeItemId);
}

void JaggedListTile_StoreItem::InitTile(const std::string& tileId) {
    const SettingUp silently(*this);
    JaggedListTile_BaseStoreItem::InitTile(tileId);
    const StoreItemPtr item = GetStoreItem();
    if (!item) return;
    // Art is loaded only if the tile has somewhere to put it.
    const bool showsArt = m_promotionalArt || m_promotionalArtCropped;
    FindOrAddComponent<UITag>(sceneObject()).SetTagName(tileId);
    ManuallyInitStoreTile(showsArt ? item->LoadPromotionalArt(UsesSmallArt()) : nullptr, StoreItemContext::OpenDetails,
                          item);
}

void JaggedListTile_StoreItem::ManuallyInitStoreTile(engine::Sprite* itemPromoArt, StoreItemContext context,
                                                     StoreItemPtr storeItem) {
    const SettingUp silently(*this);
    SetStoreItem(storeItem);
    m_context = context;
    // A start still waiting belonged to the former item and mustn't be carried over to this one.
    m_expiryTimerStartIsPending = false;
    // A tile that leads back needs no price; any other without one can't be sold and is hidden.
    const bool canBeShown = GetStoreItem() && (context == StoreItemContext::Return || DisplayedCost());
    SetHiddenState(!canBeShown);
    if (!canBeShown) return;

    // The button comes before the hit area, which forwards to it and isn't made without it.
    MakePurchaseButton();
    MakeHitArea();
    ShowArt(itemPromoArt);
    ShowTexts();
    RefreshButtonAppearance();
    // The tile was made visible above, and the item's own rules may now hide it again.
    RefreshHiddenState();
    ShowLabels();
    RefreshExpiryTimer();
    RefreshPurchaseCounter();
}

void JaggedListTile_StoreItem::MakePurchaseButton() {
    // Later set-ups find the button already there and only change its look.
    if (m_buttonInstance || !m_buttonPlacement || !m_genericButtonTemplate) return;
    m_buttonInstance = engine::Instantiate(*m_genericButtonTemplate, &m_buttonPlacement->sceneObject());
    FillParent(*engine::RectTransform::Of(m_buttonInstance->sceneObject()));
    m_buttonInstance->sceneObject().SetSiblingIndex(0);
    // The handler holds a reference to the tile and checks it, so a click after the tile is gone
    // does nothing.
    m_buttonInstance->onClick_Interactable().Add([self = engine::Ref(this)] {
        if (self) self->OnClicked();
    });
}

// Behind all else on the tile, so that what has taps of its own keeps them.
void JaggedListTile_StoreItem::MakeHitArea() {
    const StoreItem& item = *GetStoreItem();
    // Only a tile that opens details gets the wide area, and tier packs and starter packs never
    // do. There only the button itself takes the tap.
    if (m_generatedHitArea || !m_buttonInstance || m_context != StoreItemContext::OpenDetails || item.IsTierPack() ||
        item.IsStarterPack())
        return;
    engine::SceneObject& area = engine::SceneObject::New("AdditionalClickArea", &sceneObject());
    FillParent(area.AddComponent<engine::RectTransform>());
    // Fully transparent, so the area adds nothing to the picture.
    area.AddComponent<engine::Image>().SetColor({0, 0, 0, 0});
    area.AddComponent<PressForwarder>().SetButton(m_buttonInstance->sceneObject());
    area.SetSiblingIndex(0);
    m_generatedHitArea = area;
}

void JaggedListTile_StoreItem::ShowArt(engine::Sprite* art) {
    if (m_promotionalArt) m_promotionalArt->SetSprite(art);
    // The cropped variant takes a texture and not a sprite. Without art both are cleared, so no
    // picture of a former item stays behind.
    if (m_promotionalArtCropped) m_promotionalArtCropped->SetTexture(art ? art->GetTexture() : nullptr);
}

void JaggedListTile_StoreItem::ShowTexts() {
    const StoreItem::LocalisedTexts texts = GetStoreItem()->GetLocalisedDisplayData();
    // Where the tile buys at once the title is left blank on purpose, not skipped, which also
    // wipes an earlier name.
    if (m_titleText)
        m_titleText->SetText(m_context == StoreItemContext::BuyNow ? std::string() : QM::InCapitals(texts.name));
    if (m_descriptionText) m_descriptionText->SetText(texts.description);
    ShowPart(m_descriptionText, m_context != StoreItemContext::Return);
    if (!m_tierText) return;
    // The realm is of interest only for a chest that is opened at once; the text is filled in
    // either way.
    m_tierText->sceneObject().SetActive(GetStoreItem()->IsInstantGacha());
    m_tierText->SetText(PlayersRealm());
}

void JaggedListTile_StoreItem::ShowLabels() {
    if (!m_promotionalLabels) return;
    const StoreItemPtr item = GetStoreItem();
    m_promotionalLabels->Init(item);
    m_promotionalLabels->RefreshValueTag(*item);
    // Only a pack that leads back goes without its labels.
    m_promotionalLabels->sceneObject().SetActive(m_context != StoreItemContext::Return || !item->IsPack());
}

// --- Keeping it up to date

void JaggedListTile_StoreItem::RefreshButtonAppearance() {
    if (!m_buttonInstance || !GetStoreItem()) return;
    const bool leadsBack = m_context == StoreItemContext::Return;
    leadsBack ? m_buttonInstance->SetStringID("STR_BACK") : ShowPrice(*m_buttonInstance, DisplayedCost());
    // A style forced on the tile itself beats the one from the row data.
    const std::string& style = m_forcedButtonStyle.empty() ? m_purchaseButtonStyle : m_forcedButtonStyle;
    // With no style named and a price shown, the look that came with the price stays.
    if (style.empty() && !leadsBack && DisplayedCost()) return;  // that of the currency
    // With no style named, this loads Buttons/UIButtonStyle_New_Secondary.
    m_buttonInstance->SetStyle(engine::Resources::Load<UIButtonStyle_Cor_New>(
        "Buttons/UIButtonStyle_New_" + (style.empty() ? std::string("Secondary") : style)));
}

bool JaggedListTile_StoreItem::ShouldHide() const {
    return GetStoreItem()->ShouldHideInStore();
}

void JaggedListTile_StoreItem::RefreshHiddenState() {
    // A tile that leads back stays visible whatever the item says, or the player would lose the
    // way back. The check for an item also guards ShouldHide, which relies on one.
    if (GetStoreItem() && m_context != StoreItemContext::Return) SetHiddenState(ShouldHide());
}

void JaggedListTile_StoreItem::RefreshExpiryTimer() {
    if (!GetStoreItem() || !m_expiryTimerWidget) return;
    // Hidden explicitly, since the widget may still show the timer from an earlier set-up.
    if (m_context == StoreItemContext::Return || m_forceHideExpiryTimer) return m_expiryTimerWidget->Hide();
    m_expiryTimerWidget->SetupFromStoreItem(*GetStoreItem());
}

void JaggedListTile_StoreItem::RefreshPurchaseCounter() {
    if (m_purchaseLimitText && GetStoreItem()) GetStoreItem()->SetupPurchaseCounterUI(*m_purchaseLimitText);
}

void JaggedListTile_StoreItem::OnVirtualGoodPurchaseComplete(bool success, const std::string& storeId) {
    // The message tells of purchases of other items too, and of failed ones; neither changes
    // anything here.
    if (!success || !GetStoreItem() || storeId != GetStoreItem()->StoreId()) return;
    RefreshHiddenState();
    RefreshPurchaseCounter();
}

void JaggedListTile_StoreItem::OnPlayerTierChangeInFrontEnd(int /*tier*/) {
    RefreshHiddenState();
    // The hidden state checks for an item by itself, but the lock doesn't have to, so it is
    // checked here.
    if (GetStoreItem()) RefreshTierLockedState();
}

// --- Its countdown

std::optional<QM::DateTime> JaggedListTile_StoreItem::GetRunningExpiryTimer() const {
    return GetStoreItem() ? GetStoreItem()->GetExpiryTimeIfTimerIsActive() : std::nullopt;
}

// Starts the item's timer if it hasn't begun and refreshes what depends on it. It may be called
// repeatedly: once the timer has left the unstarted state, only the refreshes remain.
void JaggedListTile_StoreItem::TriggerUnstartedExpiryTimer() {
    const StoreItemPtr item = GetStoreItem();
    if (!item) return;
    if (item->GetExpiryTimerState() == ExpiryTimer::TimerState::UnstartedTimer) {
        // The answer may come after the tile is gone, hence the checked reference.
        const auto refresh = [self = engine::Ref(this)] {
            if (self) self->RefreshExpiryTimer();
        };
        // A start that is refused is remembered, and OnUpdate tries again.
        m_expiryTimerStartIsPending = !item->StartUnstartedExpiryTimer(refresh);
    }
    // Done at once as well, without waiting for the callback.
    RefreshExpiryTimer();
    if (m_promotionalLabels) m_promotionalLabels->RefreshValueTag(*item);
    RefreshPurchaseCounter();
}

void JaggedListTile_StoreItem::OnUpdate() {
    // Tries again only when the server time is known; until then the request stays pending.
    if (m_expiryTimerStartIsPending && ServerTime::IsServerTimeValid()) TriggerUnstartedExpiryTimer();
    const bool countsDown = IsExpiryTimeKnownAndActive();
    // Acts only on the change from running to not running. If three updates see true, true and
    // false, the third alone refreshes.
    if (std::exchange(m_countsDown, countsDown) && !countsDown) RefreshHiddenState();  // it goes when time is up
}

// --- Taps

void JaggedListTile_StoreItem::OnClicked() {
    if (InputDisabled()) return;
    // Works on a copy, so the action stays alive even if running it replaces or clears the stored
    // one. An action set this way takes the place of both the purchase and the details.
    if (const std::function<void()> action = m_clickAction) return action();
    // With no info box to open, a tap buys straight away. Otherwise it only announces the item and
    // its price, and whoever listens takes it from there.
    if (!MoreInfoBoxVisible()) return BuyNow();
    Messaging::Dispatch(Messages::OnShopButtonClicked, GetStoreItem(), DisplayedCost());
}
