#pragma once

#include <string>
#include <vector>

#include "engine/shown/motion/timeline.h"
#include "game/audio/playback/audio_id.h"

struct SoundTimelineBehaviour {
    static void Describe(engine::TypeBuilder<SoundTimelineBehaviour>& type);

    AudioID m_audioID;
    float m_volumeModifier = 1;
};

struct SoundObjectBehaviour : SoundTimelineBehaviour {
    static void Describe(engine::TypeBuilder<SoundObjectBehaviour>& type);

    bool m_attachToTransform = false;
};

struct SoundObjectClip : engine::TimelineClip {
    static void Describe(engine::TypeBuilder<SoundObjectClip>& type);
    const std::string& DisplayName() const { return behaviour.m_audioID; }

    SoundObjectBehaviour behaviour;  // "template"
    std::string audioObjectParent;   // one of the player's references; empty: the sound has no position
};

// Each clip plays its sound once in a run of the timeline, and leaves it to end by itself.
class SoundObjectTrack : public engine::TimelineTrack {
public:
    static void Describe(engine::TypeBuilder<SoundObjectTrack>& type);

    double End() const override { return engine::LastEnd(m_clips); }
    void OnRunStarted(const engine::TimelineStep& step) const override;
    void Play(const engine::TimelineStep& step) const override;

private:
    std::vector<SoundObjectClip> m_clips;
};

struct SoundTimelineClip : engine::TimelineClip {
    static void Describe(engine::TypeBuilder<SoundTimelineClip>& type);
    const std::string& DisplayName() const { return behaviour.m_audioID; }

    SoundTimelineBehaviour behaviour;  // "template"
};

// Its clips play one after the other on one sound object that follows the track's transform. Where two overlap, they
// are heard by their weights.
class SoundTimelineTrack : public engine::TimelineTrack {
public:
    static void Describe(engine::TypeBuilder<SoundTimelineTrack>& type);

    const engine::TypeInfo* TargetType() const override { return &engine::TypeInfo::Of<engine::Transform>(); }
    double End() const override { return engine::LastEnd(m_clips); }
    void OnRunStarted(const engine::TimelineStep& step) const override;
    void OnRunStopped(const engine::TimelineStep& step) const override { OnRunStarted(step); }
    void Play(const engine::TimelineStep& step) const override;

private:
    std::vector<SoundTimelineClip> m_clips;
};
