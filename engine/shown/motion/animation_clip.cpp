#include "engine/shown/motion/animation_clip.h"

#include <algorithm>
#include <cmath>

#include "engine/base/guard.h"
#include "engine/objects/scene_object.h"

namespace engine {

void ClipEvent::Describe(TypeBuilder<ClipEvent>& type) {
    type.Record("ClipEvent");
    ENGINE_FIELDS(time, operation, argument);
}

void ClipTrack::Describe(TypeBuilder<ClipTrack>& type) {
    type.Record("ClipTrack");
    ENGINE_FIELDS(path, component, member, curves);
}

void ClipParameter::Describe(TypeBuilder<ClipParameter>& type) {
    type.Record("ClipParameter");
    ENGINE_FIELDS(name, curve);
}

void AnimationClip::Describe(TypeBuilder<AnimationClip>& type) {
    type.Class<Asset>("AnimationClip");
    type.Field("length", &AnimationClip::m_length);
    type.Field("loops", &AnimationClip::m_loops);
    type.Field("events", &AnimationClip::m_events);
    type.Field("tracks", &AnimationClip::m_tracks);
    type.Field("parameters", &AnimationClip::m_parameters);
    type.AfterLoad(&AnimationClip::FinishLoading);
}

void AnimationClip::FinishLoading() {
    for (ClipParameter& parameter : m_parameters) parameter.hash = parameter.name;
    std::stable_sort(m_events.begin(), m_events.end(),
                     [](const ClipEvent& a, const ClipEvent& b) { return a.time < b.time; });
}

float AnimationClip::SecondsAt(double passes) const {
    const double inPass = m_loops ? passes - std::floor(passes) : std::clamp(passes, 0.0, 1.0);
    return static_cast<float>(inPass * m_length);
}

void DueEvents::Collect(const AnimationClip& clip, double fromPasses, double toPasses) {
    if (clip.Events().empty()) return;
    const auto place = [&](const ClipEvent& event) {
        return clip.Length() > 0 ? std::clamp(event.time / static_cast<double>(clip.Length()), 0.0, 1.0) : 0.0;
    };
    if (!clip.Loops()) {
        if (fromPasses >= 1) return;
        for (const ClipEvent& event : clip.Events()) {
            if (place(event) >= fromPasses && (place(event) < toPasses || toPasses >= 1)) m_events.push_back(event);
        }
        return;
    }
    // An event at the very end of a pass is due with the start of the next one, hence one pass further back.
    for (double pass = std::max(std::floor(fromPasses) - 1, 0.0); pass < toPasses; ++pass) {
        for (const ClipEvent& event : clip.Events()) {
            const double due = pass + place(event);
            if (due >= fromPasses && due < toPasses) m_events.push_back(event);
        }
    }
}

void DueEvents::Raise(SceneObject& target) {
    const std::vector<ClipEvent> events = std::exchange(m_events, {});
    const Ref<SceneObject> alive(target);
    for (const ClipEvent& event : events) {
        for (std::size_t i = 0; alive && i < target.Components().size(); ++i) {
            if (!target.IsActiveInHierarchy()) return;
            Component& component = *target.Components()[i];
            const OperationInfo* const operation = component.Type().FindOperation(event.operation);
            if (!operation) continue;
            Guarded(&component, "animation event " + event.operation,
                    [&] { operation->call(component, event.argument); });
        }
    }
}

namespace {

Value Evaluated(const std::vector<Curve>& curves, float seconds, const Value& current) {
    float v[4] = {0, 0, 0, 1};
    for (std::size_t i = 0; i < curves.size() && i < 4; ++i) v[i] = curves[i].Evaluate(seconds);
    if (std::holds_alternative<Quat>(current)) {
        return curves.size() == 3 ? Quat::Euler({v[0], v[1], v[2]}) : Quat{v[0], v[1], v[2], v[3]};
    }
    if (std::holds_alternative<Color>(current)) return Color{v[0], v[1], v[2], v[3]};
    if (std::holds_alternative<Vec2>(current)) return Vec2{v[0], v[1]};
    if (std::holds_alternative<Vec3>(current)) return Vec3{v[0], v[1], v[2]};
    if (std::holds_alternative<Vec4>(current)) return Vec4{v[0], v[1], v[2], v[3]};
    if (std::holds_alternative<bool>(current)) return v[0] >= 0.5f;
    return v[0];
}

// Switches and whole numbers change over when the new value has the greater part.
Value Mixed(const Value& from, const Value& to, float weight) {
    if (weight >= 1) return to;
    if (const Quat* q = std::get_if<Quat>(&to)) return Slerp(std::get<Quat>(from), *q, weight);
    if (const Color* c = std::get_if<Color>(&to)) return Lerp(std::get<Color>(from), *c, weight);
    if (const Vec3* v = std::get_if<Vec3>(&to)) return Lerp(std::get<Vec3>(from), *v, weight);
    if (const Vec2* v = std::get_if<Vec2>(&to)) {
        const Vec2 start = std::get<Vec2>(from);
        return start + (*v - start) * weight;
    }
    if (const Vec4* v = std::get_if<Vec4>(&to)) {
        const Vec4 start = std::get<Vec4>(from);
        return Vec4{Lerp(start.x, v->x, weight), Lerp(start.y, v->y, weight), Lerp(start.z, v->z, weight),
                    Lerp(start.w, v->w, weight)};
    }
    if (std::holds_alternative<float>(from)) return Lerp(std::get<float>(from), std::get<float>(to), weight);
    return weight >= 0.5f ? to : from;
}

}  // namespace

const std::vector<ClipPose::Bound>& ClipPose::TracksOf(SceneObject& root, const AnimationClip& clip) {
    for (const BoundClip& bound : m_clips) {
        if (bound.clip == &clip) return bound.tracks;
    }
    std::erase_if(m_clips, [](const BoundClip& bound) { return !bound.clip; });

    BoundClip& bound = m_clips.emplace_back(BoundClip{&clip, {}});
    for (const ClipTrack& track : clip.Tracks()) {
        SceneObject* const object = track.path.empty() ? &root : root.FindChild(track.path);
        if (!object) continue;  // models share clips, and not every model has every part
        Object* target = object;
        if (!track.component.empty()) {
            const TypeInfo* const wanted = TypeRegistry::Find(track.component);
            const auto& components = object->Components();
            const auto found = std::find_if(components.begin(), components.end(),
                                            [&](Component* c) { return wanted && c->Type().IsA(*wanted); });
            if (found == components.end()) continue;
            target = *found;
        }
        const MemberInfo* const member = target->Type().FindMember(track.member);
        if (member && member->write) bound.tracks.push_back({&track, target, member});
    }
    return bound.tracks;
}

void ClipPose::Apply(SceneObject& root, const AnimationClip& clip, float seconds, float weight) {
    if (clip.Tracks().empty() || weight <= 0) return;
    for (const Bound& bound : TracksOf(root, clip)) {
        Object* const target = bound.target.Get();
        if (!target) continue;
        const Value current = bound.member->read(*target);
        bound.member->write(*target, Mixed(current, Evaluated(bound.track->curves, seconds, current), weight));
    }
}

}  // namespace engine
