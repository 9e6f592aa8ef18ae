#pragma once

#include "game/match/placement/aiming_meshes.h"
#include "game/match/placement/indicator.h"

// For cards that act in a direction: a cone from their hero towards the pointer.
class PlacementIndicatorAimingCone : public PlacementIndicator {
public:
    static void Describe(engine::TypeBuilder<PlacementIndicatorAimingCone>& type);

private:
    void InitPlacementShape(const PlayerDeck::CardSlot& card, bool isSecondary) override;
    void Place(const PlayerDeck::CardSlot& card, PlacementAim aim) override;

    engine::Ref<AimingConeMesh> m_aimingConeMesh;
    engine::Ref<AimingConeMesh> m_aimingConeGuideMesh;
};
