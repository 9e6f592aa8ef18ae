/*
 * Runs a carousel of pages in place of the main menu. WidgetGallery registers itself as the source
 * of pages in OnCreated, then readies tabs and carousel in OnStarted and shows the home page. A
 * page that is shown brings the carousel to its own index, and follows its slot on late updates,
 * while the tabs blend with the scroll position. A page's index must therefore match its place in
 * m_pages.
 */
#include "game/client/gallery/widgets/pages.h"

#include <cmath>
#include <cstdint>
#include <utility>

#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"
#include "game/core/messages/messaging.h"
#include "game/core/text/date_time_helper.h"
#include "game/core/text/text.h"
#include "game/online/requests/server_time.h"
#include "game/player/model/player_manager.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/tweens/driven.h"
#include "game/widgets/display/bars/notification_counter.h"
#include "game/widgets/navigation/carousel_parts.h"

void WidgetPage::Describe(engine::TypeBuilder<WidgetPage>& type) {
    type.Class<BaseScreen>("WidgetPage");
    ENGINE_FIELDS(m_screenIndex, m_body, m_lockedOverlay);
}

void WidgetPage::Lock() {
    m_lockedOverlay->Init(QM::Text::Get("STR_GALLERY_LOCKED"), QM::Text::Get("STR_WIDGETS_LOCKED"));
    m_lockedOverlay->ToggleScreenOverlay(true);
    Messaging::Dispatch(Messages::OnCarouselScreenDisabled, Name(), true);
}

void WidgetPage::GoBack() {
    m_screenManager->Show<WidgetPageAt<WidgetGallery::c_homePage>>();
}

void WidgetPage::OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnShowStarted(payload, stackInteraction);
    m_lastPayload = payload;
    const CarouselPages& pages = CarouselPages::Get();
    CarouselOverlay* const carousel = pages.SharedOverlay();
    // Without a shared carousel the page is shown by itself, and the rest does not apply.
    if (!carousel) return;
    if (carousel->CurrentPageIndex() != m_screenIndex) carousel->SkipToIndex(m_screenIndex);
    carousel->HideUINotification(m_screenIndex);
    carousel->ResetCarouselLock();
    // GetScreen gives null past the last page, which ends the loop. The other pages are switched
    // on too, not just this one.
    for (int index = 0; pages.GetScreen(index); ++index) pages.GetScreen(index)->sceneObject().SetActive(true);
}

void WidgetPage::OnLateUpdate() {
    // Asks again on each late update until the slot is there, then keeps it.
    if (!m_slot) m_slot = CarouselTarget::GetMapping(m_screenIndex);
    if (m_slot) m_body->SetPosition(m_slot->Position());
}

void WidgetWebScreen::Describe(engine::TypeBuilder<WidgetWebScreen>& type) {
    type.Class<BaseScreen>("WidgetWebScreen");
    ENGINE_FIELDS(m_webView);
}

void WidgetWebScreen::OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnShowStarted(payload, stackInteraction);
    m_webView->Load(std::string(services::c_localFileAddress) + "latest");
}

void WidgetWebScreen::OnHideCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnHideCompleted(payload, stackInteraction);
    // Waits until the screen is fully hidden, so that the web page stays in view on the way out.
    // The next show loads it anew.
    m_webView->Unload();
}

void WidgetPageTabs::Describe(engine::TypeBuilder<WidgetPageTabs>& type) {
    type.Class<UIScrollPageIndex>("WidgetPageTabs");
}

void WidgetPageTabs::SetHiddenCounter(int screenIndex) {
    for (int page = 0; page < std::ssize(m_usableChildren); ++page) {
        // An index that matches no page, such as -1, leaves all the counters visible.
        m_usableChildren[page]->GetComponent<UINotificationCounter>()->SetCounterVisible(page != screenIndex);
    }
}

void WidgetPageTabs::OnLateUpdate() {
    for (int page = 0; page < ItemCount(); ++page) {
        const float distance = std::abs(m_scrollSnapComponent->PagePosition() - static_cast<float>(page));
        // At position 1.25, tab 1 gets 0.75 and tab 2 gets 0.25, so the light passes from one to
        // the other during a swipe.
        m_usableChildren[page]->GetComponent<DrivenTweenerGroup>()->SetBlend(1 - distance);
    }
}

void WidgetGallery::Describe(engine::TypeBuilder<WidgetGallery>& type) {
    type.Class<engine::Component>("WidgetGallery");
    ENGINE_FIELDS(m_pages, m_carousel, m_tabs);
}

BaseScreen* WidgetGallery::GetScreen(int index) const {
    return index >= 0 && index < std::ssize(m_pages) ? m_pages[index].Get() : nullptr;
}

int WidgetGallery::GetIndex(ScreenType exactType) const {
    for (const engine::Ref<WidgetPage>& page : m_pages) {
        // Compares exact types: asking for the base class WidgetPage does not find a page of a
        // derived class.
        if (page && &page->Type() == exactType) return page->Index();
    }
    return -1;
}

void WidgetGallery::OnCreated() {
    CarouselPages::Set(this);
    // Set here, before OnStarted, because ProgressDemo starts no timers without a valid server
    // time.
    ServerTime::SetServerTime(
        static_cast<std::int64_t>(QM::DateTimeHelper::ToUnixTime_Milliseconds(engine::Clock::UtcNow())));
    ServerTime::SetClientOffset(0);
    PlayerManager::Player().UpdateCurrencies({.softCurrency = 1500, .shardRare = 100});  // for some of the prices
}

void WidgetGallery::OnStarted() {
    m_tabs->Init();
    int waiting = 12;
    for (auto* counter : m_tabs->sceneObject().GetComponentsBelow<UINotificationCounter>()) {
        // The first counter gets 12, the second 3 and those after it 0.
        counter->SetNotificationCounterDisplay(std::exchange(waiting, waiting / 4));
    }
    m_pages.back()->Lock();
    m_carousel->Init();
    // The page's own type is passed, as the list knows it only as a WidgetPage. The list must
    // reach as far as c_homePage, so it needs three pages or more.
    ScreenManager::Instance()->Show(&m_pages[c_homePage]->Type(), {}, StackInteraction::Reset);
}
