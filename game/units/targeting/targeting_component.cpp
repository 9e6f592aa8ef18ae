/*
 * Turns a configured priority, which speaks of enemy and friendly, into actual factions as seen
 * from its own entity, and passes on the unit kinds. Without a priority no faction is added and
 * the kinds are None. Both results also go into the sync hash.
 */
#include "game/units/targeting/targeting_component.h"

#include "engine/fixed/lock_step_entity_hash.h"

void TargetingComponent::Describe(engine::TypeBuilder<TargetingComponent>& type) {
    type.Class<ComponentBase>("TargetingComponent");
    ENGINE_FIELDS(m_targetingPriority);
}

EntityFactionSet TargetingComponent::GetTargetFactionSet() const {
    using Side = ::BaseTargetingPriority::TargetFactionsEnum;
    EntityFactionSet factions;
    if (!m_targetingPriority) return factions;
    const EntityFaction own = m_entity->Faction();
    // This assigns the whole set, so it has to come before the friendly case, which adds to it;
    // the other way round, the own faction would be lost.
    if (m_targetingPriority->Targets(Side::Enemy)) factions = EntityFactionSet::EverythingExcept(own);
    if (m_targetingPriority->Targets(Side::Friendly)) factions.Add(own);
    return factions;
}

UnitSubTypes TargetingComponent::GetTargetSubTypes() const {
    return m_targetingPriority ? m_targetingPriority->TargetUnitSubTypes : UnitSubTypes::None;
}

void TargetingComponent::CollectTargetingPriorities(std::vector<const TargetingPriority*>& priorities) const {
    priorities.push_back(m_targetingPriority.Get());
}

void TargetingComponent::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    hash.Add(GetTargetFactionSet().Factions() ^ static_cast<std::int32_t>(GetTargetSubTypes()),
             EntitySyncHashID::ComponentAltTargeting);
}
