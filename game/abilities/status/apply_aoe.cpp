/*
 * Finds the attackables around a point and puts the status effect on those that are units. The
 * search takes factions and subtypes from the targeting component, and the range from the content
 * or from a stat of the source. The affected units gather in one member list, to which callers get
 * a reference, so a result holds until the next application.
 */
#include "game/abilities/status/apply_aoe.h"

#include "game/units/kinds/unit_base.h"
#include "game/units/targeting/targeting_component.h"

void StatusEffectApply_AOE::Describe(engine::TypeBuilder<StatusEffectApply_AOE>& type) {
    type.Class<StatusEffectApply_Base>("StatusEffectApply_AOE");
    ENGINE_FIELDS(m_targetingComponent, m_getRangeFromDef, m_aoeRange, m_radiusCheckType);
}

void StatusEffectApply_AOE::ApplyStatusEffect() {
    ApplyStatusEffect(*m_entity, m_entity->Position.Current(), {}, false);
}

const std::vector<EntityHandle>& StatusEffectApply_AOE::ApplyStatusEffect(LockstepEntity& sourceEntity,
                                                                          FixedVec3 originPos,
                                                                          const EntityFilterFunction& filterFunction,
                                                                          bool affectSelf) {
    // The stat overwrites the member itself, so the last source's range stays in place until
    // another application replaces it.
    if (const StatusEffectData* const data = EffectData(); data && m_getRangeFromDef)
        m_aoeRange = sourceEntity.GetStatValueAsFixed(data->m_valueData.RangeStatType, Fixed());
    std::vector<LockstepEntity*> found;
    sourceEntity.EntityManager()->GetAllAttackablesInsideRadius(
        {.pos = originPos,
         .searchRangeOuter = m_aoeRange,
         .factions = m_targetingComponent->GetTargetFactionSet(),
         .affectedSubtypes = m_targetingComponent->GetTargetSubTypes(),
         .sourceEntity = affectSelf ? nullptr : &sourceEntity,
         .checkType = m_radiusCheckType,
         .filter = filterFunction},
        found);
    // ApplyStatusEffectToList only appends, so without this the result would still hold the units
    // of earlier applications.
    m_cachedNewUnits.clear();
    return ApplyStatusEffectToList(found, sourceEntity);
}

const std::vector<EntityHandle>& StatusEffectApply_AOE::ApplyStatusEffectToList(
    const std::vector<LockstepEntity*>& targetEntities, LockstepEntity& sourceEntity) {
    for (LockstepEntity* const target : targetEntities) {
        UnitBase* const unit = target->AsUnit();
        if (!unit) continue;
        ApplyStatusEffectToUnit(sourceEntity, *unit);
        m_cachedNewUnits.emplace_back(target);
    }
    return m_cachedNewUnits;
}
