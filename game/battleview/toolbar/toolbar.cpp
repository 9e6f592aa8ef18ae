/*
 * Sets up the clock and buttons of the battle's toolbar, and finds in each update whether enough
 * is usable for the drop-down to work. A change of that answer folds the toolbar in. Both this and
 * a tap go through SetFoldedState, which records the state before it plays the tweeners.
 */
#include "game/battleview/toolbar/toolbar.h"

#include <algorithm>
#include <array>
#include <utility>

#include "game/battleview/hud_parts.h"
#include "game/ui/tweens/tweener.h"
#include "game/ui/tweens/tweener_group.h"

void HUDToolbar::Describe(engine::TypeBuilder<HUDToolbar>& type) {
    type.Class<engine::Component>("HUDToolbar");
    type.Operation("ToggleVisibility", &HUDToolbar::ToggleVisibility);
    ENGINE_FIELDS(m_buttons, m_replayControls, m_matchTimer, m_dropDownIcon, m_dropDownButton);
}

void HUDToolbar::Init() {
    // Nothing below may run after this, as the toolbar's whole object is given up.
    if (MatchConfig().m_isFtueMatch && !MatchConfig().m_useFtueTimer) return engine::Destroy(&sceneObject());
    m_matchTimer->Init();
    for (const auto& button : m_buttons) button->Init(*this);
    SetFoldedState(false, true);
    OnUpdate();
}

void HUDToolbar::OnUpdate() {
    SetToolbarInteractivity(GetActiveControlCount() > 0 && !MatchConfig().m_isFtueMatch);
}

int HUDToolbar::GetActiveControlCount() const {
    // One that the scene keeps out of sight is of no use.
    const auto usable = std::ranges::count_if(
        m_buttons, [](const auto& button) { return button->sceneObject().IsActive() && button->ShouldEnable(); });
    return static_cast<int>(usable) + (m_replayControls && m_replayControls->IsEnabled() ? 1 : 0);
}

void HUDToolbar::SetToolbarInteractivity(bool interactive) {
    // The empty optional equals neither value, so the first call gets through. Later repeats stop
    // here, or each update would fold in a toolbar that the player has opened.
    if (std::exchange(m_toolbarActive, interactive) == interactive) return;
    m_dropDownButton->SetInteractable(interactive);
    m_dropDownIcon->SetEnabled(interactive);
    SetFoldedState(false, false);
}

void HUDToolbar::SetFoldedState(bool foldedOut, bool instant) {
    m_foldedOut = foldedOut;
    PlayAll(std::array{GetComponent<TweenerGroup>()}, foldedOut, instant);
}

void HUDToolbar::ToggleVisibility() {
    if (m_toggled.IsStillTapped()) return;
    m_toggled.Note();
    SetFoldedState(!m_foldedOut, false);
}

float HUDToolbar::FoldDuration() const {
    float longest = 0;
    for (const engine::Ref<Tweener>& tween : GetComponent<TweenerGroup>()->Tweeners) {
        // The tweens count as running side by side: 0.1 + 0.3 and 0.2 + 0.1 give 0.4, not 0.7. An
        // empty group gives 0.
        if (tween) longest = std::max(longest, tween->m_delay + tween->m_duration);
    }
    return longest;
}
