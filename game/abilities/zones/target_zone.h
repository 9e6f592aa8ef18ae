#pragma once

#include <vector>

#include "game/sim/entities/entity_manager.h"
#include "game/units/targeting/targeting_component.h"

// Tells who is inside the area of a spell, an ability or a shot right now. It lies on the entity's own object; whoever
// uses it initialises it, opens and closes the area, and asks.
class TargetZone : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<TargetZone>& type);

    enum class ZoneOrigin { Entity, Manual };  // where the area lies: with its entity, or where it was put

    virtual void Init(const UnitDefinition* unitDef, LockstepEntityReference* parent);

    // The living, in a list of the zone's own that the next call overwrites: copy it before anything is done to them
    // that may ask again. The caller may take entries out of it.
    virtual std::vector<LockstepEntity*>& GetTargetEntities() = 0;

    // How far the area has opened, from 0 to 1. While it closes, the percentage falls.
    virtual void SetTransitionPercent(Fixed percent, bool transitioningOut);
    Fixed GetTransitionPercent() const { return m_transitionPercent; }
    void SetOrigin(FixedVec3 origin);
    FixedVec3 ActiveAreaPosition() const { return m_activeAreaPosition; }  // where a blast comes from

    EntityFactionSet GetTargetFactionSet() const;
    UnitSubTypes GetTargetSubTypes() const;
    virtual bool EntityFilterFunction(LockstepEntity& ent) const;  // who of those in reach may be a target

protected:
    void FollowEntity();  // moves the origin with it
    std::vector<LockstepEntity*>& FindInRectangle(FixedVec3 min, FixedVec3 max, RadiusCheckType checkType);

    LockstepEntity* m_entity = nullptr;
    EntityHandle m_parent;
    Fixed m_transitionPercent = Fixed::One;
    bool m_transitioningOut = false;
    FixedVec3 m_zoneOrigin;
    FixedVec3 m_activeAreaPosition;
    std::vector<LockstepEntity*> m_entitiesInZone;

private:
    engine::Ref<TargetingComponent> m_targetingComponent;
    ZoneOrigin m_originMode = ZoneOrigin::Entity;
    bool m_allowTargetFactionOverride = false;  // an entity that may target any side does
    bool m_targetMustBeActive = false;
};
const engine::EnumTable& EnumTableOf(TargetZone::ZoneOrigin);
