#pragma once

#include <string>
#include <vector>

#include "game/battleview/effects/multi_part_vfx.h"
#include "game/sim/entities/entity.h"

// A spell in five timed phases: it arrives, grows, acts, shrinks and fades, then it is gone. One phase ends in a frame
// at most, so each lasts a frame or more; a late one catches up.
class SpellWithTransitions : public LockstepEntity {
public:
    static void Describe(engine::TypeBuilder<SpellWithTransitions>& type);

    enum class SpellState { None, Intro, TransitionIn, Active, TransitionOut, Outro };

    enum class ShakeStrength { None, Small, Medium, Big };
    struct ScreenShake {
        static void Describe(engine::TypeBuilder<ScreenShake>& type);

        SpellState m_stateToShake = SpellState::None;
        ShakeStrength m_strength = ShakeStrength::None;
    };

    void Init(LockstepEntity* parent, FixedVec3 target) override;
    void LockstepSimulate(Fixed timeStep) override;
    void OnUpdate() override;
    bool ExcitesBattlefield() const override { return true; }

    SpellState GetSpellState() const { return m_spellState; }
    // With `lockstep` as simulated, else as drawn: a view must not read the former, nor the simulation the latter.
    Fixed GetTransitionPercentage(bool lockstep) const;  // how far the area is open; not clamped
    Fixed GetIntroPercentage(bool lockstep) const;
    Fixed GetElapsedTime(bool lockstep) const;

    // Seconds.
    Fixed IntroDuration() const { return m_introDuration; }
    Fixed TransitionInDuration() const { return m_transitionInDuration; }
    Fixed TransitionOutDuration() const { return m_transitionOutDuration; }
    Fixed ActiveDuration() const { return m_activeDuration; }

protected:
    // --- What kinds of spell change. Init calls the first three, before the overriding class's own Init goes on.
    virtual void InitActiveDuration();
    virtual void CalculateStateTimings();
    virtual void OnSpellStateChange_Intro();
    virtual void OnSpellStateChange_TransitionIn();
    virtual void OnSpellStateChange_Active();
    virtual void OnSpellStateChange_TransitionOut();
    virtual void OnSpellStateChange_Outro();
    // Each frame of their phase.
    virtual void State_Intro() {}
    virtual void State_TransitionIn() {}
    virtual void State_Active() {}
    virtual void State_TransitionOut() {}
    virtual void State_Outro() {}

    // The stat covers the time in which the area opens, too.
    void SetActiveDurationFrom(UnitStatType stat);
    // A repeat: the clock, then the phase.
    void RewindToTransitionIn();
    void BeginTransitionIn();

    MultiPartVFX* VFX() const { return m_multiPartVFX.Get(); }  // may be none
    bool SkipsActivePhase() const { return m_skipActivePhase; }

    Fixed m_introDuration;

private:
    void PrepareVFX();
    void TriggerScreenShakes(SpellState state);

    // --- Content
    Fixed m_transitionInDuration;
    bool m_skipActivePhase = false;
    Fixed m_transitionOutDuration;
    Fixed m_outroDuration;
    std::string m_loopingAudio;  // from the start of TransitionIn to that of TransitionOut
    float m_audioFadeOut = 2;    // seconds
    bool m_alignAlongZ = false;  // in place of facing as its caster does
    engine::Ref<MultiPartVFX> m_multiPartVFX;
    std::vector<ScreenShake> m_screenShakes;

    // --- This cast. Times are elapsed seconds.
    Fixed m_activeDuration;
    LockstepScalar m_overallTimer;
    SpellState m_spellState = SpellState::None;
    Fixed m_transitionInStartTime;
    Fixed m_activeStartTime;
    Fixed m_transitionOutStartTime;
    Fixed m_outroStartTime;
    Fixed m_finishTime;
};
const engine::EnumTable& EnumTableOf(SpellWithTransitions::SpellState);
const engine::EnumTable& EnumTableOf(SpellWithTransitions::ShakeStrength);
