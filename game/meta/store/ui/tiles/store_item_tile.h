/*
 * Declares a store tile that draws one item and answers taps on it. The public initialisers bind
 * it to a row's data, to an id, or to an item with ready art and a context. Subclasses reach the
 * button, hit area and texts through the protected accessors and change the look by overriding the
 * virtual refresh methods. A price change leads back to the button, and both answers of IExpirable
 * come from GetRunningExpiryTimer, so they agree with each other.
 */
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/canvas/image.h"
#include "game/meta/store/items/expirable.h"
#include "game/meta/store/ui/tiles/base_store_item_tile.h"
#include "game/meta/store/ui/widgets/promotional_labels.h"
#include "game/ui/images/autocropped_image.h"
#include "game/widgets/currency/timers/auto_expire_timer.h"

// A tile for any item: its picture, contents, badges, countdown, and a price button. Its details open by a tap
// anywhere. After a purchase it shows what was bought, with a way back.
class JaggedListTile_StoreItem : public JaggedListTile_BaseStoreItem, public IExpirable {
public:
    static void Describe(engine::TypeBuilder<JaggedListTile_StoreItem>& type);

    // A tile starts with OpenDetails; of the public initialisers only ManuallyInitStoreTile takes
    // a context from its caller.
    enum class StoreItemContext { OpenDetails, BuyNow, Return };

    void InitTile(const SectionData::TileRowData::TileData& tileData) override;
    void InitTile(const std::string& tileId) override;
    void InitStoreItemTile(const std::string& storeItemId, bool forceHideExpiryTimer);
    virtual void ManuallyInitStoreTile(engine::Sprite* itemPromoArt, StoreItemContext context, StoreItemPtr storeItem);

    // One action is held, so a later call replaces the earlier one.
    void SetButtonOnClick(std::function<void()> clickAction) { m_clickAction = std::move(clickAction); }
    void TriggerUnstartedExpiryTimer();  // for whoever shows it to the player

    bool IsExpiryTimeKnownAndActive() const override { return GetRunningExpiryTimer().has_value(); }
    // Without a running timer this gives a default DateTime, which is no real end, so ask
    // IsExpiryTimeKnownAndActive first.
    QM::DateTime ExpiryTimeUTC() const override { return GetRunningExpiryTimer().value_or(QM::DateTime()); }
    std::optional<QM::DateTime> GetRunningExpiryTimer() const;

    void OnCreated() override;
    void OnUpdate() override;

protected:
    virtual void OnVirtualGoodPurchaseComplete(bool success, const std::string& storeId);
    virtual void OnPlayerTierChangeInFrontEnd(int tier);
    // Does nothing here; a subclass whose look depends on the player's tier overrides it.
    virtual void RefreshTierLockedState() {}
    virtual void RefreshButtonAppearance();
    virtual bool ShouldHide() const;
    void RefreshHiddenState();
    // RefreshButtonAppearance is virtual, so a subclass that overrides it gets price changes too.
    void OnPriceChanged() override { RefreshButtonAppearance(); }

    StoreItemContext Context() const { return m_context; }
    // The tile's own instance, not m_genericButtonTemplate, so a subclass that alters it leaves
    // the template alone.
    UIButton_Cor_New* PurchaseButton() const { return m_buttonInstance.Get(); }
    engine::SceneObject* HitArea() const { return m_generatedHitArea.Get(); }
    engine::SceneObject* MoreInfoRoot() const { return m_moreInfoRoot.Get(); }
    UIText* TierText() const { return m_tierText.Get(); }
    engine::Image* PromotionalArt() const { return m_promotionalArt.Get(); }

private:
    void OnClicked();
    void MakePurchaseButton();
    void MakeHitArea();
    void ShowArt(engine::Sprite* art);
    void ShowTexts();
    void ShowLabels();
    void RefreshExpiryTimer();
    void RefreshPurchaseCounter();
    // A root that is active under an inactive parent doesn't count as visible, nor does a tile
    // without a root.
    bool MoreInfoBoxVisible() const { return m_moreInfoRoot && m_moreInfoRoot->IsActiveInHierarchy(); }

    engine::Ref<UIText> m_titleText, m_descriptionText, m_tierText;
    engine::Ref<PromotionalLabels> m_promotionalLabels;
    engine::Ref<engine::Image> m_promotionalArt;
    engine::Ref<AutocroppedImage> m_promotionalArtCropped;
    engine::Ref<UIButton_Cor_New> m_genericButtonTemplate;
    engine::Ref<engine::RectTransform> m_buttonPlacement;
    std::string m_forcedButtonStyle;  // wins over that of the layout, and both over the currency's
    engine::Ref<AutoExpireTimer> m_expiryTimerWidget;
    engine::Ref<UIText> m_purchaseLimitText;
    engine::Ref<engine::SceneObject> m_moreInfoRoot;

    StoreItemContext m_context = StoreItemContext::OpenDetails;
    std::function<void()> m_clickAction;
    engine::Ref<UIButton_Cor_New> m_buttonInstance;
    engine::Ref<engine::SceneObject> m_generatedHitArea;
    bool m_forceHideExpiryTimer = false;
    std::string m_purchaseButtonStyle;  // of the layout
    bool m_expiryTimerStartIsPending = false;
    bool m_countsDown = false;
};
