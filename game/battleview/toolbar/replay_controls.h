/*
 * Declares the component behind the replay's three buttons and the label of its rate. The presses
 * come in through public methods and the update runs beside them, while one state says whether the
 * controls are of use. The toolbar reads nothing from it but IsEnabled, when it decides whether it
 * may be opened.
 */
#pragma once

#include <vector>

#include "engine/base/math.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "game/battleview/hand/card.h"
#include "game/ui/input/buttons/button.h"

// Play, pause and fast forward of a replay, with its rate in words.
class HUDToolbarReplayControls : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDToolbarReplayControls>& type);

    enum class State { Invalid, Hidden, Locked, Enabled };

    void OnPlayPressed();
    void OnPausePressed();
    void OnFastForwardPressed();
    // Hidden and Locked both count as not enabled.
    bool IsEnabled() const { return m_state == State::Enabled; }

    void OnUpdate() override;

private:
    void SetState(State state);
    void RefreshRate();
    void Mark(engine::Image& icon, bool active) const;

    engine::Ref<engine::SceneObject> m_controlsRoot;
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    std::vector<engine::Ref<UIButton_Cor>> m_buttons;
    engine::Ref<engine::TextLabel> m_replayRate;
    engine::Color m_defaultButtonColor;
    engine::Color m_activeButtonColor;
    engine::Ref<engine::Image> m_playButtonImage;
    engine::Ref<engine::Image> m_fastForwardButtonImage;
    engine::Ref<engine::Image> m_pauseButtonImage;
    float m_disabledCanvasAlpha = 0.35f;

    // Invalid is apart from the three real states, so IsEnabled is false until a state has been
    // set.
    State m_state = State::Invalid;
    float m_currentReplayRate = -1;
};
