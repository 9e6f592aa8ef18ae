#include "engine/shown/motion/animator.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/process_state.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/audience.h"
#include "engine/time/clock.h"

namespace engine {

namespace {

constexpr float c_never = std::numeric_limits<float>::infinity();

// States that lead to each other without taking time would never end.
constexpr int c_maximumChangesAStep = 8;

}  // namespace

void Animator::Describe(TypeBuilder<Animator>& type) {
    type.Class<Component>("Animator");
    type.Field("controller", &Animator::m_controller);
    type.Field("speed", &Animator::m_speed);
    type.Field("ignoresTimeScale", &Animator::m_ignoresTimeScale);
    type.Operation(
        "Play", +[](Animator& animator, const std::string& state) { animator.Play(state); });
    type.Operation(
        "SetTrigger", +[](Animator& animator, const std::string& name) { animator.SetTrigger(name); });
}

void Animator::SetController(Ref<AnimatorController> controller) {
    if (m_controller.TargetId() == controller.TargetId()) return;
    m_notices.LeaveAll(*this);
    m_notices.ForgetCopies();
    m_controller = controller;
    m_preparedFor = 0;
}

const AnimatorStates* Animator::Prepared() const {
    const AnimatorStates* const states = m_controller ? m_controller->States() : nullptr;
    if (!states || states->InstanceId() == m_preparedFor) return states;

    m_preparedFor = states->InstanceId();
    m_parameters.clear();
    for (const AnimatorParameter& parameter : states->Parameters()) m_parameters.push_back(parameter.value);
    m_layers.clear();
    for (const AnimatorLayer& layer : states->Layers()) {
        PlayedLayer& played = m_layers.emplace_back();
        played.current.index = layer.states.empty() ? -1 : 0;
        played.weight = layer.weight;
        played.described = &layer;
        Notify(StateNotices::Kind::Entered, played, played.current);
    }
    return states;
}

Animator::PlayedLayer* Animator::FindLayer(int layer) const {
    if (!Prepared() || layer < 0 || layer >= static_cast<int>(m_layers.size())) return nullptr;
    return &m_layers[static_cast<std::size_t>(layer)];
}

bool Animator::HasParameter(NameHash name) const {
    const AnimatorStates* const states = Prepared();
    return states && states->FindParameter(name) >= 0;
}

float Animator::GetFloat(NameHash name) const {
    const AnimatorStates* const states = Prepared();
    const int index = states ? states->FindParameter(name) : -1;
    return index >= 0 ? m_parameters[static_cast<std::size_t>(index)] : 0.0f;
}

void Animator::SetFloat(NameHash name, float value) {
    const AnimatorStates* const states = Prepared();
    const int index = states ? states->FindParameter(name) : -1;
    if (index >= 0) m_parameters[static_cast<std::size_t>(index)] = value;
}

int Animator::LayerCount() const {
    return Prepared() ? static_cast<int>(m_layers.size()) : 0;
}

float Animator::LayerWeight(int layer) const {
    const PlayedLayer* const played = FindLayer(layer);
    return played ? played->weight : 0.0f;
}

void Animator::SetLayerWeight(int layer, float weight) {
    if (PlayedLayer* const played = FindLayer(layer)) played->weight = weight;
}

const AnimatorState& Animator::StateOf(const PlayedLayer& layer, const PlayedState& played) const {
    return layer.described->states[static_cast<std::size_t>(played.index)];
}

AnimatorStateInfo Animator::InfoOf(const PlayedLayer& layer, const PlayedState& played) const {
    if (played.index < 0) return {};
    const AnimatorState& state = StateOf(layer, played);
    return {state.hash, state.fullHash, played.passes, state.tagHash};
}

void Animator::Notify(StateNotices::Kind kind, const PlayedLayer& layer, const PlayedState& played) const {
    if (played.index < 0 || StateOf(layer, played).behaviours.empty()) return;
    m_notices.Add(kind, StateOf(layer, played), InfoOf(layer, played), static_cast<int>(&layer - m_layers.data()));
}

void Animator::Play(NameHash state, int layer, double normalizedTime) {
    PlayedLayer* const played = FindLayer(layer);
    if (!played) return;
    const std::vector<AnimatorState>& states = played->described->states;
    const auto found = std::ranges::find_if(
        states, [&](const AnimatorState& each) { return each.hash == state || each.fullHash == state; });
    if (found == states.end()) return;

    Notify(StateNotices::Kind::Left, *played, std::exchange(played->next, {}));
    const PlayedState wanted{static_cast<int>(found - states.begin()), normalizedTime};
    // To come back to where it stands is no new visit.
    if (wanted.index == played->current.index && wanted.passes == played->current.passes) return;
    Notify(StateNotices::Kind::Left, *played, std::exchange(played->current, wanted));
    Notify(StateNotices::Kind::Entered, *played, wanted);
}

AnimatorStateInfo Animator::CurrentState(int layer) const {
    const PlayedLayer* const played = FindLayer(layer);
    return played ? InfoOf(*played, played->current) : AnimatorStateInfo();
}

AnimatorStateInfo Animator::NextState(int layer) const {
    const PlayedLayer* const played = FindLayer(layer);
    return played ? InfoOf(*played, played->next) : AnimatorStateInfo();
}

float Animator::TransitionProgress(int layer) const {
    const PlayedLayer* const played = FindLayer(layer);
    return played && played->next.index >= 0 ? 1 - played->transitionLeft / played->transitionLength : 0.0f;
}

bool Animator::IsInTransition(int layer) const {
    const PlayedLayer* const played = FindLayer(layer);
    return played && played->next.index >= 0;
}

void Animator::OnAnimate() {
    if (Clock::UnscaledDeltaTime() > 0)
        return Advance(m_ignoresTimeScale ? Clock::UnscaledDeltaTime() : Clock::DeltaTime());
    // It came during this frame, and whoever steers it may set its parameters only in the next one.
    if (const AnimatorStates* const states = Prepared()) Pose(*states);
}

void Animator::OnEnabled() {
    if (!std::exchange(m_startsAfresh, false)) return;
    m_notices.LeaveAll(*this);  // what was played while it was inactive
    m_preparedFor = 0;
}

void Animator::OnDisabled() {
    m_startsAfresh = !sceneObject().IsActiveInHierarchy();
    if (m_startsAfresh) m_notices.LeaveAll(*this);
}

void Animator::OnDestroyed() {
    m_notices.LeaveAll(*this);
}

void Animator::Advance(float seconds) {
    const AnimatorStates* const states = Prepared();
    if (!states) return;
    DueEvents due;
    for (std::size_t i = 0; i < m_layers.size(); ++i) {
        const AnimatorLayer& layer = states->Layers()[i];
        PlayedLayer& played = m_layers[i];
        if (played.current.index < 0) continue;
        float left = seconds * std::max(m_speed, 0.0f);
        for (int change = 0; change < c_maximumChangesAStep; ++change) {
            left = played.next.index >= 0 ? AdvanceTransition(layer, played, left, due)
                                          : AdvanceToExit(layer, played, left, due);
            if (left <= 0) break;
        }
        Notify(StateNotices::Kind::Update, played, played.current);
        Notify(StateNotices::Kind::Update, played, played.next);
    }
    Pose(*states);
    const Ref<Animator> alive(this);
    m_notices.Deliver(*this);
    if (alive) due.Raise(sceneObject());
}

// Both return what is left of the time.
float Animator::AdvanceTransition(const AnimatorLayer& layer, PlayedLayer& played, float seconds, DueEvents& due) {
    const float step = std::min(seconds, played.transitionLeft);
    AdvanceState(layer.states[static_cast<std::size_t>(played.current.index)], played.current, step, due);
    AdvanceState(layer.states[static_cast<std::size_t>(played.next.index)], played.next, step, due);
    played.transitionLeft -= step;
    if (played.transitionLeft <= 0) {
        Notify(StateNotices::Kind::Left, played, played.current);
        played.current = std::exchange(played.next, {});
    }
    return seconds - step;
}

float Animator::AdvanceToExit(const AnimatorLayer& layer, PlayedLayer& played, float seconds, DueEvents& due) {
    const Exit exit = NextExit(layer, played.current);
    const float step = std::min(seconds, exit.seconds);
    AdvanceState(layer.states[static_cast<std::size_t>(played.current.index)], played.current, step, due);
    if (exit.transition && exit.seconds <= seconds) Leave(played, *exit.transition);
    return seconds - step;
}

void Animator::AdvanceState(const AnimatorState& state, PlayedState& played, float seconds, DueEvents& due) const {
    const double from = played.passes;
    played.passes += static_cast<double>(seconds) * PassesPerSecond(state);
    // A step made to end with the pass does so despite rounding: the events at the clip's end count on it.
    if (const double whole = std::round(played.passes); std::abs(played.passes - whole) < 1e-6) played.passes = whole;
    const AnimationClip* const clip = m_controller->ClipOf(state);
    if (clip && played.passes > from) due.Collect(*clip, from + StartOffset(state), played.passes + StartOffset(state));
}

double Animator::StartOffset(const AnimatorState& state) const {
    return state.offsetIndex >= 0 ? m_parameters[static_cast<std::size_t>(state.offsetIndex)] : 0.0;
}

float Animator::PassesPerSecond(const AnimatorState& state) const {
    const AnimationClip* const clip = m_controller->ClipOf(state);
    const float length = clip && clip->Length() > 0 ? clip->Length() : 1.0f;
    const float factor = state.speedIndex >= 0 ? m_parameters[static_cast<std::size_t>(state.speedIndex)] : 1.0f;
    return std::max(state.speed * factor, 0.0f) / length;
}

Animator::Exit Animator::NextExit(const AnimatorLayer& layer, const PlayedState& played) const {
    const AnimatorState& state = layer.states[static_cast<std::size_t>(played.index)];
    Exit next{nullptr, c_never};
    const auto ask = [&](const AnimatorTransition& transition) {
        if (!std::all_of(transition.conditions.begin(), transition.conditions.end(),
                         [this](const AnimatorCondition& condition) { return Holds(condition); })) {
            return;
        }
        const float seconds = SecondsToExit(transition, state, played.passes);
        if (seconds < next.seconds) next = {&transition, seconds};
    };
    for (const AnimatorTransition& transition : layer.fromAnyState) {
        if (transition.target != played.index) ask(transition);
    }
    for (const AnimatorTransition& transition : state.transitions) ask(transition);
    return next;
}

float Animator::SecondsToExit(const AnimatorTransition& transition, const AnimatorState& state, double passes) const {
    if (!transition.exitTime) return 0;
    double wait = *transition.exitTime - passes;
    const AnimationClip* const clip = m_controller->ClipOf(state);
    if (wait < 0 && *transition.exitTime < 1 && clip && clip->Loops()) wait -= std::floor(wait);  // in the next pass
    if (wait <= 0) return 0;
    const float rate = PassesPerSecond(state);
    return rate > 0 ? static_cast<float>(wait / rate) : c_never;
}

bool Animator::Holds(const AnimatorCondition& condition) const {
    const float value = m_parameters[static_cast<std::size_t>(condition.index)];
    switch (condition.test) {
        case ConditionTest::On:
            return value != 0;
        case ConditionTest::Off:
            return value == 0;
        case ConditionTest::Greater:
            return value > condition.value;
        case ConditionTest::Less:
            return value < condition.value;
        case ConditionTest::Equals:
            return value == condition.value;
        case ConditionTest::Differs:
            return value != condition.value;
    }
    return false;
}

void Animator::Leave(PlayedLayer& played, const AnimatorTransition& transition) {
    const std::vector<AnimatorParameter>& parameters = Prepared()->Parameters();
    for (const AnimatorCondition& condition : transition.conditions) {
        const auto index = static_cast<std::size_t>(condition.index);
        if (parameters[index].kind == ParameterKind::Trigger) m_parameters[index] = 0;
    }
    if (transition.duration <= 0) {
        Notify(StateNotices::Kind::Left, played, played.current);
        played.current = {transition.target, 0};
        Notify(StateNotices::Kind::Entered, played, played.current);
        return;
    }
    played.next = {transition.target, 0};
    Notify(StateNotices::Kind::Entered, played, played.next);
    played.transitionLength = played.transitionLeft = transition.duration;
}

void Animator::Pose(const AnimatorStates& states) {
    const auto apply = [&](const AnimatorLayer& layer, const PlayedState& played, float weight) {
        const AnimatorState& state = layer.states[static_cast<std::size_t>(played.index)];
        const AnimationClip* const clip = m_controller->ClipOf(state);
        if (!clip) return;
        const float seconds = clip->SecondsAt(played.passes + StartOffset(state));
        if (!ProcessState<Audience>().isAbsent) m_pose.Apply(sceneObject(), *clip, seconds, weight);
        for (const ClipParameter& written : clip->Parameters()) {
            SetFloat(written.hash, Lerp(GetFloat(written.hash), written.curve.Evaluate(seconds), weight));
        }
    };
    for (std::size_t i = 0; i < m_layers.size(); ++i) {
        const PlayedLayer& played = m_layers[i];
        if (played.current.index < 0) continue;
        const float weight = i == 0 ? 1.0f : played.weight;
        apply(states.Layers()[i], played.current, weight);
        if (played.next.index < 0) continue;
        apply(states.Layers()[i], played.next, weight * (1 - played.transitionLeft / played.transitionLength));
    }
}

}  // namespace engine
