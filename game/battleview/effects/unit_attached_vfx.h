#pragma once

#include "engine/objects/component.h"
#include "game/audio/playback/audio_id.h"
#include "game/audio/playback/audio_reference.h"

class LockstepEntity;

// An effect that lies in the model of a unit or spell and is switched on and off there, with one sound.
class UnitAttachedVFX : public engine::Component, public IAttachableAudio {
public:
    static void Describe(engine::TypeBuilder<UnitAttachedVFX>& type);

    virtual void Init();  // by its owner, before the first use
    void Play();          // after its delay
    void Hide();
    virtual void Reset() {}   // before a staged effect plays it again
    virtual void Sample() {}  // shows its first pose
    virtual bool IsPlaying() const;

    float Delay() const { return m_delay; }
    LockstepEntity* GetParentEntity();  // none outside any
    AudioReference* GetAudioReference() override { return &m_audioReference; }

    void OnDisabled() override { StopAudioOnDisable(); }

protected:
    virtual void Internal_Play();
    virtual void Internal_Hide() { StopAudio(); }

private:
    engine::Routine PlayAfterDelay();

    float m_delay = 0;  // seconds
    AudioID m_fxAudio;
    bool m_attachAudioToTransform = false;
    float m_audioFadeOnHide = 1;  // seconds

    engine::Ref<LockstepEntity> m_entity;
    AudioReference m_audioReference;
    engine::RoutineHandle m_delayedPlay;
};
