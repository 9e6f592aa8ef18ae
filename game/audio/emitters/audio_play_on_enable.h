#pragma once

#include "engine/objects/component.h"
#include "game/audio/playback/audio_id.h"
#include "game/audio/playback/audio_reference.h"

// One sound each time its object is enabled, in the first frame after the delay.
class AudioPlayOnEnable : public engine::Component, public IAttachableAudio {
public:
    enum class PlayType { OnTransform, AtPosition, OnCoreController };  // the last: without a position
    friend const engine::EnumTable& EnumTableOf(PlayType);

    static void Describe(engine::TypeBuilder<AudioPlayOnEnable>& type);

    AudioReference* GetAudioReference() override { return &m_sound; }
    void Reset();  // it plays once more
    bool IsLooping() const { return m_sound.IsLooping(); }

    void OnCreated() override { m_sound.FadeOutLength = fadeOutLength; }
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDestroyed() override;

    AudioID audioID;
    float volume = 1;
    float delay = 0;
    int playCount = 0;  // how many enablings play; 0: all
    float fadeOutLength = 0.2f;
    PlayType playType = PlayType::OnTransform;

    float timer = 0;
    bool audioPlayed = false;
    int counter = 0;

private:
    AudioReference m_sound;
};
