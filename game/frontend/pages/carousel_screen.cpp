/*
 * Keeps the main menu's pages in one registry, places each beside its neighbours as the carousel
 * scrolls, and locks or unlocks them. A page enters the registry under its screen index when
 * created, and the static lookups search there. Lock state is worked out on creation and again
 * when the player levels up, the player's data are refreshed or a tutorial set completes. The
 * shared overlay, fetched by the first page that can get it, supplies the scroll position and
 * holds the toast state of the tabs.
 */
#include "game/frontend/pages/carousel_screen.h"

#include <map>
#include <utility>

#include "engine/base/process_state.h"
#include "engine/objects/scene_object.h"
#include "game/core/text/text.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"
#include "game/player/ui/levels/upgrade_dialog.h"
#include "game/tutorial/model/tutorial_messages.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/overlays/overlay_manager.h"
#include "game/widgets/navigation/locked_carousel_screens.h"
#include "game/widgets/widget_surroundings.h"

namespace {

// One instance for the process, also handed out as CarouselPages so that code knowing only that
// interface can find pages.
struct PageRegistry : CarouselPages {
    BaseScreen* GetScreen(int index) const override { return CorvaneCarouselScreen::GetScreen(index); }
    int GetIndex(ScreenType exactType) const override { return CorvaneCarouselScreen::GetIndex(exactType); }
    CarouselOverlay* SharedOverlay() const override { return overlay.Get(); }

    std::map<int, engine::Ref<CorvaneCarouselScreen>> pages;
    engine::Ref<CarouselOverlay> overlay;
};

PageRegistry& Registry() {
    return engine::ProcessState<PageRegistry>();
}

// Searches in ascending screen index and returns the first match. Null references are skipped, and
// -1 means no page matched.
template <class Predicate>
int IndexOfPage(Predicate matches) {
    for (const auto& [index, page] : Registry().pages) {
        if (page && matches(*page)) return index;
    }
    return -1;
}

}  // namespace

void CorvaneCarouselScreen::Describe(engine::TypeBuilder<CorvaneCarouselScreen>& type) {
    type.Class<BaseScreen>("CorvaneCarouselScreen");
    ENGINE_FIELDS(m_screenIndex, m_lockedOverlay);
}

// --- All pages

CorvaneCarouselScreen* CorvaneCarouselScreen::GetScreen(int index) {
    const auto found = Registry().pages.find(index);
    return found == Registry().pages.end() ? nullptr : found->second.Get();
}

CorvaneCarouselScreen* CorvaneCarouselScreen::GetScreen(std::string_view screenName) {
    // An unknown name gives index -1, which the lookup by index turns into null as long as no page
    // is registered under -1.
    return GetScreen(IndexOfPage([&](const CorvaneCarouselScreen& page) { return page.Name() == screenName; }));
}

int CorvaneCarouselScreen::GetIndex(const CorvaneCarouselScreen* screen) {
    return IndexOfPage([&](const CorvaneCarouselScreen& page) { return &page == screen; });
}

int CorvaneCarouselScreen::GetIndex(ScreenType exactType) {
    // Compares type identity, so a page of a derived type doesn't match its base type.
    return IndexOfPage([&](const CorvaneCarouselScreen& page) { return &page.Type() == exactType; });
}

CarouselOverlay* CorvaneCarouselScreen::SharedOverlay() {
    return Registry().SharedOverlay();
}

// --- Its life

void CorvaneCarouselScreen::OnCreated() {
    BaseScreen::OnCreated();
    // Must come before SetScreenLockState, which passes the toast state to the overlay; without an
    // overlay that state is dropped.
    if (!SharedOverlay() && OverlayManager::Instance())
        Registry().overlay = OverlayManager::Instance()->GetOverlay<CarouselOverlay>();
    m_graphicRaycaster = sceneObject().GetComponentAbove<engine::CanvasRaycaster>();
    SetScreenLockState();
    // A page created later with the same index replaces the earlier one.
    Registry().pages[m_screenIndex] = this;
    CarouselPages::Set(&Registry());
    m_listening.To(Messages::OnPlayerLeveledUp, this, &CorvaneCarouselScreen::SetScreenLockState);
    m_listening.To(Messages::OnPlayerDataRefreshed, this, &CorvaneCarouselScreen::SetScreenLockState);
    m_listening.To(Messages::OnTutorialSetComplete, this, &CorvaneCarouselScreen::OnTutorialSetComplete);
}

void CorvaneCarouselScreen::OnDestroyed() {
    // The registry entry isn't erased here, which is why loops over the pages test each reference
    // before use.
    m_listening.Stop();
}

void CorvaneCarouselScreen::OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnShowStarted(payload, stackInteraction);
    if (CarouselOverlay* const carousel = SharedOverlay()) {
        const int index = GetIndex(this);
        // Skips only when the carousel is on another page, as when this one was opened directly
        // and not by scrolling.
        if (index >= 0 && index != carousel->CurrentPageIndex()) carousel->SkipToIndex(index);
        carousel->HideUINotification(m_screenIndex);
        carousel->ResetCarouselLock();
    }
    // Activates the neighbours as well as this page, so that they can be seen beside it during a
    // scroll.
    for (const auto& [index, page] : Registry().pages) {
        if (page) page->sceneObject().SetActive(true);
    }
}

void CorvaneCarouselScreen::OnShowCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnShowCompleted(payload, stackInteraction);
    Messaging::Dispatch(Messages::OnFECarouselBecomesSettled, std::string(Name()));
}

// After the scroller has moved, or the page would trail it by a frame.
void CorvaneCarouselScreen::OnLateUpdate() {
    FollowCarousel();
}

// Counted in pages, since the carousel's own slots learn late of a new window, and behind a full screen never: the
// neighbours would show in what the window has grown by.
void CorvaneCarouselScreen::FollowCarousel() {
    engine::RectTransform* const own = engine::RectTransform::Of(sceneObject());
    if (!own || !SharedOverlay()) return;
    // Page 2 at carousel position 1.5 is half a page away; with a width of 1000 it sits at x =
    // 500, and at 0 once the position reaches 2.
    const float pagesAway = static_cast<float>(m_screenIndex) - SharedOverlay()->PagePosition();
    own->SetAnchoredPosition({pagesAway * own->GetRect().width, 0});
}

void CorvaneCarouselScreen::GoBack() {
    // Back leads to home from whichever page is showing, but does nothing while a dialog is
    // active.
    if (m_screenManager && !UIDialogManager::Instance()->IsDialogActive()) m_screenManager->Show("HomeScreen");
}

// --- Locks

void CorvaneCarouselScreen::SetScreenLockState() {
    // The order decides which lock wins: version first, then tutorial, then level. A page under
    // the tutorial lock never reaches the level check, so finishing the needed tutorial opens it
    // at any level.
    const std::string page(Type().ShortName());
    if (LockedCarouselScreens::IsScreenVersionLocked(page))
        return DisableScreen(QM::Text::Get("STR_LOCKED_VERSION"), "");
    if (LockedCarouselScreens::IsLockedDuringFTUE(page))
        return LockedCarouselScreens::ShouldUnlockFromFTUEProgression(page) ? EnableScreen() : LockForTutorial();
    const int unlockLevel = LockedCarouselScreens::GetUnlockLevel(page);
    // Reaching the unlock level is enough: with an unlock level of 3, level 3 opens the page and
    // level 2 doesn't.
    if (PlayerManager::Player().Level() >= unlockLevel) return EnableScreen();
    LockBelowLevel(unlockLevel);
}

void CorvaneCarouselScreen::LockForTutorial() {
    using QM::Text;
    const std::string_view page = Type().ShortName();
    // Quests and store show their own name as title with the reason below; other pages put the
    // reason in the title and leave the body empty.
    if (page == "QuestsScreen")
        return DisableScreen(Text::Get("STR_NAV_QUESTS"), Text::Get("STR_LOCKED_FTUE_COMPLETE"));
    if (page == "StoreScreen") return DisableScreen(Text::Get("STR_NAV_SHOP"), Text::Get("STR_LOCKED_FTUE_COMPLETE"));
    DisableScreen(Text::Get("STR_LOCKED_FTUE"), "");
}

void CorvaneCarouselScreen::LockBelowLevel(int unlockLevel) {
    using QM::Text;
    const std::string_view page = Type().ShortName();
    if (page == "EventsScreen") return DisableScreen(Text::Get("STR_NAV_EVENTS"), Text::Get("STR_LOCKED_FTUE_LEVEL_3"));
    if (page == "SocialScreen") return DisableScreen(Text::Get("STR_NAV_SOCIAL"), Text::Get("STR_LOCKED_FTUE_LEVEL_2"));
    // Only this general text has the level filled in; the two pages above use fixed texts.
    DisableScreen(Text::GetFormatted("STR_LOCKED_PROGRESSION", unlockLevel), "");
}

void CorvaneCarouselScreen::OnTutorialSetComplete(const TutorialSet* /*set*/) {
    const std::string page(Type().ShortName());
    // Other pages are left alone, since a finished tutorial set changes nothing in their version
    // or level checks.
    if (LockedCarouselScreens::IsLockedDuringFTUE(page) && LockedCarouselScreens::ShouldUnlockFromFTUEProgression(page))
        SetScreenLockState();
}

void CorvaneCarouselScreen::DisableScreen(const std::string& titleText, const std::string& bodyText) {
    // Without the raycaster the page's canvas takes no touches while it is locked.
    if (m_graphicRaycaster) m_graphicRaycaster->SetEnabled(false);
    if (m_lockedOverlay) {
        m_lockedOverlay->Init(titleText, bodyText);
        m_lockedOverlay->ToggleScreenOverlay(true);
    }
    SetToastSuppressed(true);
    // The overlay's texts are renewed on each call, but the message goes out only when the state
    // changes: two calls in a row send it once.
    if (!std::exchange(m_isDisabled, true)) Messaging::Dispatch(Messages::OnCarouselScreenDisabled, Name(), true);
}

void CorvaneCarouselScreen::EnableScreen() {
    if (m_graphicRaycaster && m_lockedOverlay) {
        m_graphicRaycaster->SetEnabled(true);
        m_lockedOverlay->ToggleScreenOverlay(false);
        SetToastSuppressed(false);
    }
    if (std::exchange(m_isDisabled, false)) Messaging::Dispatch(Messages::OnCarouselScreenDisabled, Name(), false);
}

void CorvaneCarouselScreen::SetToastSuppressed(bool suppressed) const {
    // Stored by screen index on the shared overlay, since the toast belongs to the tab and not to
    // the page.
    if (SharedOverlay()) SharedOverlay()->SetToastSuppressed(m_screenIndex, suppressed);
}
