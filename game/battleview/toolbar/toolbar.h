/*
 * Declares the toolbar that holds the clock, the buttons and the replay controls, and keeps
 * whether it is folded out. Init comes first; from then on the updates decide whether it can be
 * opened, and taps fold it.
 */
#pragma once

#include <optional>
#include <vector>

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/tap_series.h"
#include "engine/objects/component.h"
#include "game/battleview/toolbar/buttons.h"
#include "game/battleview/toolbar/replay_controls.h"
#include "game/battleview/toolbar/timer.h"

// The clock, and the buttons that fold out below it. It can be opened while any of them is of use.
class HUDToolbar : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDToolbar>& type);

    void Init();
    void SetFoldedState(bool foldedOut, bool instant);
    void ToggleVisibility();
    bool IsFoldedOut() const { return m_foldedOut; }
    float FoldDuration() const;
    // The replay controls add at most one, however many buttons they have.
    int GetActiveControlCount() const;
    void SetToolbarInteractivity(bool interactive);

    void OnUpdate() override;

private:
    std::vector<engine::Ref<HUDToolbarButton>> m_buttons;
    engine::Ref<HUDToolbarReplayControls> m_replayControls;
    engine::Ref<HUDTimer> m_matchTimer;
    engine::Ref<engine::Image> m_dropDownIcon;
    engine::Ref<engine::Button> m_dropDownButton;

    bool m_foldedOut = false;
    engine::TapMoment m_toggled;
    // Empty until interactivity is first set, so that either value then counts as a change.
    std::optional<bool> m_toolbarActive;
};
