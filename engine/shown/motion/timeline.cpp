/*
 * Runs timelines: tracks with clips on a common time axis, played on objects that a TimelinePlayer
 * binds to them. Each frame Advance moves the time and Evaluate passes the tracks one step, from
 * the time last shown to the current one. A run begins with the first step and ends with StopRun;
 * its number lets TellTracks notice that a track has stopped or restarted the player. Tracks keep
 * what they need between steps in a state that the player holds for them.
 */
#include "engine/shown/motion/timeline.h"

#include <algorithm>

#include "engine/base/guard.h"
#include "engine/base/process_state.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/motion/animator.h"
#include "engine/time/clock.h"

namespace engine {

namespace {

// Counts the runs of all players together. Numbers start at 1, so 0 can stand for no run.
struct TimelineRuns {
    std::uint64_t begun = 0;
};

// Depth first, each track before its children. One without outputs is left out itself, but its
// children are still visited.
void CollectOutputTracks(const TimelineTracks& tracks, std::vector<TimelineTrack*>& found) {
    for (const std::shared_ptr<TimelineTrack>& track : tracks) {
        if (!track->Outputs().empty()) found.push_back(track.get());
        CollectOutputTracks(track->Children(), found);
    }
}

}  // namespace

void TimelineClip::Describe(TypeBuilder<TimelineClip>& type) {
    type.Record("TimelineClip");
    ENGINE_FIELDS(start, duration, easeIn, easeOut);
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
    ENGINE_FIELDS(clip, speed);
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

void TimelinePlayer::Bound::Describe(TypeBuilder<Bound>& type) {
    type.Record("TimelineBinding");
    ENGINE_FIELDS(track, target);
}

void TimelinePlayer::Describe(TypeBuilder<TimelinePlayer>& type) {
    type.Class<Component>("TimelinePlayer");
    type.Field("timeline", &TimelinePlayer::m_timeline);
    type.Field("bindings", &TimelinePlayer::m_bindings);
    type.Field("references", &TimelinePlayer::m_references);
    type.Field("playsWhenEnabled", &TimelinePlayer::m_playsWhenEnabled);
    type.Field("ignoresTimeScale", &TimelinePlayer::m_ignoresTimeScale);
    type.Operation("Play", &TimelinePlayer::Play);
    type.Operation("Stop", &TimelinePlayer::Stop);
}

float TimelineClip::WeightAt(double time, const TimelineClip* before, const TimelineClip* after) const {
    if (!Contains(time)) return 0;
    // An overlap with a neighbour takes the place of the clip's own ease. If this clip ends at 4
    // and the next starts at 3, both ramps last 1 second: at 3.5 this one has 0.5 and the next
    // 0.5.
    const double rise = before && before->End() > start ? before->End() - start : easeIn;
    const double fall = after && after->start < End() ? End() - after->start : easeOut;
    // A length of 0 gives full weight at once, without dividing by it.
    const auto ramp = [](double passed, double length) { return passed < length ? passed / length : 1.0; };
    return static_cast<float>(ramp(time - start, rise) * ramp(End() - time, fall));
}

double TimelineStep::ShownTime() const {
    // The end itself is moved back by the smallest possible step: with a duration of 5, time 5
    // becomes the last number below 5. A clip that reaches to the end thus still shows there.
    return std::min(to, std::nexttoward(player.Duration(), 0.0L));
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

void ActivationTrack::Play(const TimelineStep& step) const {
    SceneObject* const object = step.Bound<SceneObject>();
    if (!object) return;
    const double time = step.ShownTime();
    // Set at every step, so outside all clips the object is inactive, and a change made elsewhere
    // lasts only until the next step.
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
    SceneObject* const object = step.Bound<SceneObject>();
    if (!object) return;
    DueEvents due;
    for (const TimelineAnimation& played : m_clips) {
        // A step that jumps over a clip's end still plays it: for a clip from 2 to 4, the step
        // from 3.9 to 4.2 shows its last pose and collects its last events. The next step begins
        // beyond the end and skips it.
        if (!played.clip || step.to < played.start || step.from >= played.End()) continue;
        const double length = played.clip->Length() > 0 ? played.clip->Length() : 1.0;
        const auto passesAt = [&](double time) {
            // In passes of the clip, held at both ends. For a start of 2, a clip of 2 seconds and
            // speed 1, time 5 gives 3 / 2 = 1.5, the middle of the second pass. A step that comes
            // from -1 begins at 0.
            return std::clamp(time - played.start, 0.0, played.duration) * played.speed / length;
        };
        due.Collect(*played.clip, passesAt(step.from), passesAt(step.to));
        step.player.Pose().Apply(*object, *played.clip, played.clip->SecondsAt(passesAt(step.to)));
    }
    // After the loop, so that listeners find the object with all poses of this step applied.
    due.Raise(*object);
}

void Timeline::FinishTracks() {
    // Reaches tracks inside groups too, as OutputTracks goes down through the children.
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

// A duration that was set wins, even when tracks run longer. Otherwise the latest end counts, that
// of muted tracks included; it is worked out anew at each call.
double Timeline::Duration() const {
    if (m_duration > 0) return m_duration;
    double end = 0;
    for (const TimelineTrack* const track : OutputTracks()) end = std::max(end, track->End());
    return end;
}

void TimelinePlayer::SetAsset(Ref<Timeline> timeline) {
    if (m_timeline == timeline) return;
    // While the old timeline is still set, so that its tracks hear that the run stops. The states
    // belong to those tracks and go afterwards; the bindings stay.
    Stop();
    m_states.clear();
    m_timeline = timeline;
}

void TimelinePlayer::Play() {
    // At the end it starts over; anywhere else it goes on from where it stands. Nothing is shown
    // until the next Advance or Evaluate.
    if (m_time >= Duration()) SetTime(0);
    m_playing = true;
}

void TimelinePlayer::Stop() {
    m_playing = false;
    SetTime(0);
    // The time is already back at 0 here, so the tracks get 0 as the time at which the run
    // stopped.
    StopRun();
}

void TimelinePlayer::SetTime(double seconds) {
    m_time = std::clamp(seconds, 0.0, Duration());
    // Going back makes due again what comes after, and the very start everything.
    m_shown = m_time == 0 ? -1 : std::min(m_shown, m_time);
}

// At the end this turns false although m_playing stays set, so Advance still evaluates each frame
// and holds the last moment.
bool TimelinePlayer::IsPlaying() const {
    return m_playing && IsActiveAndEnabled() && m_time < Duration();
}

void TimelinePlayer::Evaluate() {
    if (!m_timeline) return;
    // Back at the very start, a run that is still going has to end before a new one can begin.
    if (m_shown < 0 && !StopRun()) return;
    // Marked as shown before the tracks are told, so that a SetTime from within a track isn't
    // overwritten afterwards.
    const double from = std::exchange(m_shown, m_time);
    if (m_run == 0) {
        m_run = ++ProcessState<TimelineRuns>().begun;
        if (!TellTracks(&TimelineTrack::OnRunStarted, from)) return;
    }
    TellTracks(&TimelineTrack::Play, from);
}

// False when a track has stopped, restarted or destroyed the player: the others then hear no more of this step.
bool TimelinePlayer::TellTracks(void (TimelineTrack::*notice)(const TimelineStep&) const, double from) {
    if (!m_timeline) return true;
    const Ref<TimelinePlayer> alive(this);
    const std::uint64_t run = m_run;
    for (TimelineTrack* const track : m_timeline->OutputTracks()) {
        if (track->IsMuted()) continue;
        if (!m_states.contains(track)) m_states[track] = std::make_shared<std::any>();
        // Holds the state through the call, even if the track sets another timeline and m_states
        // is cleared.
        const std::shared_ptr<std::any> state = m_states[track];
        Guarded(track, "timeline track", [&] { (track->*notice)({*this, Binding(*track), from, m_time, *state}); });
        // `alive` first, as m_run is gone with the player. Stopping makes the number 0 and a
        // restart gives a new one, so either shows as a difference.
        if (!alive || m_run != run) return false;
    }
    return true;
}

bool TimelinePlayer::StopRun() {
    // The number is cleared before the tracks hear of it, so a track that calls Stop in turn finds
    // no run and isn't told twice. Without a run there is nothing to tell, which counts as
    // success.
    return std::exchange(m_run, 0) == 0 || TellTracks(&TimelineTrack::OnRunStopped, m_time);
}

Object* TimelinePlayer::FindReference(const std::string& name) const {
    // A listed name is final: if its object is gone the answer is null, and no child of that name
    // is looked for.
    if (const auto listed = m_references.find(name); listed != m_references.end()) return listed->second.Get();
    return name.empty() ? nullptr : sceneObject().FindChild(name);
}

const TimelinePlayer::Bound* TimelinePlayer::FindBinding(const TimelineTrack& source) const {
    for (const Bound& bound : m_bindings) {
        // Bindings from content know only the track's name; those made by SetBinding hold the
        // track itself and ignore names. The first match wins.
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
        const_cast<Bound*>(bound)->target = target;
    } else {
        // Holds the track as well as its name, so another track with the same name isn't bound
        // along with it.
        m_bindings.push_back({source.Name(), target, &source});
    }
}

void TimelinePlayer::OnEnabled() {
    if (m_playsWhenEnabled) Play();
}

void TimelinePlayer::OnDisabled() {
    Stop();
}

void TimelinePlayer::OnAnimate() {
    Advance(m_ignoresTimeScale ? Clock::UnscaledDeltaTime() : Clock::DeltaTime());
}

void TimelinePlayer::Advance(float seconds) {
    if (!m_playing || !m_timeline) return;
    // Stops exactly at the end: with a duration of 5, 4.9 plus 0.2 gives 5. m_shown isn't touched,
    // so Evaluate covers the whole stretch since the last step.
    m_time = std::min(m_time + seconds, Duration());
    Evaluate();
}

}  // namespace engine
