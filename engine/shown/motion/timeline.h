#pragma once

#include <algorithm>
#include <any>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/scene_object.h"
#include "engine/shown/inline_assets.h"
#include "engine/shown/motion/animation_clip.h"

namespace engine {

class TimelinePlayer;
class TimelineTrack;

// Something that a track drives while the timeline plays: the player binds it to an object of the scene.
struct TimelineOutput {
    std::string streamName;
    const TypeInfo* targetType = nullptr;  // what it accepts; none: not said
    TimelineTrack* source = nullptr;
};

// A part of a track's time. A track lists its clips in the order in which they start.
struct TimelineClip {
    double start = 0;
    double duration = 1;
    double easeIn = 0;  // seconds in which its weight rises, where no clip before it overlaps it
    double easeOut = 0;
    double End() const { return start + duration; }
    bool Contains(double time) const { return time >= start && time < End(); }
    // 0 outside it; where it overlaps a neighbour, the two share a weight of 1.
    float WeightAt(double time, const TimelineClip* before, const TimelineClip* after) const;
    static void Describe(TypeBuilder<TimelineClip>& type);
};

template <class Clip>
double LastEnd(const std::vector<Clip>& clips) {
    double end = 0;
    for (const Clip& clip : clips) end = std::max(end, clip.End());
    return end;
}

// The object as a T: itself, its scene object, or a component of that. None when there is no such thing.
template <class T>
T* BoundAs(Object* bound) {
    if (T* const itself = dynamic_cast<T*>(bound)) return itself;
    auto* const component = dynamic_cast<Component*>(bound);
    SceneObject* const object = component ? &component->sceneObject() : dynamic_cast<SceneObject*>(bound);
    if constexpr (std::is_same_v<T, SceneObject>) {
        return object;
    } else {
        return object ? object->GetComponent<T>() : nullptr;
    }
}

// One step of a playing timeline: from just after `from` up to `to`, in seconds. The first step is from -1.
struct TimelineStep {
    TimelinePlayer& player;
    Object* bound;  // what the track drives, or none
    double from;
    double to;
    std::any& state;

    bool Passes(double time) const { return time > from && time <= to; }
    double ShownTime() const;  // `to`; but the timeline's very end still belongs to the clips that reach it

    template <class Clip>
    float Weight(const std::vector<Clip>& clips, std::size_t index) const {
        return clips[index].WeightAt(ShownTime(), index > 0 ? &clips[index - 1] : nullptr,
                                     index + 1 < clips.size() ? &clips[index + 1] : nullptr);
    }
    template <class T>
    T* Bound() const {
        return BoundAs<T>(bound);
    }
    // What this player keeps for this track, from run to run, until it gets another timeline. One kind for each track.
    template <class T>
    T& State() const {
        return state.has_value() ? std::any_cast<T&>(state) : state.emplace<T>();
    }
};

using TimelineTracks = InlineAssets<TimelineTrack>;

// What a timeline shows side by side. Many players may play a track at once: what it must remember, it keeps in
// the step's State.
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
    // Before the first step of a run, and when it is over: stopped, begun anew, or its player disabled.
    virtual void OnRunStarted(const TimelineStep&) const {}
    virtual void OnRunStopped(const TimelineStep&) const {}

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

// Plays a timeline with the objects of this scene, and stays at its end. Disabled or deactivated, it stops.
class TimelinePlayer : public Component {
public:
    static void Describe(TypeBuilder<TimelinePlayer>& type);

    Timeline* Asset() const { return m_timeline.Get(); }
    void SetAsset(Ref<Timeline> timeline);

    void Play();  // from where it is; from the start once it reached the end
    void Pause() { m_playing = false; }
    void Stop();                                 // and back to the start
    bool IsPlaying() const;                      // not while it holds the end
    std::uint64_t Run() const { return m_run; }  // higher for one that began later; 0 while there is none

    double Time() const { return m_time; }
    void SetTime(double seconds);
    double Duration() const { return m_timeline ? m_timeline->Duration() : 0; }
    void Evaluate();  // shows the present time at once

    // Which object a track drives, by the output's source.
    Object* Binding(const TimelineTrack& source) const;
    void SetBinding(TimelineTrack& source, Ref<Object> target);

    // What a clip names: an entry of "references", else the object at that path below the player.
    template <class T = Object>
    T* Reference(const std::string& name) const {
        return BoundAs<T>(FindReference(name));
    }

    bool IgnoresTimeScale() const { return m_ignoresTimeScale; }  // then it runs on while the game is paused
    void SetIgnoreTimeScale(bool ignores) { m_ignoresTimeScale = ignores; }

    ClipPose& Pose() { return m_pose; }  // for the tracks that play clips

    void Advance(float seconds);  // by hand, beyond what the clock does
    void OnAnimate() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    // From content by the track's name, from code by the track.
    struct Bound {
        std::string track;
        Ref<Object> target;
        Ref<TimelineTrack> source;
        static void Describe(TypeBuilder<Bound>& type);
    };
    const Bound* FindBinding(const TimelineTrack& source) const;
    Object* FindReference(const std::string& name) const;
    bool TellTracks(void (TimelineTrack::*notice)(const TimelineStep&) const, double from);
    bool StopRun();

    Ref<Timeline> m_timeline;
    std::vector<Bound> m_bindings;
    std::map<std::string, Ref<Object>> m_references;
    bool m_playsWhenEnabled = true;
    bool m_ignoresTimeScale = false;
    bool m_playing = false;
    double m_time = 0;
    double m_shown = -1;  // the time that the tracks saw last
    std::uint64_t m_run = 0;
    std::map<const TimelineTrack*, std::shared_ptr<std::any>> m_states;
    ClipPose m_pose;
};

}  // namespace engine
