#pragma once

#include <vector>

#include "engine/fixed/fixed.h"
#include "engine/fixed/fixed_vector.h"
#include "engine/objects/component.h"
#include "game/sim/entities/entity_handle.h"

class LockStepEntityHash;
class LockstepEntity;
class LockstepEntityManager;
class LockstepEntityReference;
class MatchPlayer;
class TargetingPriority;
class UnitBase;
class UnitDefinition;

// A piece of simulated behaviour on an entity's own scene object. The entity drives all of its components through these
// operations, in the order in which the object lists them; they are never made or destroyed during a match.
class ComponentBase : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ComponentBase>& type);

    // Overrides call this one first. The definition was applied before.
    virtual void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
                      LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier);
    virtual void CalcHashForSyncCheck(LockStepEntityHash& /*hash*/) {}
    virtual void DeInit() {}
    virtual void ApplyUnitDefinition(const UnitDefinition* unitDefinition) { m_unitDef = unitDefinition; }
    virtual void LockstepSimulate(Fixed /*timeStep*/) {}

    // Targeting components name what they aim at; an empty priority is named too.
    virtual void CollectTargetingPriorities(std::vector<const TargetingPriority*>& /*priorities*/) const {}

    bool IsActive() const { return isActive; }  // the entity steps it all the same; its own code may skip work
    void SetIsActive(bool active) { isActive = active; }
    LockstepEntity* GetEntity() const { return m_entity; }
    LockstepEntityReference* GetParentEntityRef() const { return m_parentEntityRef; }
    FixedVec3 GetTargetPos() const { return m_targetPos; }
    LockstepEntityManager* GetEntityManager() const { return m_entityMgr; }
    MatchPlayer* GetPlayer() const { return m_player; }

protected:
    bool isActive = false;
    LockstepEntity* m_entity = nullptr;
    UnitBase* m_unit = nullptr;  // the entity when it is a unit
    LockstepEntityReference* m_parentEntityRef = nullptr;
    FixedVec3 m_targetPos;
    LockstepEntityManager* m_entityMgr = nullptr;
    MatchPlayer* m_player = nullptr;
    const UnitDefinition* m_unitDef = nullptr;
    Fixed m_stateSpeedModifier;
};
