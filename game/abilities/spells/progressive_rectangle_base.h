#pragma once

#include <vector>

#include "engine/fixed/fixed_animation_curve.h"
#include "game/abilities/spells/base.h"
#include "game/abilities/zones/rectangle_sweep.h"

class TargetingComponent;

// Sweeps a strip over a trapezoid in front of its caster, and reaches everybody in it once.
class SpellProgressiveRectangleBase : public SpellBase {
public:
    static void Describe(engine::TypeBuilder<SpellProgressiveRectangleBase>& type);

    void Init(LockstepEntity* parent, FixedVec3 target) override;
    void LockstepSimulate(Fixed timeStep) override;

protected:
    // Each step, with those that the strip has just reached; maybe nobody.
    virtual void ApplyToUnitsInsideZone(const std::vector<LockstepEntity*>& /*entitiesInZone*/) {}
    virtual bool EntityFilterFunction(const LockstepEntity& ent) const;

    bool m_usePowerFallOff = false;
    FixedAnimationCurve m_powerFallOff;
    FixedAnimationCurve m_progressCurve;  // from the time to the strip's way
    Fixed m_transitionPercent;            // of the sweep's time

private:
    void ReachNewEntities();

    // --- Content
    engine::Ref<TargetingComponent> m_targetingComponent;
    RadiusCheckType m_radiusCheckType = RadiusCheckType::Touching;
    Fixed m_abilityTotalTime;  // seconds from the near edge to the far one
    Fixed m_nearWidth;
    Fixed m_farWidth;
    Fixed m_length;
    Fixed m_activeZoneWidth;  // the strip's, along the sides
    engine::Ref<engine::SceneObject> m_vfxParent;
    Fixed m_lifetime;  // seconds

    // --- This cast
    Fixed m_progressTimer;
    RectangleSweep m_sweep;
    std::vector<EntityHandle> m_entitiesEffected;
};
