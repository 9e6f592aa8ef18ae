#pragma once

#include <vector>

#include "engine/fixed/fixed.h"
#include "engine/objects/component.h"
#include "game/sim/entities/entity_handle.h"

class UnitBase;
class UnitTower;

// One who is being drained, or whose life is linked to a hero's.
struct LifeDrainVictim {
    EntityHandle m_entityRef;
    Fixed m_tickTimer;  // in tick periods: at 0 the next tick is due
};

// Beams between a unit and its victims. The battle view derives the one that is seen.
class VesperineLifeDrain_View : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<VesperineLifeDrain_View>& type) {
        type.Class<engine::Component>("VesperineLifeDrain_View");
    }

    virtual void Init() {}
    virtual void ProcessVictims(UnitBase& /*source*/, UnitTower* /*tower*/,
                                const std::vector<LifeDrainVictim>& /*victims*/) {}
    virtual void SpawnImpactEffect(engine::Vec3 /*gameplayPosition*/) {}
};
