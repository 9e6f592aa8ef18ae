/*
 * Lays out a dialog that walks through packs page by page, and the page component that presents
 * one pack and takes the click to buy it. The dialog keeps the items, the pages and the pips in
 * lists of their own beside one current page number. Both turning buttons lead to Turn, and both
 * purchase events lead to ShowPurchaseBlocker. Each page is handed its item and the dialog
 * instance it sits in.
 */
#pragma once

#include <vector>

#include "engine/canvas/paged_view.h"
#include "game/core/messages/listening.h"
#include "game/frontend/rewards/content_info.h"
#include "game/meta/store/model/dialogs.h"
#include "game/meta/store/ui/widgets/store_item_value_tag.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/input/buttons/button_new.h"
#include "game/widgets/currency/timers/front_end_timer.h"
#include "game/widgets/navigation/tabs/pagination.h"

// Packs over the whole screen, a page for each. The countdown is that of the pack in sight.
class UIDialog_FullScreenStorePack : public UIDialogOf<DialogDefinition_FullScreenStorePack> {
public:
    static void Describe(engine::TypeBuilder<UIDialog_FullScreenStorePack>& type);

    void OnDismiss() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Fill(const DialogDefinition_FullScreenStorePack& packs) override;
    void AddPage(const StoreItemPtr& pack);
    void MakePips();
    void PaginationUpdate(int newPageNumber);
    void SelectPip(int page, bool selected) const;
    // Takes no page and is const, so it can only go by state that is already there. A page change
    // has to be stored before this is called.
    void RefreshTimer() const;
    void OnContinueClicked() { Turn(1); }
    void OnPreviousClicked() { Turn(-1); }
    void Turn(int pages);
    // The two purchase handlers belong together: this one passes true and the next passes false,
    // so a start needs its completion to follow.
    void OnPurchaseStarted() { ShowPurchaseBlocker(true); }
    void OnPurchaseCompleted() { ShowPurchaseBlocker(false); }
    void ShowPurchaseBlocker(bool shown);

    engine::Ref<UIText> m_title;
    engine::Ref<engine::SceneObject> m_contentPageTemplate;
    engine::Ref<engine::RectTransform> m_paginationPipsHolder;
    engine::Ref<PaginationPip> m_pipTemplate;
    engine::Ref<engine::RectTransform> m_contentPagesHolder;
    engine::Ref<engine::PagedView> m_screenScroller;
    engine::Ref<FrontEndTimer> m_timer;

    std::vector<engine::Ref<PaginationPip>> m_pips;
    std::vector<engine::Ref<engine::SceneObject>> m_pageList;
    std::vector<StoreItemPtr> m_shownItems;  // one for each page
    int m_currentPageNumber = 0;
    bool m_showPurchaseBlocker = false;
    QM::Listening m_listening;
};

// One pack: its picture, its name, what is in it, and its price.
class FullScreenStorePack_ContentPage : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FullScreenStorePack_ContentPage>& type);

    void SetupPage(StoreItemPtr item, DialogInstancePtr parentDialog);

private:
    void AddContents() const;
    void OnPurchaseClicked();

    engine::Ref<UIText> m_titleTextField;
    engine::Ref<engine::Image> m_pageBackgroundArt;
    engine::Ref<ContentInfoUnit> m_cardTemplate;
    engine::Ref<engine::RectTransform> m_cardLayoutRoot;
    engine::Ref<ContentInfoCurrency> m_currencyTemplate;
    engine::Ref<engine::RectTransform> m_currencyLayoutRoot;
    engine::Ref<UIButton_Cor_New> m_button;
    engine::Ref<StoreItemValueTag> m_valueTag;

    // The click handler takes no arguments, so the item and the dialog that SetupPage receives are
    // kept for it here.
    StoreItemPtr m_cachedItem;
    DialogInstancePtr m_parentDialog;
};
