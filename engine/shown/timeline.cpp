/*
 * Plays timelines, whose tracks switch scene objects on and off or pose them with animation clips.
 * Each frame OnAnimate calls Advance, which moves m_time and lets Evaluate hand every unmuted
 * output track the span since the last evaluation, along with the object bound to it. m_shown
 * remembers where that span begins, so that events come due once. Play, Stop and SetTime only
 * change the state: nothing is shown until the next Evaluate.
 */
#include "engine/shown/timeline.h"

#include <algorithm>

#include "engine/base/guard.h"
#include "engine/content/loading.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/animator.h"
#include "engine/time/clock.h"

namespace engine {

namespace {

// The clips may be in any order and may overlap. Without clips it is 0.
template <class Clip>
double LastEnd(const std::vector<Clip>& clips) {
    double end = 0;
    for (const Clip& clip : clips) end = std::max(end, clip.End());
    return end;
}

// Goes through the tree in list order, each track before its children. A track without outputs is
// left out, but its children are still searched.
void CollectOutputTracks(const TimelineTracks& tracks, std::vector<TimelineTrack*>& found) {
    for (const std::shared_ptr<TimelineTrack>& track : tracks) {
        if (!track->Outputs().empty()) found.push_back(track.get());
        CollectOutputTracks(track->Children(), found);
    }
}

// A binding may name a component or the object itself; both lead to the object. Null stays null,
// as dynamic_cast passes it on.
SceneObject* ObjectOf(Object* bound) {
    if (auto* const component = dynamic_cast<Component*>(bound)) return &component->sceneObject();
    return dynamic_cast<SceneObject*>(bound);
}

}  // namespace

void TimelineClip::Describe(TypeBuilder<TimelineClip>& type) {
    type.Record("TimelineClip");
    type.Field("start", &TimelineClip::start);
    type.Field("duration", &TimelineClip::duration);
}

void TimelineTrack::Describe(TypeBuilder<TimelineTrack>& type) {
    type.Class<engine::Asset>("TimelineTrack");
    type.Field("muted", &TimelineTrack::m_muted);
}

void TimelineGroup::Describe(TypeBuilder<TimelineGroup>& type) {
    type.Class<TimelineTrack>("TimelineGroup");
    type.Field("tracks", &TimelineGroup::m_tracks);
}

void ActivationTrack::Describe(TypeBuilder<ActivationTrack>& type) {
    type.Class<TimelineTrack>("ActivationTrack");
    type.Field("clips", &ActivationTrack::m_clips);
}

void TimelineAnimation::Describe(TypeBuilder<TimelineAnimation>& type) {
    type.Record<TimelineClip>("TimelineAnimation");
    type.Field("clip", &TimelineAnimation::clip);
    type.Field("speed", &TimelineAnimation::speed);
}

void AnimationTrack::Describe(TypeBuilder<AnimationTrack>& type) {
    type.Class<TimelineTrack>("AnimationTrack");
    type.Field("clips", &AnimationTrack::m_clips);
}

void Timeline::Describe(TypeBuilder<Timeline>& type) {
    type.Class<engine::Asset>("Timeline");
    type.Field("tracks", &Timeline::m_tracks);
    type.Field("duration", &Timeline::m_duration);
    type.AfterLoad(&Timeline::FinishTracks);
}

// The source is not among the fields, so a binding from content knows its track only by name.
void TimelinePlayer::Bound::Describe(TypeBuilder<Bound>& type) {
    type.Record("TimelineBinding");
    type.Field("track", &Bound::track);
    type.Field("target", &Bound::target);
}

void TimelinePlayer::Describe(TypeBuilder<TimelinePlayer>& type) {
    type.Class<Component>("TimelinePlayer");
    type.Field("timeline", &TimelinePlayer::m_timeline);
    type.Field("bindings", &TimelinePlayer::m_bindings);
    type.Field("playsWhenEnabled", &TimelinePlayer::m_playsWhenEnabled);
    type.Field("ignoresTimeScale", &TimelinePlayer::m_ignoresTimeScale);
    type.Operation("Play", &TimelinePlayer::Play);
    type.Operation("Stop", &TimelinePlayer::Stop);
}

void FieldKind<TimelineTracks>::Load(const ContentNode& node, TimelineTracks& tracks, Loading& loading) {
    if (!node.IsList()) {
        loading.Fault("tracks are a list");
        return;
    }
    // The list replaces what was there before. A track that can't be made is reported and left
    // out, and the rest still load.
    tracks.clear();
    for (std::size_t i = 0; i < node.Items().size(); ++i) {
        const Loading::Place place(loading, i);
        const ContentNode& item = node.Items()[i];
        const ContentNode* const className = item.Find("class");
        const TypeInfo* const type = className && className->IsText() ? TypeRegistry::Find(className->Text()) : nullptr;
        if (!type || !type->IsA(TypeInfo::Of<TimelineTrack>()) || type->IsAbstract()) {
            loading.Fault(className ? "no track class \"" + className->Text() + "\"" : "a track needs its \"class\"");
            continue;
        }
        // The cast relies on the IsA test above. The shared pointer takes over what Create has
        // given out.
        std::shared_ptr<TimelineTrack> track(static_cast<TimelineTrack*>(type->Create().release()));
        if (const ContentNode* const name = item.Find("name")) track->SetName(name->Text());
        loading.LoadFields(*type, static_cast<Object*>(track.get()), item, {"class", "name"});
        tracks.push_back(std::move(track));
    }
}

const TimelineTracks& TimelineTrack::Children() const {
    // Returned by reference, so the empty list has to outlive the call.
    static const TimelineTracks none;
    return none;
}

std::vector<TimelineOutput> TimelineTrack::Outputs() {
    return {{Name(), TargetType(), this}};
}

const TypeInfo* ActivationTrack::TargetType() const {
    return &TypeInfo::Of<SceneObject>();
}

double ActivationTrack::End() const {
    return LastEnd(m_clips);
}

// Looks only at the end of the step, so the result doesn't depend on how the time got there.
void ActivationTrack::Play(const TimelineStep& step) const {
    SceneObject* const object = ObjectOf(step.bound);
    if (!object) return;
    // The end of the timeline still belongs to a clip that reaches it: what is shown last stays.
    const double time = std::min(step.to, std::nexttoward(step.player.Duration(), 0.0L));
    // In a gap between clips, or without any clip, the object is switched off.
    object->SetActive(
        std::any_of(m_clips.begin(), m_clips.end(), [&](const TimelineClip& c) { return c.Contains(time); }));
}

const TypeInfo* AnimationTrack::TargetType() const {
    return &TypeInfo::Of<Animator>();
}

double AnimationTrack::End() const {
    return LastEnd(m_clips);
}

void AnimationTrack::Play(const TimelineStep& step) const {
    SceneObject* const object = ObjectOf(step.bound);
    if (!object) return;
    DueEvents due;
    for (const TimelineAnimation& played : m_clips) {
        // Skips clips that begin after the step or were over before it. A step from 4.9 to 5.1
        // still plays a clip that ends at 5, so its last pose and events are not lost.
        if (!played.clip || step.to < played.start || step.from >= played.End()) continue;
        // A clip of no length counts as one second, to keep the division below possible.
        const double length = played.clip->Length() > 0 ? played.clip->Length() : 1.0;
        // Tells how many times the clip has been played through. With start 2, duration 6, speed 1
        // and a length of 3, time 5 gives 1; from time 8 on it stays at 2.
        const auto passesAt = [&](double time) {
            return std::clamp(time - played.start, 0.0, played.duration) * played.speed / length;
        };
        due.Collect(*played.clip, passesAt(step.from), passesAt(step.to));
        step.player.Pose().Apply(*object, *played.clip, played.clip->SecondsAt(passesAt(step.to)));
    }
    // Events are gathered from all clips and raised only after the last one is applied, so what
    // they set off can't break into the loop.
    due.Raise(*object);
}

// The tracks are made by the list's loader as part of the timeline, so the timeline's own
// AfterLoad passes the call on to them.
void Timeline::FinishTracks() {
    for (TimelineTrack* const track : OutputTracks()) track->Type().RunAfterLoad(*track);
}

std::vector<TimelineTrack*> Timeline::OutputTracks() const {
    std::vector<TimelineTrack*> found;
    CollectOutputTracks(m_tracks, found);
    return found;
}

std::vector<TimelineOutput> Timeline::Outputs() const {
    std::vector<TimelineOutput> all;
    for (TimelineTrack* const track : OutputTracks()) {
        for (TimelineOutput& output : track->Outputs()) all.push_back(std::move(output));
    }
    return all;
}

// A duration written in content wins when it is above 0. Otherwise the latest end of all output
// tracks counts, searched anew at each call.
double Timeline::Duration() const {
    if (m_duration > 0) return m_duration;
    double end = 0;
    for (const TimelineTrack* const track : OutputTracks()) end = std::max(end, track->End());
    return end;
}

void TimelinePlayer::SetAsset(Ref<Timeline> timeline) {
    // Setting the same timeline again doesn't interrupt it.
    if (m_timeline == timeline) return;
    // Puts the time back to the start, so the new timeline doesn't begin at the old one's time.
    // The bindings stay.
    Stop();
    m_timeline = timeline;
}

void TimelinePlayer::Play() {
    // At the end it starts over; anywhere else it goes on from where it was.
    if (m_time >= Duration()) SetTime(0);
    m_playing = true;
}

void TimelinePlayer::Stop() {
    m_playing = false;
    SetTime(0);
}

// If 5 seconds have been shown, a jump to 8 leaves m_shown at 5 and the next Evaluate covers 5 to
// 8. A jump back to 3 lowers it to 3.
void TimelinePlayer::SetTime(double seconds) {
    m_time = std::clamp(seconds, 0.0, Duration());
    // Going back makes due again what comes after, and the very start everything.
    m_shown = m_time == 0 ? -1 : std::min(m_shown, m_time);
}

void TimelinePlayer::Evaluate() {
    if (!m_timeline) return;
    // Moved on before any track runs, so an event that calls SetTime or Evaluate on this player
    // finds it up to date.
    const double from = std::exchange(m_shown, m_time);
    const Ref<TimelinePlayer> alive(this);
    for (TimelineTrack* const track : m_timeline->OutputTracks()) {
        if (track->IsMuted()) continue;
        Guarded(this, "timeline track " + track->Name(), [&] { track->Play({*this, Binding(*track), from, m_time}); });
        // An event raised by a track may destroy this player. No member may be touched after that,
        // not even to go on with the loop.
        if (!alive) return;
    }
}

// The first match wins. A binding with a source belongs to that very track, while one without fits
// every track of that name.
const TimelinePlayer::Bound* TimelinePlayer::FindBinding(const TimelineTrack& source) const {
    for (const Bound& bound : m_bindings) {
        if (bound.source ? bound.source == &source : bound.track == source.Name()) return &bound;
    }
    return nullptr;
}

Object* TimelinePlayer::Binding(const TimelineTrack& source) const {
    const Bound* const bound = FindBinding(source);
    return bound ? bound->target.Get() : nullptr;
}

void TimelinePlayer::SetBinding(TimelineTrack& source, Ref<Object> target) {
    if (const Bound* const bound = FindBinding(source)) {
        // The binding lies in this player's own list, and the player is not const here, so the
        // cast is sound.
        const_cast<Bound*>(bound)->target = target;
    } else {
        // Keeps the address as well, so another track of the same name doesn't get this target.
        m_bindings.push_back({source.Name(), target, &source});
    }
}

void TimelinePlayer::OnEnabled() {
    if (m_playsWhenEnabled) Play();
}

void TimelinePlayer::OnAnimate() {
    Advance(m_ignoresTimeScale ? Clock::UnscaledDeltaTime() : Clock::DeltaTime());
}

void TimelinePlayer::Advance(float seconds) {
    if (!m_playing || !m_timeline) return;
    // The time halts at the duration while m_playing stays on, so Evaluate keeps running there
    // with a span of no length.
    m_time = std::min(m_time + seconds, Duration());
    Evaluate();
}

}  // namespace engine
