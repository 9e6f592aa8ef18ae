/*
 * Animates the main menu's tabs as the pages scroll and passes counter and toast changes to the
 * right tab. Init gathers each tab's optional parts, and OnLateUpdate turns the scroll position
 * into a closeness per tab that drives its tweens and size. The highlight slides between the first
 * and last tab by the same position.
 */
#include "game/frontend/pages/page_index.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/objects/scene_object.h"

void MainMenuPageIndex::Describe(engine::TypeBuilder<MainMenuPageIndex>& type) {
    type.Class<UIScrollPageIndex>("MainMenuPageIndex");
    ENGINE_FIELDS(m_regularSize, m_highlightedSize, m_highlightedBackground);
}

void MainMenuPageIndex::Init() {
    UIScrollPageIndex::Init();
    // Rebuilt in the order of m_childLayouts, so one index means the same tab in both lists. Parts
    // a tab lacks are null, hence the checks before use.
    m_tabs.clear();
    for (const engine::Ref<engine::LayoutElement>& layout : m_childLayouts) {
        const engine::SceneObject& tab = layout->sceneObject();
        m_tabs.push_back({tab.GetComponent<UINotificationCounter>(), tab.GetComponent<DrivenTweenerGroup>(),
                          tab.GetComponentBelow<AbstractNotificationToast<>>(engine::Inactive::Include)});
    }
}

void MainMenuPageIndex::SetChildNotifyCounter(int screenIndex,
                                              std::optional<UINotificationCounter::NotificationDisplay> display) {
    if (const auto counter = TabAt(screenIndex).counter) counter->SetNotificationCounterDisplay(std::move(display));
}

void MainMenuPageIndex::SetChildToastSuppressedState(int screenIndex, bool suppressed) {
    // Pages say it again whenever the player's data come, and a toast that may be seen shows itself.
    const auto toast = TabAt(screenIndex).toast;
    if (toast && toast->ToastSuppressed() != suppressed) toast->SetToastSuppressed(suppressed);
}

void MainMenuPageIndex::SetHiddenCounter(int hiddenCounterIndex) {
    const int hiddenBefore = std::exchange(m_currentlyHiddenNotifyCounterIndex, hiddenCounterIndex);
    // Stops here for the same index; otherwise the counter just hidden would be shown again below.
    if (hiddenBefore == hiddenCounterIndex) return;
    if (const auto counter = TabAt(hiddenCounterIndex).counter) counter->SetCounterVisible(false);
    if (const auto counter = TabAt(hiddenBefore).counter) counter->SetCounterVisible(true);
}

void MainMenuPageIndex::OnLateUpdate() {
    // Before Init there are no tabs, and MoveHighlight needs at least one layout for front() and
    // back().
    if (m_tabs.empty()) return;
    const float position = m_scrollSnapComponent->PagePosition();
    MoveHighlight(position);

    // Clamped so that a pull past either end keeps the outermost tab at full size; the highlight
    // gets the unclamped position and moves along.
    const float page = std::clamp(position, 0.0f, static_cast<float>(ItemCount() - 1));
    for (int index = 0; index < ItemCount(); ++index) {
        // At position 1.25 tab 1 gets 0.75, tab 2 gets 0.25 and the others 0.
        const float closeness = std::max(0.0f, 1 - std::abs(page - static_cast<float>(index)));
        // An unchanged position gives exactly the same value, so resting tabs cost no tween or
        // transform work.
        if (std::exchange(m_tabs[index].closeness, closeness) == closeness) continue;
        if (m_tabs[index].tweeners) m_tabs[index].tweeners->SetBlend(closeness);
        // Eases the size at both ends: closeness 0.75 becomes about 0.84 and 0.25 about 0.16, so
        // two neighbours still add up to 1.
        const float size = engine::Lerp(m_regularSize, m_highlightedSize, closeness * closeness * (3 - 2 * closeness));
        m_childLayouts[index]->transform().SetLocalScale({size, size, 1});
    }
}

void MainMenuPageIndex::MoveHighlight(float position) {
    if (!m_highlightedBackground) return;
    const float first = m_childLayouts.front()->transform().Position().x;
    const float last = m_childLayouts.back()->transform().Position().x;
    // With five tabs, position 1.25 lies 1.25 / 4 of the way from first to last. The max avoids
    // dividing by zero when there is one tab.
    const float x = first + (last - first) * position / static_cast<float>(std::max(1, ItemCount() - 1));
    const engine::Vec3 place = m_highlightedBackground->transform().Position();
    // Differences within 1e-4 are ignored, so rounding doesn't move the transform each frame.
    if (std::abs(place.x - x) > 1e-4f) m_highlightedBackground->transform().SetPosition({x, place.y, place.z});
}
