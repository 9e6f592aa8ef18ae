#pragma once

#include <string>
#include <vector>

#include "engine/canvas/rect_transform.h"
#include "engine/objects/component.h"
#include "engine/types/type_info.h"
#include "game/ui/overlays/locked_screen_overlay.h"
#include "game/ui/screens/base_screen.h"
#include "game/ui/screens/show_request.h"
#include "game/ui/scrolling/page_index.h"
#include "game/widgets/controls/web_view.h"
#include "game/widgets/navigation/carousel_overlay.h"
#include "game/widgets/widget_surroundings.h"

// A page of the widget gallery. It keeps to its slot, and fetches the carousel when it is shown, as the menu's do.
class WidgetPage : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<WidgetPage>& type);

    int Index() const { return m_screenIndex; }
    const ScreenPayload& LastPayload() const { return m_lastPayload; }
    void Lock();

    void GoBack() override;
    void OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnLateUpdate() override;

private:
    int m_screenIndex = 0;
    engine::Ref<engine::RectTransform> m_body;
    engine::Ref<LockedScreenOverlay> m_lockedOverlay;
    engine::Ref<engine::RectTransform> m_slot;
    ScreenPayload m_lastPayload;
};

// Screens are known by their class: "WidgetPage0" and so on.
template <int index>
class WidgetPageAt : public WidgetPage {
public:
    static void Describe(engine::TypeBuilder<WidgetPageAt>& type) {
        type.template Class<WidgetPage>("WidgetPage" + std::to_string(index));
    }
};

// A screen that is no page, with a web page on it.
class WidgetWebScreen : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<WidgetWebScreen>& type);

    void OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnHideCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) override;

private:
    engine::Ref<CorvaneWebView> m_webView;
};

// The small effects and fitters, each in a cell of its own.
class WidgetEffectsScreen : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<WidgetEffectsScreen>& type) {
        type.Class<BaseScreen>("WidgetEffectsScreen");
    }
};

// Lights the tab of the page that the carousel is at.
class WidgetPageTabs : public UIScrollPageIndex, public CarouselPageTabs {
public:
    static void Describe(engine::TypeBuilder<WidgetPageTabs>& type);

    void SetChildToastSuppressedState(int /*screenIndex*/, bool /*suppressed*/) override {}  // they have no toasts
    void SetHiddenCounter(int screenIndex) override;

    void OnLateUpdate() override;
};

// Stands in for the main menu: it has the pages, sets the server's clock and fills the purse.
class WidgetGallery : public engine::Component, public CarouselPages {
public:
    static void Describe(engine::TypeBuilder<WidgetGallery>& type);

    static constexpr int c_homePage = 2;

    BaseScreen* GetScreen(int index) const override;
    int GetIndex(ScreenType exactType) const override;
    CarouselOverlay* SharedOverlay() const override { return m_carousel.Get(); }

    void OnCreated() override;
    void OnStarted() override;
    void OnDestroyed() override { CarouselPages::Set(nullptr); }

private:
    std::vector<engine::Ref<WidgetPage>> m_pages;
    engine::Ref<CarouselOverlay> m_carousel;
    engine::Ref<WidgetPageTabs> m_tabs;
};
