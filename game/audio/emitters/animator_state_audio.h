#pragma once

#include <string>
#include <vector>

#include "engine/shown/motion/animator.h"
#include "engine/shown/motion/curve.h"
#include "engine/shown/motion/state_behaviour.h"
#include "game/audio/playback/audio_id.h"
#include "game/audio/playback/audio_reference.h"

// Plays and stops entries of the model's resolver as the state is entered and left.
class AnimAudioArrayStateBehaviour : public engine::StateBehaviour {
public:
    // Only the four single ones act.
    enum class Type { None = 0, PlayOnEnter = 1, StopOnEnter = 2, PlayOnExit = 4, StopOnExit = 8, All = -1 };
    friend const engine::EnumTable& EnumTableOf(Type);

    struct Entry {
        static void Describe(engine::TypeBuilder<Entry>& type);

        AnimAudioArrayStateBehaviour::Type Type = AnimAudioArrayStateBehaviour::Type::None;
        std::string EntryID;
    };

    static void Describe(engine::TypeBuilder<AnimAudioArrayStateBehaviour>& type);
    const std::vector<Entry>& Entries() const { return m_entries; }

    void OnStateEntered(engine::Animator& animator, const engine::AnimatorStateInfo&, int) override;
    void OnStateLeft(engine::Animator& animator, const engine::AnimatorStateInfo&, int) override;

private:
    void Act(const engine::Animator& animator, Type stop, Type play) const;

    std::vector<Entry> m_entries;
};

// One sound for as long as the state lasts.
class AnimatorStateOnEnterAudio : public engine::StateBehaviour, public IAttachableAudio {
public:
    static void Describe(engine::TypeBuilder<AnimatorStateOnEnterAudio>& type);
    AudioReference* GetAudioReference() override { return &m_sound; }

    void OnCreated() override { m_sound.FadeOutLength = m_fadeOutTimeOnExit; }
    void OnStateEntered(engine::Animator& animator, const engine::AnimatorStateInfo&, int) override;
    void OnStateLeft(engine::Animator&, const engine::AnimatorStateInfo&, int) override { StopAudio(); }

private:
    AudioID m_audioOnEnter;
    bool m_useAnimatorTransform = true;
    float m_fadeOutTimeOnExit = 0.5f;

    AudioReference m_sound;
};

// A sound whose volume follows a number along a curve.
class AudioObjectVolumeOverTimeData : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<AudioObjectVolumeOverTimeData>& type);

    AudioReference PlayAudio(float timeParam, engine::Transform& t) const;
    float GetVolume(float timeParam) const { return m_volumeOverTimeCurve.Evaluate(timeParam); }
    float FadeOutTimeOnExit() const { return m_fadeOutTimeOnExit; }

private:
    AudioID m_audioID;
    bool m_useAnimatorTransform = true;
    float m_fadeOutTimeOnExit = 0.5f;
    engine::Curve m_volumeOverTimeCurve = engine::Curve::EaseInOut(0, 0, 1, 1);
};

// Several such sounds for as long as the state lasts, following a parameter of the animator.
class AnimatorStateBlendAudio : public engine::StateBehaviour {
public:
    static void Describe(engine::TypeBuilder<AnimatorStateBlendAudio>& type);

    void OnStateEntered(engine::Animator& animator, const engine::AnimatorStateInfo&, int) override;
    void OnStateUpdate(engine::Animator& animator, const engine::AnimatorStateInfo&, int) override;
    void OnStateLeft(engine::Animator&, const engine::AnimatorStateInfo&, int) override { StopSounds(); }

private:
    void StopSounds();

    std::string m_blendParameter;
    std::vector<engine::Ref<AudioObjectVolumeOverTimeData>> m_blendStateAudioData;

    std::vector<AudioReference> m_audioReferences;  // one for each of them
};

// Both look at the first layer, and during a transition at the state that is entered.
struct AnimatorExtensionMethods {
    static bool IsCurrentAnimation(const engine::Animator& animator, engine::NameHash tag);
    static bool AnimationComplete(const engine::Animator& animator, engine::NameHash tag);
};
