/*
 * Runs a spell through a fixed chain of states, from intro to outro, against one timer that starts
 * at the cast. The durations are summed up front into absolute start times, and each simulation
 * step compares the timer with the end of the present state. A state has a handler that runs on
 * its steps and a hook that runs once as it is entered, where sounds, effects and screen shakes
 * are set off. The percentages are worked out from the same timer and start times.
 */
#include "game/abilities/spells/with_transitions.h"

#include "game/sim/host/battle_presentation.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/spawning/entity_placement.h"

const engine::EnumTable& EnumTableOf(SpellWithTransitions::SpellState) {
    static constexpr engine::EnumMember members[] = {{"None", 0},   {"Intro", 1},         {"TransitionIn", 2},
                                                     {"Active", 3}, {"TransitionOut", 4}, {"Outro", 5}};
    static constexpr engine::EnumTable table{"SpellState", members};
    return table;
}

const engine::EnumTable& EnumTableOf(SpellWithTransitions::ShakeStrength) {
    static constexpr engine::EnumMember members[] = {{"None", 0}, {"Small", 1}, {"Medium", 2}, {"Big", 3}};
    static constexpr engine::EnumTable table{"ShakeStrength", members};
    return table;
}

void SpellWithTransitions::ScreenShake::Describe(engine::TypeBuilder<ScreenShake>& type) {
    type.Record("ScreenShake");
    ENGINE_FIELDS(m_stateToShake, m_strength);
}

void SpellWithTransitions::Describe(engine::TypeBuilder<SpellWithTransitions>& type) {
    type.Class<LockstepEntity>("SpellWithTransitions");
    ENGINE_FIELDS(m_introDuration, m_transitionInDuration, m_skipActivePhase, m_transitionOutDuration, m_outroDuration,
                  m_loopingAudio, m_audioFadeOut, m_alignAlongZ, m_multiPartVFX, m_screenShakes);
}

// --- The cast

void SpellWithTransitions::Init(LockstepEntity* parent, FixedVec3 target) {
    LockstepEntity::Init(parent, target);
    if (m_alignAlongZ) Orientation.Init(Fixed::Zero);
    m_overallTimer.Init(Fixed::Zero);
    m_spellState = SpellState::Intro;
    TriggerScreenShakes(SpellState::Intro);  // and once more as the state begins
    InitActiveDuration();
    // The order matters: the start times need the active duration, and the effect is given the
    // durations as they stand at that moment.
    CalculateStateTimings();
    PrepareVFX();
    OnSpellStateChange_Intro();
    QM::Messaging::Dispatch(Messages::OnUnitBeginSpawning, Ref());
}

void SpellWithTransitions::InitActiveDuration() {
    SetActiveDurationFrom(UnitStatType::AbilityDuration);
}

// The stat covers the transition in as well as the active phase: a stat of 5 with a transition of
// 1 leaves 4 active seconds.
void SpellWithTransitions::SetActiveDurationFrom(UnitStatType stat) {
    m_activeDuration = m_skipActivePhase ? Fixed::Zero : GetStatValueAsFixed(stat) - m_transitionInDuration;
}

// With an intro of 1, transitions of 0.5, 4 active seconds and an outro of 1, the times are 1,
// 1.5, 5.5, 6 and 7. Must run again whenever a duration changes, as nothing else updates them.
void SpellWithTransitions::CalculateStateTimings() {
    m_transitionInStartTime = m_introDuration;
    m_activeStartTime = m_transitionInStartTime + m_transitionInDuration;
    m_transitionOutStartTime = m_activeStartTime + m_activeDuration;
    m_outroStartTime = m_transitionOutStartTime + m_transitionOutDuration;
    m_finishTime = m_outroStartTime + m_outroDuration;
}

void SpellWithTransitions::LockstepSimulate(Fixed timeStep) {
    LockstepEntity::LockstepSimulate(timeStep);
    m_overallTimer.BeforeSimulate();
    m_overallTimer.Current += timeStep;
    const Fixed now = m_overallTimer.Current;

    // The handler runs before the time check, and a step makes at most one change of state here.
    // So even a phase of no length, such as a skipped active one, is entered and handled for one
    // step. As the start times are absolute, a change that comes late within a step does not push
    // back the later ones.
    switch (m_spellState) {
        case SpellState::None:
            return;
        case SpellState::Intro:
            State_Intro();
            if (now >= m_transitionInStartTime) BeginTransitionIn();
            return;
        case SpellState::TransitionIn:
            State_TransitionIn();
            if (now < m_activeStartTime) return;
            m_spellState = SpellState::Active;
            return OnSpellStateChange_Active();
        case SpellState::Active:
            State_Active();
            if (now < m_transitionOutStartTime) return;
            m_spellState = SpellState::TransitionOut;
            return OnSpellStateChange_TransitionOut();
        case SpellState::TransitionOut:
            State_TransitionOut();
            if (now < m_outroStartTime) return;
            m_spellState = SpellState::Outro;
            return OnSpellStateChange_Outro();
        case SpellState::Outro:
            State_Outro();
            if (now >= m_finishTime) Destroy();
    }
}

void SpellWithTransitions::BeginTransitionIn() {
    m_spellState = SpellState::TransitionIn;
    OnSpellStateChange_TransitionIn();
}

// Sets the timer to the moment at which the intro ends and prepares the effect afresh. The state
// itself is left alone, so changing it is up to the caller.
void SpellWithTransitions::RewindToTransitionIn() {
    m_overallTimer.Init(Fixed::Zero);
    m_overallTimer.Current = m_introDuration;
    PrepareVFX();
}

// --- How far it has come

Fixed SpellWithTransitions::GetElapsedTime(bool lockstep) const {
    // The interpolated time is a float meant for display; simulation code needs the lockstep
    // value, so that all machines compute the same.
    return lockstep ? m_overallTimer.Current : Fixed::CreateFromFloat(m_overallTimer.Interpolated());
}

// Rises from 0 to 1 over the transition in, holds at 1 while active and falls back over the
// transition out. For one that starts at 5.5 and lasts 0.5, the time 5.75 gives 1 - 0.25 / 0.5 =
// 0.5. The result is not clamped: on the step that crosses the end, the state's handler can see a
// value above 1 or below 0.
Fixed SpellWithTransitions::GetTransitionPercentage(bool lockstep) const {
    const Fixed time = GetElapsedTime(lockstep);
    switch (m_spellState) {
        case SpellState::TransitionIn:
            if (m_transitionInDuration <= 0) return Fixed::One;
            return (time - m_transitionInStartTime) / m_transitionInDuration;
        case SpellState::Active:
            return Fixed::One;
        case SpellState::TransitionOut:
            if (m_transitionOutDuration <= 0) return Fixed::Zero;
            return Fixed::One - (time - m_transitionOutStartTime) / m_transitionOutDuration;
        default:
            return Fixed::Zero;
    }
}

// The counterpart for the outer states: it rises over the intro, stays at 1 from the transition in
// to the transition out, and falls over the outro. The intro needs no start time because the timer
// begins at zero with it.
Fixed SpellWithTransitions::GetIntroPercentage(bool lockstep) const {
    const Fixed time = GetElapsedTime(lockstep);
    switch (m_spellState) {
        case SpellState::None:
            return Fixed::Zero;
        case SpellState::Intro:
            return m_introDuration <= 0 ? Fixed::One : time / m_introDuration;
        case SpellState::Outro:
            if (m_outroDuration <= 0) return Fixed::Zero;
            return Fixed::One - (time - m_outroStartTime) / m_outroDuration;
        default:
            return Fixed::One;
    }
}

// --- Shown and heard

void SpellWithTransitions::OnUpdate() {
    PlaceModel(*this);
}

void SpellWithTransitions::PrepareVFX() {
    Present([&] {
        if (!m_multiPartVFX || !IsBattleWatched()) return;
        // The intro's length is not passed on, because the effect is only posed here and starts to
        // play with the transition in.
        m_multiPartVFX->Init(m_transitionInDuration.FloatValue(), m_activeDuration.FloatValue(),
                             m_transitionOutDuration.FloatValue(), m_outroDuration.FloatValue());
        m_multiPartVFX->Sample();
    });
}

void SpellWithTransitions::TriggerScreenShakes(SpellState state) {
    Present([&](BattleShots& shots) {
        // Several entries for one state all fire, and an entry of strength None shakes nothing.
        for (const ScreenShake& shake : m_screenShakes) {
            if (shake.m_stateToShake != state) continue;
            if (shake.m_strength == ShakeStrength::Small) shots.ShakeCamera(CameraShake::Small);
            if (shake.m_strength == ShakeStrength::Medium) shots.ShakeCamera(CameraShake::Medium);
            if (shake.m_strength == ShakeStrength::Big) shots.ShakeCamera(CameraShake::Big);
        }
    });
}

void SpellWithTransitions::OnSpellStateChange_Intro() {
    TriggerScreenShakes(SpellState::Intro);
}

void SpellWithTransitions::OnSpellStateChange_TransitionIn() {
    Present([&](BattleSound& sound) {
        // The loop starts here rather than at the cast, and is stopped as the transition out
        // begins, so intro and outro are without it.
        if (!m_loopingAudio.empty()) sound.SwitchSound(*this, m_loopingAudio, *this, m_audioFadeOut);
        if (m_multiPartVFX && IsBattleWatched()) m_multiPartVFX->Play(MultiPartVFX::c_ownDuration);
    });
    TriggerScreenShakes(SpellState::TransitionIn);
}

void SpellWithTransitions::OnSpellStateChange_Active() {
    TriggerScreenShakes(SpellState::Active);
}

void SpellWithTransitions::OnSpellStateChange_TransitionOut() {
    Present([&](BattleSound& sound) { sound.StopSound(*this, m_audioFadeOut); });
    TriggerScreenShakes(SpellState::TransitionOut);
}

void SpellWithTransitions::OnSpellStateChange_Outro() {
    TriggerScreenShakes(SpellState::Outro);
}
