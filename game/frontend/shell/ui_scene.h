#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/canvas/paged_view.h"
#include "engine/objects/component.h"
#include "game/core/messages/listening.h"
#include "game/frontend/pages/page_index.h"
#include "game/meta/store/model/dialogs.h"
#include "game/ui/overlays/simple_canvas_fader.h"

// The root of the scene "FrontEnd_UI": brings the main menu up behind the loading screen, and cleans up after it.
class FrontEndUIScene : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FrontEndUIScene>& type);

    // Each names a page's class and its scene.
    static constexpr std::array<std::string_view, 6> s_scrollingScreenNames{
        "StoreScreen", "DeckScreen", "HomeScreen", "SocialScreen", "QuestsScreen", "EventsScreen"};
    static int GetScreenIndex(std::string_view screenName);  // -1: no page

    static bool IsActive();  // from its start until Exit; whether a player sees what opens there: FrontEndPresence
    // For the next start only: "DeckScreen", or with a screen over it, "EventsScreen+EventDetailsScreen".
    static void SetReturnScreen(const std::string& returnScreenName);

    static void ShowDailyDealDetailsDialog(const StoreItemPtr& item, const UICostPtr& cost);
    static void ShowCometDetailsDialog(const StoreItemPtr& item, const UICostPtr& cost);
    static void ShowPackDetailsDialog(const StoreItemPtr& item, const UICostPtr& cost, bool displayPurchaseUI);
    static void ShowDailyLoginRewards();  // pays the one that is cached

    void UpdateAllNotificationCounters();
    void UpdateNotificationCounter(std::string_view screenName);
    void Exit();

    SimpleCanvasFader* CanvasFader() const { return m_canvasFader.Get(); }
    MainMenuPageIndex* ScrollListIndex() const { return m_scrollListIndex.Get(); }
    std::string_view WaitingFor() const { return m_waitingFor; }  // empty once it is up; nothing here times out

    void OnStarted() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    struct FirstScreens {
        std::string page;
        std::string subScreen;  // may be empty
    };

    engine::Routine LoadScreenManager();
    engine::Routine LoadPages();
    FirstScreens TakeFirstScreens() const;
    void ShowFirstScreens();
    engine::Routine InterruptIfDue();
    engine::Routine StartMusic();
    void OnDeviceSizeChanged() { m_screenScroller->GoToPage(m_screenScroller->CurrentPage(), true); }

    std::string m_defaultScreen = "HomeScreen";
    engine::Ref<MainMenuPageIndex> m_scrollListIndex;
    engine::Ref<engine::PagedView> m_screenScroller;
    engine::Ref<SimpleCanvasFader> m_canvasFader;

    std::string_view m_waitingFor = "its start";
    bool m_fullyInitialised = false;
    bool m_loadingScreenDismissed = false;
    QM::Listening m_listening;
};
