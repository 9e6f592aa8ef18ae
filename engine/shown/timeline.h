#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"
#include "engine/shown/animation_clip.h"

namespace engine {

class TimelinePlayer;
class TimelineTrack;

// Something that a track drives while the timeline plays: the player binds it to an object of the scene.
struct TimelineOutput {
    std::string streamName;
    const TypeInfo* targetType = nullptr;  // what it accepts; none: not said
    TimelineTrack* source = nullptr;
};

// One step of a playing timeline: from just after `from` up to `to`, in seconds. The first step is from -1.
struct TimelineStep {
    TimelinePlayer& player;
    Object* bound;  // what the track drives, or none
    double from;
    double to;

    bool Passes(double time) const { return time > from && time <= to; }
};

// A part of a track's time.
struct TimelineClip {
    double start = 0;
    double duration = 1;
    double End() const { return start + duration; }
    bool Contains(double time) const { return time >= start && time < End(); }
    static void Describe(TypeBuilder<TimelineClip>& type);
};

using TimelineTracks = std::vector<std::shared_ptr<TimelineTrack>>;

// In content: a list of tracks, each with its "class" and its "name".
template <>
struct FieldKind<TimelineTracks> : PlainField<TimelineTracks> {
    static void Load(const ContentNode& node, TimelineTracks& tracks, Loading& loading);
};

// What a timeline shows side by side. A track has no state of its own: many players may play it at once.
class TimelineTrack : public Asset {
public:
    static void Describe(TypeBuilder<TimelineTrack>& type);

    bool IsMuted() const { return m_muted; }
    void SetMuted(bool muted) { m_muted = muted; }

    virtual const TimelineTracks& Children() const;  // of a group
    virtual std::vector<TimelineOutput> Outputs();   // one, with the track's name
    virtual const TypeInfo* TargetType() const { return nullptr; }
    virtual double End() const { return 0; }  // of its last clip
    virtual void Play(const TimelineStep& step) const = 0;

private:
    bool m_muted = false;
};

class TimelineGroup : public TimelineTrack {
public:
    static void Describe(TypeBuilder<TimelineGroup>& type);
    const TimelineTracks& Children() const override { return m_tracks; }
    std::vector<TimelineOutput> Outputs() override { return {}; }
    void Play(const TimelineStep&) const override {}

private:
    TimelineTracks m_tracks;
};

// Its object is active during its clips and at no other time.
class ActivationTrack : public TimelineTrack {
public:
    static void Describe(TypeBuilder<ActivationTrack>& type);
    const TypeInfo* TargetType() const override;
    double End() const override;
    void Play(const TimelineStep& step) const override;

private:
    std::vector<TimelineClip> m_clips;
};

struct TimelineAnimation : TimelineClip {
    Ref<AnimationClip> clip;
    float speed = 1;
    static void Describe(TypeBuilder<TimelineAnimation>& type);
};

// Plays clips on the object of its animator.
class AnimationTrack : public TimelineTrack {
public:
    static void Describe(TypeBuilder<AnimationTrack>& type);
    const TypeInfo* TargetType() const override;
    double End() const override;
    void Play(const TimelineStep& step) const override;

private:
    std::vector<TimelineAnimation> m_clips;
};

class Timeline : public Asset {
public:
    static void Describe(TypeBuilder<Timeline>& type);

    const TimelineTracks& RootTracks() const { return m_tracks; }
    std::vector<TimelineTrack*> OutputTracks() const;  // every one that drives something, in order, groups opened
    std::vector<TimelineOutput> Outputs() const;
    double Duration() const;  // as told, or until the last clip ends

private:
    void FinishTracks();

    TimelineTracks m_tracks;
    double m_duration = 0;
};

// Plays a timeline with the objects of this scene, and stays at its end.
class TimelinePlayer : public Component {
public:
    static void Describe(TypeBuilder<TimelinePlayer>& type);

    Timeline* Asset() const { return m_timeline.Get(); }
    void SetAsset(Ref<Timeline> timeline);

    void Play();  // from where it is; from the start once it reached the end
    void Pause() { m_playing = false; }
    void Stop();                                                         // and back to the start
    bool IsPlaying() const { return m_playing && m_time < Duration(); }  // not while it holds the end

    double Time() const { return m_time; }
    void SetTime(double seconds);
    double Duration() const { return m_timeline ? m_timeline->Duration() : 0; }
    void Evaluate();  // shows the present time at once

    // Which object a track drives, by the output's source.
    Object* Binding(const TimelineTrack& source) const;
    void SetBinding(TimelineTrack& source, Ref<Object> target);

    bool IgnoresTimeScale() const { return m_ignoresTimeScale; }  // then it runs on while the game is paused
    void SetIgnoreTimeScale(bool ignores) { m_ignoresTimeScale = ignores; }

    ClipPose& Pose() { return m_pose; }  // for the tracks that play clips

    void Advance(float seconds);  // by hand, beyond what the clock does
    void OnAnimate() override;
    void OnEnabled() override;

private:
    // From content by the track's name, from code by the track.
    struct Bound {
        std::string track;
        Ref<Object> target;
        Ref<TimelineTrack> source;
        static void Describe(TypeBuilder<Bound>& type);
    };
    const Bound* FindBinding(const TimelineTrack& source) const;

    Ref<Timeline> m_timeline;
    std::vector<Bound> m_bindings;
    bool m_playsWhenEnabled = true;
    bool m_ignoresTimeScale = false;
    bool m_playing = false;
    double m_time = 0;
    double m_shown = -1;  // the time that the tracks saw last
    ClipPose m_pose;
};

}  // namespace engine
