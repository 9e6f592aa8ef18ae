/*
 * Turns a timeline event with the parameter "DeathDamage" into one area attack. It gathers the
 * attackables around the hero that fit the targeting component's factions and subtypes, then hands
 * the whole list to the hero's attack component with the DeathDamage stat as the amount.
 */
#include "game/abilities/passives/death_damage_passive_ability_component.h"

#include "game/sim/entities/entity_manager.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/targeting/targeting_component.h"

void DeathDamagePassiveAbilityComponent::Describe(engine::TypeBuilder<DeathDamagePassiveAbilityComponent>& type) {
    type.Class<HeroPassiveAbilityComponentBase>("DeathDamagePassiveAbilityComponent");
    ENGINE_FIELDS(m_targetingComponent);
}

void DeathDamagePassiveAbilityComponent::OnTimelineTriggerEvent(const AnimationEventTimeLineData& event) {
    // The event alone sets the moment, so an animation that sends it twice strikes twice. A hero
    // without an attack component has nothing to deal the damage with.
    if (event.EventParamS != "DeathDamage" || !m_hero->HasAttackComponent()) return;
    const FixedVec3 place = m_hero->Position.Current();
    std::vector<LockstepEntity*> victims;
    m_entityMgr->GetAllAttackablesInsideRadius(
        {.pos = place,
         .searchRangeOuter = m_hero->GetStatValueAsFixed(UnitStatType::DeathDamageRange, Fixed()),
         .factions = m_targetingComponent->GetTargetFactionSet(),
         .affectedSubtypes = m_targetingComponent->GetTargetSubTypes(),
         .sourceEntity = m_hero},
        victims);
    m_hero->AttackComponent()->ApplyDamageToList(
        victims, {.damageOriginPos = place,
                  .customDamageAmount = m_hero->GetStatValueAsFixed(UnitStatType::DeathDamage, Fixed())});
}
