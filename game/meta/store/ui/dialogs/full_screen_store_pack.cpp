#include "game/meta/store/ui/dialogs/full_screen_store_pack.h"

#include <algorithm>
#include <utility>

#include "game/meta/store/model/offers/store_pack_interstitials.h"
#include "game/meta/store/model/store_messages.h"
#include "game/meta/store/ui/dialogs/purchase_from_dialog.h"
#include "game/meta/store/ui/widgets/price_button.h"
#include "game/player/model/currencies.h"
#include "game/ui/text/data_binding.h"
#include "game/widgets/parts.h"

void UIDialog_FullScreenStorePack::Describe(engine::TypeBuilder<UIDialog_FullScreenStorePack>& type) {
    using Dialog = UIDialog_FullScreenStorePack;
    type.Class<UIDialog>("UIDialog_FullScreenStorePack");
    ENGINE_FIELDS(m_title, m_contentPageTemplate, m_paginationPipsHolder, m_pipTemplate, m_contentPagesHolder,
                  m_screenScroller, m_timer);
    type.Member("FirstPage", [](const Dialog& dialog) { return dialog.m_currentPageNumber == 0; });
    type.Member("LastPage",
                [](const Dialog& dialog) { return dialog.m_currentPageNumber + 1 >= std::ssize(dialog.m_pageList); });
    type.Member("m_pageIndex", [](const Dialog& dialog) { return dialog.m_currentPageNumber + 1; });
    type.Member("m_contentPagesNumber",
                [](const Dialog& dialog) { return static_cast<int>(dialog.m_pageList.size()); });
    type.Member("m_showPurchaseBlocker", [](const Dialog& dialog) { return dialog.m_showPurchaseBlocker; });
    type.Operation("OnContinueClicked", &Dialog::OnContinueClicked);
    type.Operation("OnPreviousClicked", &Dialog::OnPreviousClicked);
}

void UIDialog_FullScreenStorePack::OnEnabled() {
    m_listening.To(Messages::OnFullScreenStorePackPurchaseStarted, this,
                   &UIDialog_FullScreenStorePack::OnPurchaseStarted);
    m_listening.To(Messages::OnFullScreenStorePackPurchaseCompleted, this,
                   &UIDialog_FullScreenStorePack::OnPurchaseCompleted);
    ShowPurchaseBlocker(false);
}

void UIDialog_FullScreenStorePack::OnDisabled() {
    m_listening.Stop();
    for (const auto& page : std::exchange(m_pageList, {})) engine::Destroy(page.Get());
}

void UIDialog_FullScreenStorePack::ShowPurchaseBlocker(bool shown) {
    m_showPurchaseBlocker = shown;
    DataBinding::MarkChanged(*this);
}

void UIDialog_FullScreenStorePack::Fill(const DialogDefinition_FullScreenStorePack& packs) {
    StorePackInterstitialManager::Instance()->SetInterstitialSeenThisSession(true);
    m_title->SetText(Localize(packs.Title));
    for (const StoreItemPtr& pack : packs.StoreItems) {
        if (pack->ShouldShowInStore()) AddPage(pack);
    }
    MakePips();
    m_screenScroller->OnMovementEnded().Add([dialog = engine::Ref(this)](int page) {
        if (dialog) dialog->PaginationUpdate(page);
    });
    m_screenScroller->GoToPage(0, true);
    PaginationUpdate(0);
}

void UIDialog_FullScreenStorePack::AddPage(const StoreItemPtr& pack) {
    engine::SceneObject& page = engine::Instantiate(*m_contentPageTemplate, &m_contentPagesHolder->sceneObject());
    page.SetActive(true);
    m_pageList.emplace_back(&page);
    m_shownItems.push_back(pack);
    page.GetComponent<FullScreenStorePack_ContentPage>()->SetupPage(pack, m_displayedInstance);
    if (pack->GetExpiryTimerState() == ExpiryTimer::TimerState::UnstartedTimer) pack->StartUnstartedExpiryTimer({});
}

// --- Pages

void UIDialog_FullScreenStorePack::MakePips() {
    for (std::size_t page = 0; page < m_pageList.size(); ++page) {
        PaginationPip& pip = engine::Instantiate(*m_pipTemplate, &m_paginationPipsHolder->sceneObject());
        pip.sceneObject().SetActive(true);
        pip.ToggleSelected(false);
        m_pips.emplace_back(&pip);
    }
    std::ranges::reverse(m_pips);  // their holder is turned round
}

void UIDialog_FullScreenStorePack::PaginationUpdate(int newPageNumber) {
    SelectPip(m_currentPageNumber, false);
    SelectPip(newPageNumber, true);
    m_currentPageNumber = newPageNumber;
    RefreshTimer();
    DataBinding::MarkChanged(*this);
}

void UIDialog_FullScreenStorePack::SelectPip(int page, bool selected) const {
    if (page >= 0 && page < std::ssize(m_pips)) m_pips[page]->ToggleSelected(selected);
}

void UIDialog_FullScreenStorePack::RefreshTimer() const {
    m_timer->Stop();
    const bool isPage = m_currentPageNumber >= 0 && m_currentPageNumber < std::ssize(m_shownItems);
    const auto end = isPage ? m_shownItems[m_currentPageNumber]->GetExpiryTimeIfTimerIsActive() : std::nullopt;
    m_timer->Start(end.value_or(QM::DateTimeHelper::UnixEpochDateTime));
}

void UIDialog_FullScreenStorePack::Turn(int pages) {
    const int page = m_screenScroller->CurrentPage() + pages;
    if (page < 0 || page >= std::ssize(m_pageList)) return;
    m_screenScroller->GoToPage(page);
    PaginationUpdate(page);
}

void UIDialog_FullScreenStorePack::OnDismiss() {
    UIDialog::OnDismiss();
    for (int page = 0; page < std::ssize(m_pageList); ++page) {
        if (page != m_screenScroller->CurrentPage()) ShowPart(m_pageList[page], false);
    }
}

// --- One page

void FullScreenStorePack_ContentPage::Describe(engine::TypeBuilder<FullScreenStorePack_ContentPage>& type) {
    type.Class<engine::Component>("FullScreenStorePack_ContentPage");
    ENGINE_FIELDS(m_titleTextField, m_pageBackgroundArt, m_cardTemplate, m_cardLayoutRoot, m_currencyTemplate,
                  m_currencyLayoutRoot, m_button, m_valueTag);
    type.Operation("OnPurchaseClicked", &FullScreenStorePack_ContentPage::OnPurchaseClicked);
}

void FullScreenStorePack_ContentPage::SetupPage(StoreItemPtr item, DialogInstancePtr parentDialog) {
    m_cachedItem = std::move(item);
    m_parentDialog = std::move(parentDialog);
    m_titleTextField->SetText(m_cachedItem->GetLocalisedDisplayData().name);
    engine::Sprite* const art = m_cachedItem->LoadPromotionalArt(false);
    m_pageBackgroundArt->SetSprite(art);
    m_pageBackgroundArt->SetEnabled(art != nullptr);  // without a picture it would be a white box
    m_valueTag->Setup(*m_cachedItem);
    AddContents();
    ShowPrice(*m_button, m_cachedItem->GetPrimaryCost());
}

void FullScreenStorePack_ContentPage::AddContents() const {
    bool hasCards = false;
    for (const RewardItem& reward : m_cachedItem->RewardItems()) {
        if (!reward.UnitId().empty()) {
            ContentInfoUnit& card = engine::Instantiate(*m_cardTemplate, &m_cardLayoutRoot->sceneObject());
            card.sceneObject().SetActive(true);
            card.sceneObject().SetSiblingIndex(0);
            card.Init(reward.UnitId(), reward.AmountToGive(), ContentInfoUnit::NumberFormat::NumberOnly,
                      ContentInfoWidget::XFormat::JustX, ContentInfoUnit::SubtitleMode::NoSubtitle);
            hasCards = true;
        } else if (!reward.CurrencyType().empty()) {
            ContentInfoCurrency& currency =
                engine::Instantiate(*m_currencyTemplate, &m_currencyLayoutRoot->sceneObject());
            currency.sceneObject().SetActive(true);
            currency.Init(CurrencyHelper::GetCurrencyTypeFromString(reward.CurrencyType()), reward.AmountToGive(),
                          ContentInfoCurrency::NumberFormat::Full, ContentInfoWidget::XFormat::SmallXLow,
                          ContentInfoCurrency::SubtitleMode::CurrencyDescription, true);
        }
    }
    ShowPart(m_cardLayoutRoot, hasCards);
}

void FullScreenStorePack_ContentPage::OnPurchaseClicked() {
    const auto onEnded = [] { Messaging::Dispatch(Messages::OnFullScreenStorePackPurchaseCompleted); };
    const UICostPtr cost = m_cachedItem->GetPrimaryCost();
    ShowPrice(*m_button, cost);
    if (BuyFromDialog(m_parentDialog, *m_cachedItem, cost, {}, onEnded) == PurchaseStart::Started)
        Messaging::Dispatch(Messages::OnFullScreenStorePackPurchaseStarted);
}
