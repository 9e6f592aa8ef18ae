#include "game/match/placement/indicator_aiming_cone.h"

#include "engine/objects/scene_object.h"
#include "game/match/flow/game_manager.h"
#include "game/sim/commands/action.h"

void PlacementIndicatorAimingCone::Describe(engine::TypeBuilder<PlacementIndicatorAimingCone>& type) {
    type.Class<PlacementIndicator>("PlacementIndicatorAimingCone");
    ENGINE_FIELDS(m_aimingConeMesh, m_aimingConeGuideMesh);
}

void PlacementIndicatorAimingCone::InitPlacementShape(const PlayerDeck::CardSlot& card, bool /*isSecondary*/) {
    const ActionTargeting& targeting = card.CurrentAction()->Targeting();
    for (AimingConeMesh* cone : {m_aimingConeMesh.Get(), m_aimingConeGuideMesh.Get()}) {
        cone->m_outerDistance = targeting.m_targetAreaRadius.FloatValue();
        cone->m_innerWidth = targeting.m_targetConeInnerWidth.FloatValue();
        cone->m_outerWidth = targeting.m_targetConeOuterWidth.FloatValue();
        cone->RebuildMesh();
        cone->sceneObject().SetActive(true);
        cone->transform().SetLocalPosition({});
    }
    SetShapes(*m_aimingConeMesh, *m_aimingConeGuideMesh);
}

void PlacementIndicatorAimingCone::Place(const PlayerDeck::CardSlot& card, PlacementAim aim) {
    const GameManager& match = *GameManager::Instance();
    // Here the tutorial's place is one in the world.
    if (aim.constraint) aim.constraint = match.WorldSpaceToGameplaySpace(*aim.constraint);
    m_placement = Rules().PlaceCone(card.CurrentAction()->Targeting(), m_aimingConeMesh->m_innerDistance, aim);
    m_aimingConeGuideMesh->sceneObject().SetActive(false);
    if (!aim.hero) return;

    PlaceObject({aim.hero->x, 0, aim.hero->z});
    const bool isGuided = aim.constraint && !PlacementRules::IsAimedAtConstraint(aim);
    const engine::Vec3 target = aim.constraint && !isGuided ? *aim.constraint : aim.ground;
    m_aimingConeMesh->transform().LookAt(match.GameplaySpaceToWorldSpace(target));
    if (!isGuided) return;
    m_aimingConeGuideMesh->sceneObject().SetActive(true);
    m_aimingConeGuideMesh->transform().LookAt(match.GameplaySpaceToWorldSpace(*aim.constraint));
}
