#pragma once

#include <optional>
#include <vector>

#include "engine/canvas/image.h"
#include "game/ui/scrolling/page_index.h"
#include "game/ui/tooltips/notification_toast.h"
#include "game/ui/tweens/driven.h"
#include "game/widgets/display/bars/notification_counter.h"
#include "game/widgets/widget_surroundings.h"

// The tabs below the pages, each with a counter and perhaps a toast. A highlight slides along with the carousel, and
// the tab above it grows. An index that is no page's is ignored.
class MainMenuPageIndex : public UIScrollPageIndex, public CarouselPageTabs {
public:
    static void Describe(engine::TypeBuilder<MainMenuPageIndex>& type);

    void Init() override;

    void SetChildNotifyCounter(int screenIndex, std::optional<UINotificationCounter::NotificationDisplay> display);
    void SetChildToastSuppressedState(int screenIndex, bool suppressed) override;
    void SetHiddenCounter(int hiddenCounterIndex) override;  // and shows the one that was hidden

    void OnLateUpdate() override;

private:
    struct Tab {
        engine::Ref<UINotificationCounter> counter;
        engine::Ref<DrivenTweenerGroup> tweeners;
        engine::Ref<AbstractNotificationToast<>> toast;
        float closeness = -1;  // as it is drawn
    };

    Tab TabAt(int index) const { return index >= 0 && index < std::ssize(m_tabs) ? m_tabs[index] : Tab(); }
    void MoveHighlight(float position);

    float m_regularSize = 0.82f;
    float m_highlightedSize = 1;
    engine::Ref<engine::Image> m_highlightedBackground;

    std::vector<Tab> m_tabs;
    int m_currentlyHiddenNotifyCounterIndex = -1;
};
