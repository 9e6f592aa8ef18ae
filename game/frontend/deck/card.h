#pragma once

#include <string>
#include <vector>

#include "engine/canvas/canvas.h"
#include "engine/canvas/dispatch.h"
#include "engine/canvas/raycaster.h"
#include "engine/shown/motion/animator.h"
#include "game/core/messages/listening.h"
#include "game/frontend/cards/card_view.h"
#include "game/frontend/deck/card_dragging.h"
#include "game/frontend/deck/card_list.h"
#include "game/ui/input/buttons/interaction.h"
#include "game/ui/tweens/paths/stitched_marker.h"
#include "game/widgets/display/rarity/recursive_saturation.h"

enum class CardState { Normal, Disabled, ActiveDraggable, ActiveDragReceiver };

// A card of the deck page: it can be tapped, held and dragged, and take the drop of another.
class FrontEndCard : public engine::Component, public engine::PointerDownHandler {
public:
    static void Describe(engine::TypeBuilder<FrontEndCard>& type);

    using UnitDisplayType = FrontEndCardList::UnitDisplayType;

    std::string UnitId() const { return m_unit ? m_unit->UnitId() : std::string(); }
    const UnitDefinition* Unit() const { return m_unit; }
    bool IsGeneral() const { return m_unit && m_unit->IsGeneral(); }
    UnitDisplayType DisplayType() const { return m_displayType; }
    ::CardState CardState() const { return m_cardState; }
    void SetCardState(::CardState state);  // one that the player doesn't own stays Disabled
    bool IsDragged() const { return UIDraggable::GetCurrentDraggable() == m_draggable.Get(); }

    void SetupUnit(const UnitDefinition* unit, UnitDisplayType displayType);
    void RefreshUI();
    void OnCardClicked();
    void OnEquipClicked();
    void StartDrag() { m_draggable->ActivateAndBeginDrag(); }
    void CancelDrag();

    void OnPointerDown(engine::PointerEvent& event) override;
    void OnCreated() override { View(); }
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    SimpleFrontEndCardView& View();  // made at first need: a list fills its cards before they are ever active
    bool IsOwned() const;
    bool IsLocked() const;
    void RefreshView();
    void DrawOnTop(bool onTop);
    void ShowHold();  // it grows under the finger
    void SetScale(float scale);

    engine::Ref<engine::RectTransform> m_scaleContainer, m_shakeRotationContainer;
    float m_rotationSpeed = 10;
    engine::Curve m_rotationCurve;  // one wobble; it is repeated
    engine::Vec2 m_referenceSize{184, 260};
    engine::Ref<SimpleFrontEndCardView> m_simpleCardViewTemplate;
    engine::Ref<DraggableCard> m_draggable;
    engine::Ref<DragReceiverCard> m_dragReceiver;
    engine::Ref<RecursiveSaturation> m_recursiveSaturation;
    engine::Ref<engine::Animator> m_animator;
    std::vector<engine::Ref<ButtonInteraction>> m_buttonInteractions;
    std::vector<engine::Ref<StitchedMarker>> m_ftueMarkers;

    float m_curveOffsetTime = 0;
    engine::Ref<engine::Canvas> m_canvas;
    engine::Ref<engine::CanvasRaycaster> m_graphicRaycaster;
    bool m_shouldRecalculateClipping = false;
    engine::Ref<SimpleFrontEndCardView> m_cardViewInstance;
    ::CardState m_cardState = ::CardState::Normal;
    const UnitDefinition* m_unit = nullptr;
    UnitDisplayType m_displayType = UnitDisplayType::Inventory;
    QM::Listening m_listening;
};
