#pragma once

#include "game/abilities/zones/target_zone.h"
#include "game/abilities/zones/zone_area.h"
#include "game/units/targeting/box_target_zone.h"

// A rectangle that opens at one end and, when it closes, leaves at the other. It lies along the arena's axes around its
// origin or, when rotatable, the way its entity faces.
class TargetZone_Box : public TargetZone, public BoxTargetZone {
public:
    static void Describe(engine::TypeBuilder<TargetZone_Box>& type);

    enum class Transition { Auto, AlongZFwd, AlongZReverse, AlongXEvenly };  // Auto: away from the player's side
    enum class EntitySourceType { InFront, Center };                         // of a rotatable box

    void Init(const UnitDefinition* unitDef, LockstepEntityReference* parent) override;
    std::vector<LockstepEntity*>& GetTargetEntities() override;
    void SetTransitionPercent(Fixed percent, bool transitioningOut) override;
    bool EntityFilterFunction(LockstepEntity& ent) const override;

    virtual void ReverseTransitionType();  // until the next Init

    Fixed GetTransitionEdgeZ() const;  // where the moving edge is, by the last extents
    bool TravelsBackwards() const { return CurrentTravel() == Travel::Reverse; }
    Fixed Width() const override { return m_width; }
    Fixed Height() const override { return m_height; }
    // Kept by Init only where the unit's data names no size.
    void SetBoxSize(Fixed width, Fixed height) override;
    void SetBoxSize(Fixed size) { SetBoxSize(size, size); }

protected:
    enum class Travel { Forward, Reverse, Sideways, None };
    Travel CurrentTravel() const;  // which way the moving edge goes

    virtual void UpdateExtents();
    virtual void UpdateRotatableExtents();
    virtual void GetRotatableExtents(FixedVec3 origin, FixedVec3 forwards, FixedVec3 halfNormal,
                                     ZoneArea::Corners& activeVerts) const;
    FixedVec3 HalfNormal() const;  // half a unit to the right of where the entity faces

    Transition m_transitionType = Transition::Auto;
    Fixed m_width = Fixed::One;   // across
    Fixed m_height = Fixed::One;  // along
    ZoneArea m_area;

private:
    EntitySourceType m_entityTransitionType = EntitySourceType::InFront;
    RadiusCheckType m_radiusCheckType = RadiusCheckType::Centre;
    bool m_rotatable = false;
    bool m_autoTransition = false;
    bool m_transitionIsReversed = false;
};
const engine::EnumTable& EnumTableOf(TargetZone_Box::Transition);
const engine::EnumTable& EnumTableOf(TargetZone_Box::EntitySourceType);
