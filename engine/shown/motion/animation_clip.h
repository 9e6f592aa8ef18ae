#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/content/content.h"
#include "engine/shown/materials/name_hash.h"
#include "engine/shown/motion/curve.h"

namespace engine {

class SceneObject;

// An operation that the clip calls by name when it passes that time.
struct ClipEvent {
    float time = 0;
    std::string operation;
    Value argument;
    static void Describe(TypeBuilder<ClipEvent>& type);
};

// A member that the clip writes while it plays: one curve for a number or switch, one a part for vectors and colours.
// A rotation takes three: its angles.
struct ClipTrack {
    std::string path;       // from the animated object; empty: that object itself
    std::string component;  // the class; empty: the scene object
    std::string member;
    std::vector<Curve> curves;
    static void Describe(TypeBuilder<ClipTrack>& type);
};

// A parameter of the animator that the clip writes while it plays.
struct ClipParameter {
    std::string name;
    Curve curve;
    NameHash hash;
    static void Describe(TypeBuilder<ClipParameter>& type);
};

// A piece of animation: how long it takes, what it calls on the way and what it moves.
class AnimationClip : public Asset {
public:
    static void Describe(TypeBuilder<AnimationClip>& type);

    float Length() const { return m_length; }  // seconds
    bool Loops() const { return m_loops; }
    const std::vector<ClipEvent>& Events() const { return m_events; }  // by time
    const std::vector<ClipTrack>& Tracks() const { return m_tracks; }
    const std::vector<ClipParameter>& Parameters() const { return m_parameters; }

    // How often, and how far into the last pass, a clip has been played. 1.5 is the middle of the second pass; a clip
    // that doesn't loop stays at its end.
    float SecondsAt(double passes) const;

private:
    void FinishLoading();

    float m_length = 1;
    bool m_loops = false;
    std::vector<ClipEvent> m_events;
    std::vector<ClipTrack> m_tracks;
    std::vector<ClipParameter> m_parameters;
};

// The calls that playing clips have made due. They are made once everything has moved: an operation may stop, restart
// or destroy the very thing that is playing.
class DueEvents {
public:
    // The events from `fromPasses` up to, but not at, `toPasses`. The end of a clip that doesn't loop belongs to it.
    void Collect(const AnimationClip& clip, double fromPasses, double toPasses);
    // Calls each on the components of `target` that have the operation, until the target is inactive or gone.
    void Raise(SceneObject& target);

private:
    std::vector<ClipEvent> m_events;
};

// Writes the tracks of clips to what they name below one scene object, looked up once for each clip.
class ClipPose {
public:
    // A weight below 1 mixes the clip into what is there.
    void Apply(SceneObject& root, const AnimationClip& clip, float seconds, float weight = 1);

private:
    struct Bound {
        const ClipTrack* track;
        Ref<Object> target;
        const MemberInfo* member;
    };
    struct BoundClip {
        Ref<const AnimationClip> clip;
        std::vector<Bound> tracks;
    };
    const std::vector<Bound>& TracksOf(SceneObject& root, const AnimationClip& clip);

    std::vector<BoundClip> m_clips;
};

}  // namespace engine
