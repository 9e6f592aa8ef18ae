#pragma once

#include "engine/objects/component.h"
#include "engine/types/type_info.h"
#include "game/audio/playback/audio_id.h"
#include "game/widgets/currency/timers/front_end_timer.h"

// The free chest in the store: ready to be opened, or counting down. Its owner says which.
class FreeCometTile : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FreeCometTile>& type);

    void SetReady();
    void SetWaiting(QM::DateTime tileTimer);
    void OnClicked();

private:
    void ShowLayout();

    engine::Ref<FrontEndTimer> m_timeLeft;
    engine::Ref<engine::SceneObject> m_layoutCometReady, m_countDownTimer;  // one of them is shown
    AudioID m_audioOnClicked;

    bool m_ready = false;
};
