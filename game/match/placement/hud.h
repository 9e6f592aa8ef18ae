#pragma once

#include <optional>

#include "game/core/services/singleton.h"
#include "game/match/placement/view.h"
#include "game/sim/entities/entity_manager.h"

class AreaIndicator;
class PlacementIndicator;

// Shows where the card that the local player drags would land, and knows whether it may be played there.
class PlacementHUD : public QM::SceneSingleton<PlacementHUD> {
public:
    static void Describe(engine::TypeBuilder<PlacementHUD>& type);
    static constexpr float c_fadeOutLength = 0.1f;  // seconds, of the sound

    void OnCreated() override;
    void OnStarted() override;
    void OnLateUpdate() override { m_isPlacementIndicatorVisible = false; }

    // --- One placement: shown in each frame of the drag, then hidden with its result
    void ShowPlacementIndicator(PlayerDeck::CardSlot& card, engine::Vec3 groundPos);
    void HidePlacementIndicator(PlacementResult result);
    engine::Vec3 GetConstrainedTargetPos() const { return m_constrainedTargetPos; }  // gameplay space
    bool IsCurrentPositionValid() const;
    std::optional<engine::Vec3> GetCurrentPlacementWorldPos() const;  // as it is shown; none between placements
    bool IsPlacementIndicatorVisible() const { return m_isPlacementIndicatorVisible; }  // shown in this frame
    LockstepEntity* NearestUnitOfType() const { return m_nearestUnitOfType.Get(); }  // that the card can be played on

    // --- The area in which a selected card may be played
    void ShowAreaConstraintIndicator(const PlayerDeck::CardSlot& card);
    void HideAreaConstraintIndicator();
    void ShowTerritoryGrowth();

private:
    void ChooseIndicators(const PlayerDeck::CardSlot& card);
    void FindNearestUnit(const PlayerDeck::CardSlot& card, engine::Vec3 groundPos);

    engine::Ref<AreaIndicator> m_areaIndicator;
    engine::Ref<PlacementIndicator> m_boxPlacementIndicator;
    engine::Ref<PlacementIndicator> m_conePlacementIndicator;
    engine::Ref<PlacementIndicator> m_secondaryBoxPlacementIndicator;  // may be absent

    engine::Ref<PlacementIndicator> m_currentPlacementIndicator;
    engine::Ref<PlacementIndicator> m_currentSecondaryPlacementIndicator;
    engine::Vec3 m_constrainedTargetPos;
    EntityHandle m_nearestUnitOfType;
    bool m_isPlacementIndicatorVisible = false;
};
