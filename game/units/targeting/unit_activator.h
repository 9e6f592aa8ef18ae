#pragma once

#include <vector>

#include "engine/objects/component.h"
#include "game/sim/entities/entity_manager.h"

class TargetingComponent;

// Decides when a dormant unit wakes. The unit's behaviour tree steps it until then.
class UnitActivatorBase : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UnitActivatorBase>& type);

    virtual void Init(UnitBase& unit) { m_unit = &unit; }
    virtual void LockstepSimulate(Fixed /*timeStep*/) {}
    virtual bool CheckForActivation(UnitBase& /*unit*/) { return false; }

protected:
    UnitBase* m_unit = nullptr;
};

// Wakes it when an enemy comes within its aggro range.
class UnitActivatorEnemyInRange : public UnitActivatorBase {
public:
    static void Describe(engine::TypeBuilder<UnitActivatorEnemyInRange>& type);

    void Init(UnitBase& unit) override;
    void LockstepSimulate(Fixed timeStep) override;
    bool CheckForActivation(UnitBase& unit) override;

private:
    bool FilterFunction(LockstepEntity& entity) const;

    bool m_inactiveUnitsCanActivate = false;
    engine::Ref<TargetingComponent> m_targetingComponent;
    Fixed m_activationRange;
    std::vector<LockstepEntity*> m_found;
};
