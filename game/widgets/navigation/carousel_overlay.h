#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/canvas/paged_view.h"
#include "engine/objects/object.h"
#include "engine/types/type_info.h"
#include "game/ui/overlays/base_overlay.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/screens/screen_navigator.h"
#include "game/ui/screens/screen_transition.h"
#include "game/ui/screens/show_request.h"
#include "game/ui/scrolling/page_index.h"

// Owns the scroller of the main menu's pages. Who leads when:
//   a drag, a tap on a tab, Show from page to page    the scroller: screen stack, hooks and messages follow it
//   Show or "back" from any other screen to a page    the page: once it is shown, it jumps the scroller to itself
//   a new size of the window                          nobody: at rest the scroller stays on its page by itself
// While it moves taps are blocked, but a drag can catch it.
class CarouselOverlay : public BaseOverlay {
public:
    static void Describe(engine::TypeBuilder<CarouselOverlay>& type);

    void Init();  // once the pages are there; until then movement is ignored

    bool ScreenChangeEnabled() const;  // by tabs and by drags
    void SetScreenChangeEnabled(bool enabled);
    int CurrentPageIndex() const { return m_screenScroller->CurrentPage(); }
    float PagePosition() const { return m_screenScroller->PagePosition(); }  // in between while it moves

    // False for a class that is no page.
    bool GotoScreenOfType(ScreenType carouselScreenType, const ScreenPayload& payload, bool immediate);
    void SkipToIndex(int index);  // without hooks or messages: for a page that was made current in another way

    // --- While a holder lives, the player can't change the page. Show requests still can.
    void SetMainCarouselLock(const engine::Object& monitor);
    void ClearMainCarouselLock(const engine::Object& monitor);
    void ResetCarouselLock();

    void SetToastSuppressed(int screenIndex, bool suppressed);
    void HideUINotification(int screenIndex);

    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnDisabled() override;

private:
    struct Request {
        int page;
        ScreenPayload payload;
    };

    void ProcessMovement();
    bool WaitsForOtherScreens();
    void FollowMovement(int fromPage, int toPage);
    void OnScreenSettled();
    void AbandonTransition();
    void SetBlockInput(bool block);
    void RefreshCarouselLockState();

    engine::Ref<UIScrollPageIndex> m_scrollListIndex;  // CarouselPageTabs, too
    engine::Ref<engine::PagedView> m_screenScroller;

    float m_normalizedPositionLastFrame = 0;
    std::shared_ptr<DrivenScreenTransition> m_activeTransition;
    ScreenType m_transitionSource = nullptr;
    std::optional<Request> m_request;  // that the next transition answers
    std::vector<engine::Ref<const engine::Object>> m_lockMonitors;
    bool m_initialized = false;
    bool m_movementProcessedInThisFrame = false;
    bool m_blockingInput = false;
    bool m_wasMoving = false;
};

// Takes the requests from one page to another, and scrolls the carousel for them.
class CarouselScreenNavigator : public ScreenNavigator {
public:
    PriorityValue Priority() const override { return PriorityValue::Normal; }
    bool HandleTransition(ScreenManager& screenManager, ScreenType sourceScreenType, ScreenType destinationScreenType,
                          StackInteraction stackInteraction, const ScreenPayload& payload) override;
};
