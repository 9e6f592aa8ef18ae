#pragma once

#include <optional>

#include "engine/shown/models/particle_system.h"
#include "game/match/placement/aiming_meshes.h"
#include "game/match/placement/indicator.h"
#include "game/match/placement/targeting_helper.h"

// For cards that land in an area: its outline, which glides to where the card would lie, and for units an arrow towards
// whom they would attack or where they would walk.
class PlacementIndicatorRoundedBox : public PlacementIndicator {
public:
    static void Describe(engine::TypeBuilder<PlacementIndicatorRoundedBox>& type);
    static constexpr float k_fMinArrowHeight = 0.5f;

    void Init() override;
    void OnUpdate() override;
    void HidePlacementIndicator(PlacementResult result) override;

private:
    void InitPlacementShape(const PlayerDeck::CardSlot& card, bool isSecondary) override;
    void Place(const PlayerDeck::CardSlot& card, PlacementAim aim) override;
    void InitHintArrow(const PlayerDeck::CardSlot& card, bool isSecondary);
    void GlideTo(engine::Vec3 position);
    void ScrollTextures();
    void UpdateTargetingArrow();
    void PointAt(const LockstepEntity& target);
    void PointAlongThePath(FixedVec3 place);

    // --- Set in content
    engine::Ref<AimingBoxMesh> m_aimingBoxMesh;
    engine::Ref<AimingBoxMesh> m_guideAimingBoxMesh;
    engine::Ref<AimingArrowMesh> m_targetHintArrow;  // may be absent
    engine::Ref<engine::Renderer> m_bloomyGlowRenderer;
    engine::Ref<engine::ParticleSystem> m_positiveFeedbackParticles;
    engine::Color m_targetHintArrowRed{1, 0, 0, 1};    // towards an enemy
    engine::Color m_targetHintArrowGreen{0, 1, 0, 1};  // along the path
    float m_uvScrollRate = 1;

    PlacementBox m_box;
    std::optional<engine::Vec3> m_displayPos;  // in gameplay space, once it was placed
    float m_uvScroll = 0;
    std::optional<PlacementTargetingHelper> m_placementTargetingHelper;  // of a card that places a unit
    bool m_hideArrow = false;
};
