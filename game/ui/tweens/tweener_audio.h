#pragma once

#include <string>

#include "game/audio/playback/audio_id.h"
#include "game/ui/tweens/tweener.h"

// Plays a sound each time the tweener beside it passes a point of its time line.
class TweenerAudio : public engine::Component {
public:
    enum class State { Waiting, Playing, Stopped };

    static void Describe(engine::TypeBuilder<TweenerAudio>& type);

    void OnCreated() override;
    void OnUpdate() override;

private:
    AudioID m_audioId;
    float m_audioStartAt = 0;  // seconds

    engine::Ref<Tweener> m_tweener;
    State m_state = State::Stopped;
};
