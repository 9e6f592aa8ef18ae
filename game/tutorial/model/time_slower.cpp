/*
 * Takes game time through a timed slow-down, first to a hold, then either on to zero or back to
 * normal, while the audio snapshot and the lockstep match go along. Begin puts the object in front
 * of whichever one drives time now, OnUpdate watches the deadlines, and Enter applies the scale of
 * a state and works out its deadline. The static s_activeTimeSlower is the head of a chain linked
 * by m_onHoldTimeSlower. The others in the chain are disabled until HandOver takes the head off
 * and wakes the next one.
 */
#include "game/tutorial/model/time_slower.h"

#include <algorithm>
#include <utility>

#include "engine/time/clock.h"
#include "game/audio/mix/audio_mixer_manager.h"
#include "game/core/services/module_log.h"
#include "game/core/services/time_manager.h"
#include "game/sim/commands/lockstep_manager.h"

using QM::TimeManager;

namespace {

// OnDestroyed reaches some of these helpers, when a manager may be gone already, so each asks
// whether its manager is there and does nothing without it.
void SetScale(float scale) {
    if (TimeManager::IsInstanceValid()) TimeManager::Instance()->SetTimeScale(scale);
}
void BlendScale(float scale, float seconds) {
    if (TimeManager::IsInstanceValid()) TimeManager::Instance()->BlendTimeScale(scale, seconds);
}
void LetMatchFollow(bool follows) {
    if (LockstepManager::IsInstanceCreated()) LockstepManager::Instance()->SetFollowsTimeScale(follows);
}
void UseDefaultSnapshot(float seconds) {
    if (AudioMixerManager::IsInstanceValid())
        AudioMixerManager::Instance()->TransitionToSnapshot(AudioMixerManager::DefaultSnapshot(), seconds);
}

}  // namespace

void TutorialTimeSlower::Data::Describe(engine::TypeBuilder<Data>& type) {
    type.Record("TutorialTimeSlower.Data");
    ENGINE_FIELDS(RampDownTime, TimeScale, HoldTime, GotoZeroScale, RampToZeroTime, RampToNormalTime);
}
void TutorialTimeSlower::Describe(engine::TypeBuilder<TutorialTimeSlower>& type) {
    type.Class<engine::Component>("TutorialTimeSlower");
    ENGINE_FIELDS(m_data);
}

void TutorialTimeSlower::Begin() {
    if (IsActive()) return;
    SetEnabled(true);
    m_referenceTimeScale = 1;
    if (s_activeTimeSlower) {
        m_onHoldTimeSlower = s_activeTimeSlower;
        m_onHoldTimeSlower->SetEnabled(false);
        // Taken as it is at this moment, even in the middle of the other's ramp: begun at 0.7,
        // this one puts 0.7 back when it finishes.
        m_referenceTimeScale = TimeManager::Instance()->GetTimeScale();
    }
    s_activeTimeSlower = this;
    LetMatchFollow(true);
    AudioMixerManager::Instance()->TransitionToSnapshot("Tutorial", m_data.RampDownTime);
    Enter(States::RampToHold);
}

void TutorialTimeSlower::Enter(States state) {
    // The deadlines need the unscaled clock, because scaled time slows with the very ramps they
    // measure and stands still at zero.
    const double now = engine::Clock::SinceStartUnscaled();
    // With a TimeScale of 0.5, a reference of 1 gives a hold at 0.5, and a reference of 0.2 gives
    // one at 0.2.
    const float holdScale = std::min(m_data.TimeScale, m_referenceTimeScale);
    m_state = state;
    switch (state) {
        case States::RampToHold:
            m_startTime = now;
            m_holdStartTime = m_startTime + m_data.RampDownTime;
            return BlendScale(holdScale, m_data.RampDownTime);
        case States::Hold:
            // Counted from the planned start and not from now, so a late frame doesn't lengthen
            // the sequence. With the default data and a start at 10, the hold begins at 11 and
            // ends at 14, and zero is due at 17.
            m_holdEndTime = m_holdStartTime + m_data.HoldTime;
            return SetScale(holdScale);
        case States::RampToZero:
            m_zeroScaleTime = m_holdEndTime + m_data.RampToZeroTime;
            return BlendScale(0, m_data.RampToZeroTime);
        case States::ZeroTimescale:
            return SetScale(0);
        case States::RampToNormal:
            UseDefaultSnapshot(m_data.RampToNormalTime);
            // Counted from now, since an abort can lead here before the end of the hold has been
            // worked out.
            m_backToNormalTime = now + m_data.RampToNormalTime;
            return BlendScale(1, m_data.RampToNormalTime);
        case States::Finished:
            SetScale(m_referenceTimeScale);
            return HandOver();
        case States::Inactive:
            return;
    }
}

void TutorialTimeSlower::OnUpdate() {
    // Both requests are cleared whichever is carried out, and the immediate one wins if both were
    // noted.
    const bool abortsAtOnce = std::exchange(m_pendingAbort_Immediate, false);
    const bool abortsByRamp = std::exchange(m_pendingAbort_Ramp, false);
    if (abortsAtOnce) return AbortImmediate();
    // Goes on into the switch, so a ramp of 0 seconds finishes within this same update.
    if (abortsByRamp) Enter(States::RampToNormal);

    // Deadlines aren't moved while the object is on hold. One that passed meanwhile takes effect
    // after waking, and the switch goes one state further per update.
    const double now = engine::Clock::SinceStartUnscaled();
    switch (m_state) {
        case States::RampToHold:
            if (now >= m_holdStartTime) Enter(States::Hold);
            return;
        case States::Hold:
            if (now >= m_holdEndTime) Enter(m_data.GotoZeroScale ? States::RampToZero : States::RampToNormal);
            return;
        case States::RampToZero:
            if (now >= m_zeroScaleTime) Enter(States::ZeroTimescale);
            return;
        case States::RampToNormal:
            if (now >= m_backToNormalTime) Enter(States::Finished);
            return;
        case States::ZeroTimescale:
        case States::Inactive:
        case States::Finished:
            return;
    }
}

// A disabled object is on hold and must not change the scale under the one that runs, so its abort
// is only noted until OnUpdate runs again.
void TutorialTimeSlower::Abort(bool immediate) {
    if (!IsActive()) {
        QM::ModuleLog::Get("TutorialTimeSlower").Write("Aborting an inactive (finished or unstarted) time slower.");
    } else if (!Enabled()) {
        (immediate ? m_pendingAbort_Immediate : m_pendingAbort_Ramp) = true;
    } else if (immediate) {
        AbortImmediate();
    } else {
        AbortUsingRamp();
    }
}
// The scale jumps back at once; only the sound still takes RampToNormalTime to change.
void TutorialTimeSlower::AbortImmediate() {
    SetScale(m_referenceTimeScale);
    m_state = States::Finished;
    UseDefaultSnapshot(m_data.RampToNormalTime);
    HandOver();
}

// Clears the noted aborts so that a later Begin of this object isn't ended by an old one. The
// match goes on following the time scale if another slower takes over.
void TutorialTimeSlower::HandOver() {
    m_pendingAbort_Ramp = m_pendingAbort_Immediate = false;
    s_activeTimeSlower = std::exchange(m_onHoldTimeSlower, nullptr);
    if (s_activeTimeSlower) s_activeTimeSlower->SetEnabled(true);
    LetMatchFollow(static_cast<bool>(s_activeTimeSlower));
}

// Walks down the chain to the object directly in front of this one. If C holds B and B holds A, A
// gets B, while C, the head, gets null.
TutorialTimeSlower* TutorialTimeSlower::HeldBy() const {
    TutorialTimeSlower* holder = s_activeTimeSlower.Get();
    while (holder && holder->m_onHoldTimeSlower != this) holder = holder->m_onHoldTimeSlower.Get();
    return holder;
}
// An object on hold is cut out of the chain, so that if B goes from between C and A, C then holds
// A. The head finishes instead, which restores its reference scale and wakes the next.
void TutorialTimeSlower::OnDestroyed() {
    if (!IsActive()) return;
    if (TutorialTimeSlower* const holder = HeldBy()) {
        holder->m_onHoldTimeSlower = m_onHoldTimeSlower;  // time belongs to the one that runs
    } else {
        Enter(States::Finished);
    }
}
