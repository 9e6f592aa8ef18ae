#pragma once

#include "engine/sound/audio_source.h"

// Offers its object, mostly a camera, as the place from which the game is heard. The highest priority wins, and each
// may be taken once: the front end has 5, the battle 10, the results 20.
class AudioListenerAssistant : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AudioListenerAssistant>& type);

    int Priority() const { return m_priority; }
    void SetPriority(int priority) { m_priority = priority; }
    engine::AudioListener* AudioListener() const;
    engine::AudioListener& AddAudioListener();  // unless there is one

    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    int m_priority = 0;
    bool m_waitingOnAudioDirector = false;
};
