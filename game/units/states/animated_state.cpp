/*
 * Runs one animation timeline for a unit state and turns its events into effects, sounds, looks,
 * voice lines and calls to the state or unit. A derived state starts a timeline and must call
 * AdvanceTimeline from its own update, since nothing here advances it unasked. The rights given at
 * construction decide which guarded events are let through, and virtual methods let a state change
 * where effects appear and what an impact or trigger does. At most one timeline exists at a time.
 */
#include "game/units/states/animated_state.h"

#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/animation/animation_event_timeline_progression.h"
#include "game/units/animation/unit_effects_manager.h"
#include "game/units/kinds/unit_base.h"

void BT_AnimatedState::Describe(engine::TypeBuilder<BT_AnimatedState>& type) {
    type.Class<BT_UnitState>("BT_AnimatedState");
}

BT_AnimatedState::BT_AnimatedState(EventRights rights) : m_rights(rights) {
    m_animEventsTriggeredThisUpdate.reserve(4);
}
// Defined here, where the progression type is complete, because the unique_ptr must be able to
// delete it.
BT_AnimatedState::~BT_AnimatedState() = default;

void BT_AnimatedState::Init() {
    BT_UnitState::Init();
    StopTimeline();
}

void BT_AnimatedState::PlayTimeline(std::string_view animationSet, int variant, Fixed speed, bool looping) {
    StopTimeline();
    const AnimationSet* set = m_unit->FindAnimationSet(animationSet);
    // The old timeline is already gone, so an unknown set or a variant outside 0 to size - 1
    // leaves none running.
    if (!set || variant < 0 || variant >= std::ssize(set->Timelines)) return;
    m_timeline = std::make_unique<AnimationEventTimeLineProgression>(*set, variant, speed, looping);
}

void BT_AnimatedState::PlayRandomTimeline(std::string_view animationSet, bool looping) {
    const AnimationSet* set = m_unit->FindAnimationSet(animationSet);
    // Returns before PlayTimeline, so without variants nothing is drawn and a timeline already
    // running goes on.
    if (!set || set->Timelines.empty()) return;
    const int variant = LockstepManager::Instance()->GameRNG().Range(0, static_cast<int>(set->Timelines.size()));
    PlayTimeline(animationSet, variant, Fixed::One, looping);
}

void BT_AnimatedState::StopTimeline() {
    m_timeline.reset();
}

void BT_AnimatedState::AdvanceTimeline() {
    if (!m_timeline || !m_timeline->ProgressTimings(TimeStep(), m_animEventsTriggeredThisUpdate)) return;
    for (const AnimationEventTimeLineData* event : m_animEventsTriggeredThisUpdate) CarryOut(*event);
}

std::int32_t BT_AnimatedState::TimelineHash() const {
    if (!m_timeline) return 0;
    // For example, integer values 1 and 4 with variant 2 give 1 ^ 4 ^ 2 = 7.
    return m_timeline->GetProgress().IntValue() ^ m_timeline->GetDuration().IntValue() ^
           m_timeline->GetAnimVariantIdx();
}

// --- Events

void BT_AnimatedState::CarryOut(const AnimationEventTimeLineData& event) {
    using enum AnimationEventTimeLine::AnimationEventType;
    const std::string& name = event.EventParamS;
    switch (event.EventType) {
        case VFX:
            return ShowEffect(event);
        case SFX:
            return Present([&](BattleSound& sound) { sound.PlaySoundOn(name, *m_unit); });
        case Impact:
            return OnImpactEvent();
        case Dissolve:
            // Without the right the event is dropped silently; effects, sounds and impacts need no
            // such right.
            if (!m_rights.dissolves) return;
            return Present([&](BattleLooks& looks) { looks.StartDissolve(*m_unit, event.EffectSeconds()); });
        case Reveal:
            if (!m_rights.reveals) return;
            return Present([&](BattleLooks& looks) { looks.StartReveal(*m_unit, event.EffectSeconds()); });
        case Trigger:
            if (m_rights.triggers) OnTriggerEvent(event);
            return;
        case VO:
            if (m_rights.speaks) m_unit->PlayVO(name, event.Force);
            return;
    }
}

void BT_AnimatedState::ShowEffect(const AnimationEventTimeLineData& event) const {
    UnitEffectsManager* effects = m_unit->UnitFX();
    if (!effects || !ShowsEffects()) return;
    const engine::Quat turn = m_rights.turnsEffects ? m_unit->Orientation.CurrentAsQuaternion() : engine::Quat();
    effects->PlayEffectGroup(event.EventParamS, EffectPlace(event).ToVector3(), turn);
}

FixedVec3 BT_AnimatedState::EffectPlace(const AnimationEventTimeLineData& /*event*/) const {
    return m_unit->Position.Current();
}

void BT_AnimatedState::OnTriggerEvent(const AnimationEventTimeLineData& event) {
    m_unit->OnTimelineTriggerEvent(event);
}
