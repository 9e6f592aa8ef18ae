#pragma once

#include <optional>

#include "game/match/placement/aiming_meshes.h"
#include "game/match/placement/view.h"

class PlayerTerritory;

// Shows on the arena's floor where the selected card may be played: the player's territory, or a ring around a unit.
// Also shows how the territory grows.
class AreaIndicator : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AreaIndicator>& type);
    static constexpr float c_territoryGrowthRate = 0.666f;  // a second

    void Init();  // once
    void OnUpdate() override;

    void Show(const PlayerDeck::CardSlot& card);  // in each frame in which a card is selected
    void ShowTerritoryGrowth();
    void Hide();  // once the growth has been shown
    bool IsShowingTerritory() const { return m_area == LockstepActionArea::Territory; }

private:
    void Appear();
    void Refresh();
    void Refresh_Territory();
    void Refresh_NearFriendlyUnit();
    void Refresh_FTUEPlacementTerritory();
    void ShowRing(std::optional<engine::Vec3> around);  // nowhere: no ring
    void DrawGrowth(engine::Material& material, const PlayerTerritory& own) const;
    void Draw();

    // --- Set in content
    engine::Ref<AimingRangeMesh> m_rangeAroundHeroMesh;
    engine::Ref<engine::SceneObject> m_territoryRenderer;
    engine::Ref<engine::Texture> m_territoryMaskWithTower;
    engine::Ref<engine::Texture> m_territoryMaskNoTower;
    engine::Curve m_territoryPulse;  // over the growth
    engine::Color m_ftuePlacementGridColor{0, 1, 0, 1};
    engine::Color m_ftuePlacementGridPulseColor{0, 1, 0, 1};
    engine::Ref<engine::Texture> m_ftueRegularGridMaskTexture;

    LockstepActionArea m_area = LockstepActionArea::Anywhere;
    float m_range = 0;
    engine::Vec3 m_heroPos;
    bool m_directionalAiming = false;
    float m_alpha = 0;
    bool m_visible = false;
    float m_territoryGrowthTimer = 0;                               // 1 to 0
    engine::Ref<engine::SceneObject> m_placementTerritoryRenderer;  // the tutorial's territory, over the player's own
};
