/*
 * Plays clips without a state machine: each clip has a ClipState with its own time, speed and
 * weight, and the enabled ones are advanced and applied each frame. Loading builds the states from
 * the listed clips, Play enables one by name, and OnAnimate drives Advance, which moves the times,
 * shows the pose, ends finished clips and raises their events, in that order.
 */
#include "engine/shown/motion/clip_player.h"

#include <algorithm>

#include "engine/time/clock.h"

namespace engine {

void ClipPlayer::Describe(TypeBuilder<ClipPlayer>& type) {
    type.Class<Component>("ClipPlayer");
    type.Field("clips", &ClipPlayer::m_clips);
    type.Field("clip", &ClipPlayer::m_clip);
    type.Field("playsWhenEnabled", &ClipPlayer::m_playsWhenEnabled);
    type.Operation(
        "Play", +[](ClipPlayer& player, const std::string& clip) { player.Play(clip); });
    type.Operation("Stop", &ClipPlayer::Stop);
    type.AfterLoad(&ClipPlayer::MakeStates);
}

void ClipPlayer::MakeStates() {
    for (const Ref<AnimationClip>& clip : m_clips) AddClip(clip);
    if (m_clip) AddClip(m_clip);
}

void ClipPlayer::AddClip(Ref<AnimationClip> clip) {
    // States are found by clip name, so a second clip of the same name is ignored.
    if (clip && !FindState(clip->Name())) m_states.push_back({clip});
}

ClipPlayer::ClipState* ClipPlayer::FindState(std::string_view name) {
    const auto found = std::find_if(m_states.begin(), m_states.end(),
                                    [&](const ClipState& state) { return state.clip && state.clip->Name() == name; });
    return found == m_states.end() ? nullptr : &*found;
}

void ClipPlayer::SetCurrentClip(Ref<AnimationClip> clip) {
    m_clip = clip;
    AddClip(clip);
}

bool ClipPlayer::Play() {
    return m_clip && Play(m_clip->Name());
}

bool ClipPlayer::Play(std::string_view name) {
    ClipState* const state = FindState(name);
    if (!state) return false;
    // Comes after the lookup, so an unknown name leaves the current clip playing. It also rewinds
    // the wanted state itself.
    Stop();
    state->enabled = true;
    return true;
}

void ClipPlayer::Stop() {
    for (ClipState& state : m_states) {
        state.enabled = false;
        state.normalizedTime = 0;
    }
}

bool ClipPlayer::IsPlaying() const {
    return std::any_of(m_states.begin(), m_states.end(), [](const ClipState& state) { return state.enabled; });
}

void ClipPlayer::Sample() {
    for (const ClipState& state : m_states) {
        if (!state.enabled || !state.clip) continue;
        m_pose.Apply(sceneObject(), *state.clip, state.clip->SecondsAt(state.normalizedTime), state.weight);
    }
}

void ClipPlayer::OnEnabled() {
    if (m_playsWhenEnabled) Play();
}

void ClipPlayer::OnAnimate() {
    if (IsPlaying()) Advance(Clock::DeltaTime());
}

void ClipPlayer::Advance(float seconds) {
    DueEvents due;
    for (ClipState& state : m_states) {
        if (!state.enabled || !state.clip) continue;
        const AnimationClip& clip = *state.clip;
        const double from = state.normalizedTime;
        // A clip without length counts as one second long, which avoids dividing by zero.
        const double length = clip.Length() > 0 ? clip.Length() : 1.0;
        // Time is counted in passes: 0.1 seconds at speed 1.5 on a clip of 2 seconds adds 0.075.
        state.normalizedTime += seconds * static_cast<double>(state.speed) / length;
        due.Collect(clip, from, state.normalizedTime);
    }
    // Before the finished clips are switched off, since Sample skips disabled ones and their last
    // pose would never show.
    Sample();
    for (ClipState& state : m_states) {
        if (!state.enabled || !state.clip || state.clip->Loops() || state.normalizedTime < 1) continue;
        state.enabled = false;
        state.normalizedTime = 0;
    }
    // Last, because what listens may call Play, Stop or AddClip, which would change m_states in
    // the middle of the loops above.
    due.Raise(sceneObject());
}

}  // namespace engine
