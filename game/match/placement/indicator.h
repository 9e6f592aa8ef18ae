#pragma once

#include <memory>

#include "game/match/placement/aiming_meshes.h"
#include "game/match/placement/rules.h"
#include "game/match/placement/view.h"

// What is drawn on the arena under a dragged card. It says by its look whether the card may be played there, and fades
// once the card was played or let go.
class PlacementIndicator : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PlacementIndicator>& type);

    virtual void Init();  // once
    void OnUpdate() override;

    // In each frame of a drag; the first one takes the card's shape. A secondary indicator shows the card's second
    // shape and decides nothing.
    void ShowPlacementIndicator(PlayerDeck::CardSlot& card, engine::Vec3 groundPos, bool isSecondary);
    virtual void HidePlacementIndicator(PlacementResult result);

    engine::Vec3 GetConstrainedTargetPos() const { return m_placement.position; }  // gameplay space
    engine::Vec3 GetCurrentPos() const { return m_currentPos; }                    // as it is shown, in the world
    bool CanPlaceHere() const { return m_placement.isValid && !m_indicatorGreyed; }

protected:
    virtual void InitPlacementShape(const PlayerDeck::CardSlot& card, bool isSecondary) = 0;
    virtual void Place(const PlayerDeck::CardSlot& card, PlacementAim aim) = 0;

    void SetShapes(AimingIndicatorComponent& shape, AimingIndicatorComponent& guide);
    void PlaceObject(engine::Vec3 gameplayPos);
    static PlacementRules Rules();
    static void SetAlpha(engine::Material& material, float alpha);

    // Faded copies of the materials, for this indicator alone.
    struct Looks {
        std::unique_ptr<engine::Material> greyed, invalidRed, active, guide;
    };

    Looks m_looks;
    bool m_visible = false;
    float m_fadeOut = 0;  // how much of it is seen
    Placement m_placement;
    bool m_indicatorGreyed = false;  // the card can't be played now, wherever it is

private:
    PlacementAim AimAt(const PlayerDeck::CardSlot& card, engine::Vec3 groundPos) const;
    void ShowLook();

    // --- Set in content
    float m_maxFadeValue = 1;
    engine::Ref<engine::Material> m_greyedMaterial;
    engine::Ref<engine::Material> m_invalidRedMaterial;
    engine::Ref<engine::Material> m_activeMaterial;
    engine::Ref<engine::Material> m_guideMaterial;  // of the place that the tutorial wants

    engine::Vec3 m_currentPos;
    PlayerDeck::CardSlot* m_cardSlot = nullptr;  // while visible
    engine::Ref<engine::Renderer> m_renderer;
    float m_fadeRate = 1;  // a second, once hidden
    PlacementResult m_result = PlacementResult::None;
};
