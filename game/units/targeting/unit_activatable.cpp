/*
 * Takes a unit out of the battle while it is dormant and brings it back when it wakes. Init and
 * OnFinishSpawn switch options on from the deactivation mask, OnStopBeingInactive lifts those in
 * the activation mask, and all three go through Apply. A listener on the animation timeline notes
 * when the waking animation has got far enough.
 */
#include "game/units/targeting/unit_activatable.h"

#include "game/units/animation/unit_effects_manager.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/health/status_effects.h"
#include "game/units/movement/lockstep_collider.h"

using Options = UnitActivatable::InactiveOptions;

const engine::EnumTable& EnumTableOf(Options) {
    static constexpr engine::EnumMember members[] = {
        {"None", 0},          {"DisableCollisions", 1}, {"StopBeingAvoided", 2},
        {"NotTargetable", 4}, {"Invincible", 8},        {"StatusEffectImmune", 16},
        {"All", 31}};
    static constexpr engine::EnumTable table{"InactiveOptions", members, true};
    return table;
}

static constexpr bool Has(Options options, Options option) {
    return (static_cast<int>(options) & static_cast<int>(option)) != 0;
}

// Keeps those of the listed options that are also set: with NotTargetable and Invincible set (12),
// and DisableCollisions and Invincible listed, the result is 8.
static constexpr Options Among(Options options, std::initializer_list<Options> some) {
    int chosen = 0;
    for (const Options option : some) chosen |= static_cast<int>(options) & static_cast<int>(option);
    return static_cast<Options>(chosen);
}

void UnitActivatable::Describe(engine::TypeBuilder<UnitActivatable>& type) {
    type.Class<UnitBase>("UnitActivatable");
    ENGINE_FIELDS(m_triggerFlagsAfterSpawn, m_optionsOnDeactivate, m_optionsOnActivate, m_activateOnDeath,
                  m_vfxOnExitInactive, m_useIdleAlternative);
}

void UnitActivatable::Init(LockstepEntity* parent, FixedVec3 target) {
    UnitBase::Init(parent, target);
    if (engine::Animator* animator = GetAnimator()) animator->SetBool("UseIdleAlternative", m_useIdleAlternative);
    // NotTargetable is left out here, as OnFinishSpawn applies it in either case.
    if (!m_triggerFlagsAfterSpawn) {
        Apply(Among(m_optionsOnDeactivate, {Options::DisableCollisions, Options::StopBeingAvoided, Options::Invincible,
                                            Options::StatusEffectImmune}),
              true);
    }
    // Init runs again for a new life, so both flags have to go back; otherwise OnFinishSpawn and
    // OnDeath could take the unit for one that has already woken.
    m_onStopBeingInactiveTriggered = false;
    m_finishedActivating = false;
    TimelineTriggerEvents_RemoveListener(m_activationListener);  // of the life before
    m_activationListener = TimelineTriggerEvents_AddListener(
        [this](const AnimationEventTimeLineData& event) { OnActivateAnimationFinished(event); });
}

void UnitActivatable::OnFinishSpawn() {
    UnitBase::OnFinishSpawn();
    // The unit may have been woken during its spawn, and applying the options now would make it
    // dormant again.
    if (!m_triggerFlagsAfterSpawn && m_onStopBeingInactiveTriggered) return;
    Apply(Among(m_optionsOnDeactivate, {Options::NotTargetable, Options::DisableCollisions, Options::StopBeingAvoided}),
          true);
}

void UnitActivatable::OnStopBeingInactive() {
    // An option that is in the deactivation mask but not in this one stays in force after waking.
    Apply(m_optionsOnActivate, false);
    if (!m_vfxOnExitInactive.empty() && UnitFX()) {
        UnitFX()->PlayEffectGroup(m_vfxOnExitInactive, true, &transform(), {}, -1);
    }
    m_onStopBeingInactiveTriggered = true;
}

int UnitActivatable::OnDeath() {
    // The flag keeps a unit that woke earlier from playing its waking effect a second time as it
    // dies.
    if (m_activateOnDeath && !m_onStopBeingInactiveTriggered) OnStopBeingInactive();
    return UnitBase::OnDeath();
}

// `dormant` is the state to bring about, and some setters take its opposite: going dormant turns
// invincibility on but collisions off. Options that are not named keep their state.
void UnitActivatable::Apply(Options options, bool dormant) {
    LockstepCollider* collider = LockstepCollider::Of(*this);
    LockstepAttackable* attackable = LockstepAttackable::Of(*this);
    if (Has(options, Options::DisableCollisions) && collider) collider->SetEnableUnitCollisions(!dormant);
    if (Has(options, Options::StopBeingAvoided)) SetShouldBeLocalAvoided(!dormant);
    if (Has(options, Options::NotTargetable)) SetIsTargetable(!dormant);
    if (Has(options, Options::Invincible) && attackable) attackable->SetInvincible(dormant);
    if (Has(options, Options::StatusEffectImmune)) GetStatusEffectManager()->Enabled = !dormant;
}

void UnitActivatable::OnActivateAnimationFinished(const AnimationEventTimeLineData& event) {
    using Type = AnimationEventTimeLine::AnimationEventType;
    if (event.EventType == Type::Trigger && event.EventParamS == "finishedActivating") m_finishedActivating = true;
}
