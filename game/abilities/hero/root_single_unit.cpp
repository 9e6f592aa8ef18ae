/*
 * Picks a victim when the ability starts and puts a spawned spell on it at the animation's impact.
 * The choice is kept in a handle, so the impact acts on that same unit even if another has come
 * nearer meanwhile. The search goes by the same filter, factions and subtypes that the class
 * answers to whoever places its card.
 */
#include "game/abilities/hero/root_single_unit.h"

#include "game/abilities/hero/steps.h"
#include "game/abilities/spells/named/interuptable_status_effect_spell_with_transitions.h"
#include "game/sim/entities/entity_manager.h"
#include "game/units/kinds/unit_tower.h"
#include "game/units/targeting/targeting_component.h"

namespace {

constexpr Fixed c_searchRange = Fixed::CreateFromInt(250);  // the whole arena

}  // namespace

void HeroAbilityCompRootSingleUnit::Describe(engine::TypeBuilder<HeroAbilityCompRootSingleUnit>& type) {
    type.Class<HeroAbilityComponentBase>("HeroAbilityCompRootSingleUnit");
    ENGINE_FIELDS(m_targetingComponent, m_targetGenerals, m_targetTowers, m_excludeThisHeroFromAbilityTargetting);
}

void HeroAbilityCompRootSingleUnit::Init(HeroUnit& hero) {
    HeroAbilityComponentBase::Init(hero);
    // Nearness counts from the target point, while the hero's ability range limits the search from
    // where the hero stands.
    LockstepEntityManager::ClosestQuery nearest{
        .pos = hero.GetAbilityParams().m_targetPos,
        .maxRange = c_searchRange,
        .factions = GetTargetFactionSet(),
        .filter = [this](LockstepEntity& entity) { return FilterUnitTargetable(entity); },
        .maxRangeFromOrigin = hero.GetStatValueAsFixed(UnitStatType::AbilityRange, Fixed::Zero),
        .origin = hero.Position.Current(),
        .targetSubTypes = GetTargetSubTypes()};
    if (m_excludeThisHeroFromAbilityTargetting) nearest.exclude = {&hero};
    m_targetUnit = hero.EntityManager()->GetClosestAttackable(nearest);
}

void HeroAbilityCompRootSingleUnit::OnImpactEvent() {
    LockstepEntity* target = m_targetUnit.Get();
    // The victim may have gone or died between the start and the impact; then nothing is spawned.
    if (!target || target->Attackable()->IsDead) return;
    LockstepEntity* spawned = HeroAbilitySteps::SpawnWithHeroStats(
        *m_hero, HeroAbilitySteps::UnitIdToSpawn(*m_hero), target->Position.Current(), EntitySpawnType::Default);
    // Null when nothing was spawned or when the named unit is no such spell; a unit of another
    // kind stays, without a victim assigned.
    auto* spell = dynamic_cast<InteruptableStatusEffect_SpellWithTransitions*>(spawned);
    if (spell) spell->AssignTarget(target->AsUnit());
}

bool HeroAbilityCompRootSingleUnit::FilterUnitTargetable(LockstepEntity& ent) const {
    UnitBase* unit = ent.AsUnit();
    if (!unit || !unit->IsAttackable()) return false;
    if (unit->AsGeneral() && !m_targetGenerals) return false;
    if (dynamic_cast<UnitTower*>(unit) && !m_targetTowers) return false;
    // A hero in the middle of its own ability is refused; units that aren't heroes pass.
    return !unit->AsHero() || !unit->AsHero()->IsHeroAbilityInProgress();
}

EntityFactionSet HeroAbilityCompRootSingleUnit::GetTargetFactionSet() const {
    return m_targetingComponent->GetTargetFactionSet();
}

UnitSubTypes HeroAbilityCompRootSingleUnit::GetTargetSubTypes() const {
    return m_targetingComponent->GetTargetSubTypes();
}
