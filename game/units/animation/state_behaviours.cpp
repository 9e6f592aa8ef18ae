#include "game/units/animation/state_behaviours.h"

#include <algorithm>

#include "game/battleview/effects/effect_random.h"
#include "game/units/attacks/attack_over_time_component.h"
#include "game/units/kinds/unit_base.h"

void AnimatorTurnOffParameter::Describe(engine::TypeBuilder<AnimatorTurnOffParameter>& type) {
    type.Class<engine::StateBehaviour>("AnimatorTurnOffParameter");
    ENGINE_FIELDS(m_parameter, m_exceptionForAnimOverlappingAttack, m_turnOffAtEnd);
}

const AttackOverTimeComponent* AnimatorTurnOffParameter::ExceptedAttack() const {
    if (!m_unit || !m_exceptionForAnimOverlappingAttack || m_parameter != "Attack") return nullptr;
    return dynamic_cast<const AttackOverTimeComponent*>(m_unit->AttackComponent());
}

void AnimatorTurnOffParameter::OnStateEntered(engine::Animator& animator, const engine::AnimatorStateInfo&, int) {
    if (!m_unit) m_unit = animator.sceneObject().GetComponentAbove<UnitBase>();
    const AttackOverTimeComponent* const attack = ExceptedAttack();
    const bool overlaps = attack && (!m_unit->NewAttackAnimEachAttack() || attack->UseContinuousAttack());
    if (!m_turnOffAtEnd && !overlaps) animator.SetBool(m_parameter, false);
}

void AnimatorTurnOffParameter::OnStateUpdate(engine::Animator& animator, const engine::AnimatorStateInfo& state, int) {
    const AttackOverTimeComponent* const attack = ExceptedAttack();
    const bool lostTarget =
        attack && !attack->UseContinuousAttack() && !m_unit->NewAttackAnimEachAttack() && !attack->BT_CanAttack();
    if (lostTarget || (m_turnOffAtEnd && state.normalizedTime >= 0.95)) animator.SetBool(m_parameter, false);
}

void BlendAnimLayerWeight::Describe(engine::TypeBuilder<BlendAnimLayerWeight>& type) {
    type.Class<engine::StateBehaviour>("BlendAnimLayerWeight");
    ENGINE_FIELDS(m_weight);
}

void BlendAnimLayerWeight::OnStateEntered(engine::Animator& animator, const engine::AnimatorStateInfo&, int layer) {
    m_srcWeight = animator.LayerWeight(layer);
}

void BlendAnimLayerWeight::OnStateUpdate(engine::Animator& animator, const engine::AnimatorStateInfo& state,
                                         int layer) {
    if (!animator.IsInTransition(layer)) return animator.SetLayerWeight(layer, m_weight);
    if (animator.NextState(layer).fullHash != state.fullHash) return;
    const float progress = std::clamp(animator.TransitionProgress(layer), 0.0f, 1.0f);
    animator.SetLayerWeight(layer, engine::Lerp(m_srcWeight, m_weight, progress));
}

void RandomizeAnimCycleOffset::Describe(engine::TypeBuilder<RandomizeAnimCycleOffset>& type) {
    type.Class<engine::StateBehaviour>("RandomizeAnimCycleOffset");
}

void RandomizeAnimCycleOffset::OnStateEntered(engine::Animator& animator, const engine::AnimatorStateInfo&, int) {
    animator.SetFloat("CycleOffset", EffectRandom().Range01().FloatValue());
}

void AnimatorOverrideMultiplierValues::Describe(engine::TypeBuilder<AnimatorOverrideMultiplierValues>& type) {
    type.Record("AnimatorOverrideMultiplierValues");
    ENGINE_FIELDS(LocomotionMultiplier, AttackMultiplier, DeathMultiplier, IdleMultiplier, HeroAbilityMultiplier);
}
