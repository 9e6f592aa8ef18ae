/*
 * Holds what target areas of different shapes share: an origin, a degree of opening and the test
 * of who counts as a target. Init comes first, since the other methods lean on the entity it looks
 * up. A derived zone then supplies bounds to FindInRectangle, which hands the faction set, the
 * subtypes and EntityFilterFunction to the entity manager and refills the zone's one list.
 */
#include "game/abilities/zones/target_zone.h"

#include "game/units/targeting/unit_activatable.h"

const engine::EnumTable& EnumTableOf(TargetZone::ZoneOrigin) {
    static constexpr engine::EnumMember members[] = {{"Entity", 0}, {"Manual", 1}};
    static constexpr engine::EnumTable table{"ZoneOrigin", members};
    return table;
}

void TargetZone::Describe(engine::TypeBuilder<TargetZone>& type) {
    type.Class<engine::Component>("TargetZone");
    ENGINE_FIELDS(m_targetingComponent, m_originMode, m_allowTargetFactionOverride, m_targetMustBeActive, m_zoneOrigin);
}

void TargetZone::Init(const UnitDefinition* /*unitDef*/, LockstepEntityReference* parent) {
    m_entity = GetComponent<LockstepEntity>();
    m_parent = parent ? parent->Entity() : nullptr;
    m_activeAreaPosition = m_entity->Position.CurrentClamped();
    m_transitionPercent = Fixed::One;
}

void TargetZone::SetTransitionPercent(Fixed percent, bool transitioningOut) {
    m_transitioningOut = transitioningOut;
    m_transitionPercent = Fixed::Clamp01(percent);
}

void TargetZone::SetOrigin(FixedVec3 origin) {
    // Leaving Entity mode turns later FollowEntity calls into no-ops, so the origin stays here
    // however the entity moves.
    m_originMode = ZoneOrigin::Manual;
    m_zoneOrigin = origin;
}

void TargetZone::FollowEntity() {
    if (m_originMode == ZoneOrigin::Entity) m_zoneOrigin = m_entity->Position.Current();
}

EntityFactionSet TargetZone::GetTargetFactionSet() const {
    // Both must agree, the zone and the entity; otherwise the targeting component decides.
    if (m_allowTargetFactionOverride && m_entity->TargetAnyFaction()) return EntityFactionSet::Everything();
    return m_targetingComponent->GetTargetFactionSet();
}

UnitSubTypes TargetZone::GetTargetSubTypes() const {
    return m_targetingComponent->GetTargetSubTypes();
}

bool TargetZone::EntityFilterFunction(LockstepEntity& ent) const {
    // Null stands for two cases, a zone that doesn't ask for active targets and an entity that is
    // no unit. Both pass the filter.
    UnitBase* const unit = m_targetMustBeActive ? ent.AsUnit() : nullptr;
    if (!unit) return true;
    const UnitActivatable* const activatable = unit->AsActivatable();
    return activatable ? activatable->TakesPart() : unit->IsActivated();
}

std::vector<LockstepEntity*>& TargetZone::FindInRectangle(FixedVec3 min, FixedVec3 max, RadiusCheckType checkType) {
    m_entitiesInZone.clear();
    m_entity->EntityManager()->GetAllAttackablesInsideRectangle(
        min, max,
        {.factions = GetTargetFactionSet(),
         .affectedSubtypes = GetTargetSubTypes(),
         .sourceEntity = m_entity,
         .checkType = checkType,
         .filter = [this](LockstepEntity& ent) { return EntityFilterFunction(ent); }},
        m_entitiesInZone);
    return m_entitiesInZone;
}
