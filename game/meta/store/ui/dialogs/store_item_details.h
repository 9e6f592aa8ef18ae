/*
 * Declares the dialogs that show one item on sale and start its purchase. The shared base keeps
 * the item's details, the purchase button and the panels for viewing and waiting, while the comet,
 * deal and pack dialogs add their contents through its virtual methods. A click on the purchase
 * button goes to Buy with the cost from the details and the id that OfferId() gives at that
 * moment. Derived dialogs read the details through Item() and Details(), as the member itself is
 * private to the base.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/layout_element.h"
#include "game/frontend/rewards/content_info.h"
#include "game/meta/chests/ui/previews/gacha_rewards_preview.h"
#include "game/meta/store/model/dialogs.h"
#include "game/meta/store/ui/dialogs/purchase_from_dialog.h"
#include "game/meta/store/ui/dialogs/store_item_details_data_view.h"
#include "game/meta/store/ui/widgets/store_item_value_tag.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/images/autocropped_image.h"
#include "game/ui/input/buttons/button_new.h"
#include "game/widgets/currency/timers/auto_expire_timer.h"

// Base of what tells more about something on sale, and sells it.
class UIDialog_StoreItemDetails : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_StoreItemDetails>& type);

    enum class PurchaseState { Viewing, Waiting };

    // Final, so derived dialogs can't replace it; what is particular to them belongs in
    // BuildContents.
    void Setup(const DialogDefinition_Base<>& definition) final;

protected:
    virtual void BuildContents();
    virtual void SetUIState(PurchaseState state);
    virtual std::string OfferId() const { return {}; }  // under which it is sold; empty for none
    virtual PurchaseStart StartPurchase(const DialogInstancePtr& self, const UICostPtr& cost,
                                        const std::string& offerId) const;

    // Dereferences the pointer without a test: the details must hold an item before this is
    // called.
    const StoreItem& Item() const { return *m_details.StoreItem; }
    const StoreItemDetails& Details() const { return m_details; }
    engine::RectTransform* ParentPanel() const { return m_parentPanel.Get(); }
    // Takes cost and offer as arguments rather than from m_details, so a derived dialog can sell
    // the same item at another price by this path.
    void Buy(const UICostPtr& cost, const std::string& offerId);

private:
    void OnPurchaseClicked() { Buy(m_details.Cost, OfferId()); }

    engine::Ref<UIButton_Cor_New> m_purchaseButton;
    engine::Ref<engine::RectTransform> m_parentPanel;
    engine::Ref<engine::SceneObject> m_closeButton;
    engine::Ref<engine::CanvasGroup> m_viewingPanel;
    // An alpha between 0, clear, and 1, opaque; at 0.3 the panel stays faintly visible.
    float m_viewingPanelAlphaDuringPurchase = 0.3f;
    engine::Ref<engine::SceneObject> m_purchaseInProgressPanel;

    StoreItemDetails m_details;
};

// A comet, with all that it can hold. Shards may buy it, too.
class UIDialog_StoreItemDetails_Comet : public UIDialog_StoreItemDetails {
public:
    static void Describe(engine::TypeBuilder<UIDialog_StoreItemDetails_Comet>& type);

protected:
    void BuildContents() override;
    std::string OfferId() const override;

private:
    void OnShardClaimClicked();
    void Explain() const;

    engine::Ref<StoreItemDetailsDataView> m_storeItemDetailsDataView;
    engine::Ref<GachaRewardsPreview_Simple> m_gachaPreview;
    engine::Ref<UIText> m_cometDescription;
    engine::Ref<RarityColors> m_rarityColors;
    engine::Ref<engine::LayoutElement> m_scrollListContentLayoutElement;
};

// Copies of a card, until the deals change.
class UIDialog_StoreItemDetails_Deal : public UIDialog_StoreItemDetails {
public:
    static void Describe(engine::TypeBuilder<UIDialog_StoreItemDetails_Deal>& type);

protected:
    void BuildContents() override;
    // OfferId() isn't overridden for deals, so a click on the purchase button hands an empty id to
    // Buy; what sets a deal's purchase apart belongs here.
    PurchaseStart StartPurchase(const DialogInstancePtr& self, const UICostPtr& cost,
                                const std::string& offerId) const override;

private:
    engine::Ref<AutoExpireTimer> m_timer;
    engine::Ref<UIText> m_unitName;
    engine::Ref<ContentInfoUnit> m_unitInfo;
};

// A pack, and whatever else is sold with its contents named.
class UIDialog_StoreItemDetails_Pack : public UIDialog_StoreItemDetails {
public:
    static void Describe(engine::TypeBuilder<UIDialog_StoreItemDetails_Pack>& type);

    // How the picture of one item is cut.
    struct ImageLayout {
        static void Describe(engine::TypeBuilder<ImageLayout>& type);

        std::string StoreID;
        AutocroppedImage::LayoutParams Layout;
    };

protected:
    void BuildContents() override;
    // The base's viewing and waiting panels are private to it, so this override can reach them
    // only through the base's SetUIState.
    void SetUIState(PurchaseState state) override;
    std::string OfferId() const override;

private:
    void AddReward(const RewardItem& reward) const;
    void ShowShards() const;
    void ShowPicture() const;
    // Widget can't be deduced from the argument, so a call has to name the type it wants back.
    template <class Widget>
    Widget* MakeWidget(RewardItem::RewardUIType type) const;

    engine::Ref<AutocroppedImage> m_packImage;
    // Each entry ties a layout to one item by its StoreID; a plain vector doesn't keep an id from
    // occurring twice.
    std::vector<ImageLayout> m_packImageOverrides;
    engine::Ref<UIText> m_title, m_description;
    engine::Ref<AutoExpireTimer> m_expiryTimer;
    engine::Ref<StoreItemValueTag> m_valueTag;
    engine::Ref<UIText> m_purchaseCount;
    std::vector<engine::Ref<engine::SceneObject>> m_purchaseUIElements;
    engine::Ref<engine::SceneObject> m_shardsRoot;
    engine::Ref<UIText> m_shardsText;
    std::vector<ContentsPreview::ContentInfoMapping> m_contentTemplateMappings;
    engine::Ref<engine::RectTransform> m_rewardsParent;
    engine::Ref<GachaRewardsPreview> m_gachaPreview;
    engine::Ref<engine::RectTransform> m_specificUnitParent;
    engine::Ref<StoreItemDetailsDataView> m_storeItemDetailsDataView;
};
