/*
 * Registers the component base and stores what a component is handed when its entity starts a
 * life.
 */
#include "game/sim/entities/entity_component.h"

#include "game/sim/entities/entity.h"

void ComponentBase::Describe(engine::TypeBuilder<ComponentBase>& type) {
    type.Class<engine::Component>("ComponentBase");
}

void ComponentBase::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
                         LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) {
    m_entity = entity;
    m_unit = entity->AsUnit();
    m_stateSpeedModifier = speedModifier;
    // Also switches a component back on that was made inactive in an earlier life of the pooled
    // object.
    isActive = true;
    m_parentEntityRef = parentEntityRef;
    m_targetPos = target;
    m_entityMgr = entityMgr;
    m_player = player;
}
