/*
 * Adds a timed area hit to the teleport. Init puts a listener on the hero's timeline events, and
 * the event whose text equals m_freezeTriggerString applies the status effect and then the damage.
 * The listener lives for one use: completion, disabling and the next Init each remove it.
 */
#include "game/abilities/hero/moves/teleport_and_apply_status_effect.h"

#include "game/abilities/status/apply_aoe.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/kinds/hero_unit.h"

void HeroAbilityCompTeleportAndApplyStatusEffect::Describe(
    engine::TypeBuilder<HeroAbilityCompTeleportAndApplyStatusEffect>& type) {
    type.Class<HeroAbilityCompTeleport>("HeroAbilityCompTeleportAndApplyStatusEffect");
    ENGINE_FIELDS(m_knockbackStrength, m_freezeTriggerString);
}

void HeroAbilityCompTeleportAndApplyStatusEffect::Init(HeroUnit& hero) {
    StopListening();  // to the use before, which the hero may not have finished
    HeroAbilityCompTeleport::Init(hero);
    // The listener holds a bare this, so it must be gone before the component is.
    m_triggerListener = hero.TimelineTriggerEvents_AddListener(
        [this](const AnimationEventTimeLineData& event) { OnTimelineTrigger(event); });
}

void HeroAbilityCompTeleportAndApplyStatusEffect::OnTimelineTrigger(const AnimationEventTimeLineData& event) {
    auto* applier = GetComponent<StatusEffectApply_AOE>();
    // Without a StatusEffectApply_AOE on this object the event does nothing, not even damage.
    if (event.EventParamS != m_freezeTriggerString || !applier) return;
    const FixedVec3 place = m_hero->Position.Current();
    // The applier decides who is affected, and the damage below goes to the units it returns.
    const std::vector<EntityHandle> affected = applier->ApplyStatusEffect(*m_hero, place, {}, false);
    const Fixed damage = m_hero->GetStatValueAsFixed(UnitStatType::AbilityDamage, Fixed(20));
    for (const EntityHandle& victim : affected) {
        m_hero->AttackComponent()->ApplyDamageTo(
            victim.Get(), {.knockback = m_knockbackStrength, .damageOriginPos = place, .customDamageAmount = damage});
    }
    m_hero->TriggerCameraShakeMedium();
}

void HeroAbilityCompTeleportAndApplyStatusEffect::OnCompleted() {
    HeroAbilityCompTeleport::OnCompleted();
    StopListening();
}

void HeroAbilityCompTeleportAndApplyStatusEffect::StopListening() {
    // m_hero is null when Init calls this before the first use.
    if (m_hero) m_hero->TimelineTriggerEvents_RemoveListener(m_triggerListener);
    // Keeps a second call from passing the old token again.
    m_triggerListener = 0;
}
