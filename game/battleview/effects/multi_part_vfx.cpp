/*
 * Runs an effect through its stages on one progress value that goes from 0 to 1. MultiPartVFX
 * resets and starts its MultiPartVFXData, then feeds it the frame time. Each Update begins at most
 * one stage, advances the progress and steps the particles of the stages that have begun. Once the
 * progress has reached 1, Stop hides the effects and calls back the component, which may send its
 * object to the pool. MultiPartVFXData::Play does not rewind, so a restart in mid-run needs
 * ResetProgress first.
 */
#include "game/battleview/effects/multi_part_vfx.h"

#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"
#include "game/battleview/effects/animation_vfx.h"
#include "game/battleview/effects/particles_vfx.h"
#include "game/battleview/effects/pooled_vfx.h"

// The values are single bits, so EnabledStates can hold several: 5 enables intro and outro but not
// the centre.
const engine::EnumTable& EnumTableOf(VFXTimeline::VFXEnabledState) {
    static constexpr engine::EnumMember members[] = {{"None", 0}, {"Intro", 1}, {"Center", 2}, {"Outro", 4}};
    static constexpr engine::EnumTable table{"VFXEnabledState", members, true};
    return table;
}

void VFXTimelineTransition::Describe(engine::TypeBuilder<VFXTimelineTransition>& type) {
    type.Record("VFXTimelineTransition");
    ENGINE_FIELDS(StopVFX);
}

void VFXTimeline::Describe(engine::TypeBuilder<VFXTimeline>& type) {
    type.Record("VFXTimeline");
    ENGINE_FIELDS(EnabledStates, VFXIntro, VFXCenter, VFXOutro, VFXIntroCenterTransition, VFXCenterOutroTransition);
}

// --- One run

void MultiPartVFXData::Describe(engine::TypeBuilder<MultiPartVFXData>& type) {
    type.Record("MultiPartVFXData");
    ENGINE_FIELDS(m_effectsTimeline, IntroDuration, CenterDuration, OutroDuration, CooldownDuration);
}

template <class Do>
void MultiPartVFXData::ForEachEffect(const Do& act) const {
    if (m_effectsTimeline.VFXIntro) act(*m_effectsTimeline.VFXIntro, Stage::Intro);
    if (m_effectsTimeline.VFXCenter) act(*m_effectsTimeline.VFXCenter, Stage::Center);
    if (m_effectsTimeline.VFXOutro) act(*m_effectsTimeline.VFXOutro, Stage::Outro);
}

void MultiPartVFXData::Init(float intro, float center, float outro, float cooldown) {
    IntroDuration = intro;
    CenterDuration = center;
    OutroDuration = outro;
    CooldownDuration = cooldown;
    ForEachEffect([](UnitAttachedVFX& effect, Stage) { effect.Init(); });
    RefreshNormalizedTimes();
}

// With the default lengths the total is 7 s: the centre starts at 0.25 / 7 = 0.036, the outro at
// 2.75 / 7 = 0.393, the cooldown at 3 / 7 = 0.429. If the total is 0, the fraction and all starts
// are 0, which Update treats as the end.
void MultiPartVFXData::RefreshNormalizedTimes() {
    const float total = IntroDuration + CenterDuration + OutroDuration + CooldownDuration;
    m_normalizedFraction = total > 0 ? 1 / total : 0;
    const UnitAttachedVFX* const intro = m_effectsTimeline.VFXIntro.Get();
    m_normalizedIntroStartTime = (intro ? intro->Delay() : 0) * m_normalizedFraction;
    m_normalizedCenterStartTime = IntroDuration * m_normalizedFraction;
    m_normalizedOutroStartTime = (IntroDuration + CenterDuration) * m_normalizedFraction;
    m_normalizedCooldownStartTime = (IntroDuration + CenterDuration + OutroDuration) * m_normalizedFraction;
}

void MultiPartVFXData::ResetProgress() {
    m_timelineProgress = 0;
    m_isPlaying = false;
    m_currentState = 0;
}

void MultiPartVFXData::ToggleActiveStates(Stage state, bool add) {
    // Intro and centre begun make 1 | 2 = 3; taking the centre away again leaves 1.
    m_currentState = add ? m_currentState | static_cast<int>(state) : m_currentState & ~static_cast<int>(state);
}

void MultiPartVFXData::SetAutoRandomSeed(bool automatic) const {
    ForEachEffect([&](UnitAttachedVFX& effect, Stage) {
        if (auto* const particles = dynamic_cast<ParticlesVFX*>(&effect)) particles->SetAutoRandomSeed(automatic);
    });
}

void MultiPartVFXData::Play(std::function<void()> onFinished) {
    // A callback still waiting from an earlier run is replaced here without being called.
    m_onFinished = std::move(onFinished);
    ForEachEffect([](UnitAttachedVFX& effect, Stage) { effect.Reset(); });
    m_isPlaying = true;
}

void MultiPartVFXData::Sample() const {
    if (m_effectsTimeline.VFXIntro) m_effectsTimeline.VFXIntro->Sample();
}

bool MultiPartVFXData::IsDue(Stage stage, float from, float to) const {
    // The start belongs to the stage, the end to the next one. A stage of no length therefore has
    // an empty window and is never due, and one long frame can jump over a short stage altogether.
    return !HasBegun(stage) && m_timelineProgress >= from && m_timelineProgress < to;
}

void MultiPartVFXData::Begin(Stage stage, UnitAttachedVFX* effect, float seconds) {
    // Marked even if the effect is missing or disabled, or the stage would come due again on every
    // update of its window.
    ToggleActiveStates(stage, true);
    if (!effect || !IsStateEnabled(stage)) return;
    // Fits the clip to the stage: a duration of 1 s in a stage of 0.25 s gives speed 4. The
    // divisor is not 0, since a stage without length is never due.
    if (auto* const clip = dynamic_cast<AnimationVFX*>(effect)) clip->SetSpeed(clip->GetIntroAnimDuration() / seconds);
    effect->Play();
}

void MultiPartVFXData::Update(float seconds) {
    if (!m_isPlaying) return;
    // The progress is a fraction, so it keeps its value when a length changes: a run that is half
    // over stays half over, of the new total.
    RefreshNormalizedTimes();
    const VFXTimeline& stages = m_effectsTimeline;
    if (IsDue(Stage::Intro, m_normalizedIntroStartTime, m_normalizedCenterStartTime)) {
        // A disabled intro stays unmarked; this branch is then taken without effect until the
        // centre is due.
        if (IsStateEnabled(Stage::Intro)) Begin(Stage::Intro, stages.VFXIntro.Get(), IntroDuration);
    } else if (IsDue(Stage::Center, m_normalizedCenterStartTime, m_normalizedOutroStartTime)) {
        if (stages.VFXIntroCenterTransition.StopVFX && stages.VFXIntro) stages.VFXIntro->Hide();
        Begin(Stage::Center, stages.VFXCenter.Get(), CenterDuration);
    } else if (IsDue(Stage::Outro, m_normalizedOutroStartTime, m_normalizedCooldownStartTime)) {
        if (stages.VFXCenterOutroTransition.StopVFX && stages.VFXCenter) stages.VFXCenter->Hide();
        Begin(Stage::Outro, stages.VFXOutro.Get(), OutroDuration);
    } else if (m_timelineProgress >= 1 || m_normalizedFraction == 0) {
        return Stop();
    }
    // Added after the checks, so the first update sees progress 0 and the end is noticed one
    // update after 1 is reached.
    m_timelineProgress += m_normalizedFraction * seconds;

    // Stages stay marked until the reset, so the particles of earlier ones are stepped on through
    // the later stages and the cooldown.
    ForEachEffect([&](UnitAttachedVFX& effect, Stage stage) {
        auto* const particles = dynamic_cast<ParticlesVFX*>(&effect);
        if (particles && HasBegun(stage)) particles->Simulate(seconds);
    });
}

void MultiPartVFXData::Stop() {
    ResetProgress();
    ForEachEffect([](UnitAttachedVFX& effect, Stage) { effect.Hide(); });
    // The callback is taken out before it is called, so it runs once per Play and may itself start
    // a new run with another callback.
    if (const auto onFinished = std::exchange(m_onFinished, {})) onFinished();
}

// --- The component

void MultiPartVFX::Describe(engine::TypeBuilder<MultiPartVFX>& type) {
    type.Class<engine::Component>("MultiPartVFX");
    ENGINE_FIELDS(m_returnToPoolOnFinish, m_multiPartVFXData);
}

void MultiPartVFX::Init(float introDuration, float centerDuration, float outroDuration, float cooldownDuration) {
    m_multiPartVFXData.Init(introDuration, centerDuration, outroDuration, cooldownDuration);
}

void MultiPartVFX::Play(float duration) {
    if (duration != c_ownDuration) m_multiPartVFXData.CenterDuration = duration;
    // Update refreshes too, but a SkipToOutro before the first update already needs the outro
    // start that fits the new length.
    RefreshNormalizedTimes();
    m_multiPartVFXData.ResetProgress();
    m_multiPartVFXData.SetAutoRandomSeed(false);
    m_multiPartVFXData.Play([this] { OnFinished(); });
}

void MultiPartVFX::OnUpdate() {
    m_multiPartVFXData.Update(engine::Clock::DeltaTime());
}

void MultiPartVFX::OnFinished() {
    // A SpawnedPoolableMultiPartVFX is not found by this; it returns its object itself once the
    // run is over.
    if (m_returnToPoolOnFinish && GetComponent<SpawnedPoolableVFX>()) QM::PoolManager::ReturnToPool(&sceneObject());
}
