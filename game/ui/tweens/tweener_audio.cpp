/*
 * Compares the tweener's internal time with a start mark at each update and plays the sound once
 * when it is past.
 */
#include "game/ui/tweens/tweener_audio.h"

#include "engine/objects/scene_object.h"
#include "game/audio/playback/audio_controller.h"

void TweenerAudio::Describe(engine::TypeBuilder<TweenerAudio>& type) {
    type.Class<engine::Component>("TweenerAudio");
    ENGINE_FIELDS(m_audioId, m_audioStartAt);
}

void TweenerAudio::OnCreated() {
    m_tweener = GetComponent<Tweener>();
}

void TweenerAudio::OnUpdate() {
    if (!m_tweener || !m_tweener->IsTweening()) {
        m_state = State::Stopped;
    } else if (m_state == State::Stopped || m_tweener->GetInternalTime() <= m_audioStartAt) {
        // A new tween waits at least one update here; falling back to the mark arms the sound
        // again.
        m_state = State::Waiting;
    } else if (m_state == State::Waiting) {
        m_state = State::Playing;
        AudioController::Play(m_audioId);
    }
}
