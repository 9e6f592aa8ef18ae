#include "game/frontend/deck/card.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/canvas/layout_element.h"
#include "engine/time/clock.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/utilities/math.h"
#include "game/core/utilities/presentation_random.h"
#include "game/frontend/cards/unit_tooltip.h"
#include "game/frontend/deck/deck_screen.h"
#include "game/player/model/player_manager.h"

namespace {

constexpr int c_draggedCardOrder = 20;
constexpr float c_draggedCardScale = 1.25f;
constexpr float c_pressedCardGrowth = 0.2f;

}  // namespace

void FrontEndCard::Describe(engine::TypeBuilder<FrontEndCard>& type) {
    type.Class<engine::Component>("FrontEndCard");
    ENGINE_FIELDS(m_scaleContainer, m_shakeRotationContainer, m_rotationSpeed, m_rotationCurve, m_referenceSize,
                  m_simpleCardViewTemplate, m_draggable, m_dragReceiver, m_recursiveSaturation, m_animator,
                  m_buttonInteractions, m_ftueMarkers);
    type.Operation("OnCardClicked", &FrontEndCard::OnCardClicked);
    type.Operation("OnEquipClicked", &FrontEndCard::OnEquipClicked);
}

SimpleFrontEndCardView& FrontEndCard::View() {
    if (m_cardViewInstance) return *m_cardViewInstance;
    m_draggable->SetEnabled(false);
    m_dragReceiver->SetEnabled(false);
    m_cardViewInstance = engine::Instantiate(*m_simpleCardViewTemplate, &m_shakeRotationContainer->sceneObject());
    return *m_cardViewInstance;
}

void FrontEndCard::OnEnabled() {
    m_listening.To(Messages::OnInventoryChanged, this, &FrontEndCard::RefreshUI);
    RefreshUI();
}

void FrontEndCard::OnDisabled() {
    m_listening.Stop();
    if (IsDragged()) m_draggable->CancelDrag();
}

// --- Unit and state

void FrontEndCard::SetupUnit(const UnitDefinition* unit, UnitDisplayType displayType) {
    if (!unit) return;
    m_unit = unit;
    m_displayType = displayType;
    SetName("Card-" + unit->UnitId());
    View().Setup(unit, SimpleFrontEndCardView::DisplayContext::EverywhereElse);
    SetCardState(::CardState::Normal);
    RefreshUI();
}

bool FrontEndCard::IsOwned() const {
    return m_unit && PlayerManager::Player().IsUnitOwned(m_unit->UnitId());
}

bool FrontEndCard::IsLocked() const {
    const bool isFromEvent = m_unit->ColState() == UnitDefinition::CollectableState::EventReward;
    if (PlayerManager::Player().Tier() < m_unit->UnlockedAtTier() && !isFromEvent) return true;
    return m_unit->UnlockedAtTier() == 1 && !TutorialProgress::Get().IsLastSetComplete();
}

void FrontEndCard::SetCardState(::CardState state) {
    if (!IsOwned()) state = ::CardState::Disabled;
    if (std::exchange(m_cardState, state) == state) return;
    if (IsDragged()) m_draggable->CancelDrag();  // its list may take it for another unit under the finger

    auto& random = QM::PresentationRandom();
    m_shakeRotationContainer->SetPivot({random.Range(0.2f, 0.8f), random.Range(0.2f, 0.8f)});
    m_curveOffsetTime = random.Range(0.0f, 10.0f);
    if (state != ::CardState::ActiveDragReceiver) m_shakeRotationContainer->SetLocalRotation({});
    m_animator->SetBool("disabled", IsOwned() && state == ::CardState::Disabled);
    RefreshUI();
}

void FrontEndCard::CancelDrag() {
    m_draggable->CancelDrag();
    SetCardState(::CardState::Normal);
    RefreshUI();
}

// --- Its look

void FrontEndCard::RefreshUI() {
    if (!m_unit) return;
    RefreshView();
    m_recursiveSaturation->Recache();

    auto& element = *GetComponent<engine::LayoutElement>();
    m_scaleContainer->SetLocalScale(
        {element.PreferredWidth() / m_referenceSize.x, element.PreferredHeight() / m_referenceSize.y, 1});
    ShowHold();  // now, or one that is held would shrink for a frame
    const bool isBeingEquipped = m_cardState == ::CardState::ActiveDraggable;
    element.SetIgnoreLayout(isBeingEquipped);  // or the grid would fetch it back from under the finger
    DrawOnTop(isBeingEquipped);

    m_draggable->SetEnabled(isBeingEquipped);
    m_dragReceiver->SetEnabled(m_cardState == ::CardState::ActiveDragReceiver);
    for (const auto& interaction : m_buttonInteractions) interaction->SetEnabled(m_cardState != ::CardState::Disabled);
    for (const auto& marker : m_ftueMarkers) marker->FormatID(UnitId());
}

void FrontEndCard::RefreshView() {
    SimpleFrontEndCardView& view = View();
    const bool owned = IsOwned();
    view.ShowCurrentLevelContent = view.ShowResourceCostContent = view.ShowUpgradeAvailableContent = owned;
    view.ShowNewCardContent = view.ShowLevelProgressContent = owned;
    view.ShowLockedContent = !owned && IsLocked();
    view.ShowNotFoundContent = !owned && !IsLocked();
    view.RefreshUI(0);
}

// A canvas of its own also takes it out of the collection's mask.
void FrontEndCard::DrawOnTop(bool onTop) {
    if (onTop == static_cast<bool>(m_canvas)) return;
    m_shouldRecalculateClipping = true;
    if (onTop) {
        m_canvas = sceneObject().AddComponent<engine::Canvas>();
        m_canvas->SetOverrideSorting(true);
        m_canvas->SetSortingOrder(c_draggedCardOrder);
        m_canvas->SetExtraChannels(engine::VertexChannels::SecondUv);
        m_graphicRaycaster = sceneObject().AddComponent<engine::CanvasRaycaster>();
        return;
    }
    m_graphicRaycaster->SetEnabled(false);
    engine::Destroy(std::exchange(m_graphicRaycaster, nullptr).Get());
    m_canvas->SetOverrideSorting(false);
    m_canvas->SetEnabled(false);
    engine::Destroy(std::exchange(m_canvas, nullptr).Get());
}

void FrontEndCard::OnUpdate() {
    if (m_cardState == ::CardState::ActiveDragReceiver && !m_rotationCurve.IsEmpty()) {
        const float time = m_curveOffsetTime + engine::Clock::SinceStart() * m_rotationSpeed;
        const float period = std::max(m_rotationCurve.Keys().back().time, 0.001f);
        const float angle = m_dragReceiver->IsPointerActive() ? 0 : m_rotationCurve.Evaluate(std::fmod(time, period));
        m_shakeRotationContainer->SetLocalRotation(engine::Quat::Euler({0, 0, angle}));
    } else {
        ShowHold();
    }
    if (!std::exchange(m_shouldRecalculateClipping, false)) return;
    for (engine::Graphic* graphic : sceneObject().GetComponentsBelow<engine::Graphic>()) graphic->MarkMasks();
}

void FrontEndCard::ShowHold() {
    if (m_cardState == ::CardState::ActiveDraggable) {
        SetScale(c_draggedCardScale);
    } else if (m_cardState == ::CardState::Normal) {
        float pressed = 0;
        for (const auto& interaction : m_buttonInteractions)
            pressed = std::max(pressed, interaction->NormalizedValue());
        SetScale(1 + c_pressedCardGrowth * QM::Math::EaseIn(std::min(pressed, 1.0f)));
    }
}

void FrontEndCard::SetScale(float scale) {
    const engine::Vec3 wanted{scale, scale, 1};
    if (m_scaleContainer->LocalScale() != wanted) m_scaleContainer->SetLocalScale(wanted);
}

// --- Input

void FrontEndCard::OnCardClicked() {
    if (IsOwned()) {
        if (auto* const screen = sceneObject().GetComponentAbove<DeckScreen>()) screen->OnCardClicked(*this);
    } else if (m_unit && PlayerManager::Player().Tier() >= m_unit->UnlockedAtTier() && UnitTooltip::Instance()) {
        UnitTooltip::Instance()->Show(*m_unit);
    }
}

void FrontEndCard::OnEquipClicked() {
    auto* const screen = sceneObject().GetComponentAbove<DeckScreen>();
    if (!screen || (screen->IsEquipping() && screen->ActiveCard() != this)) return;
    if (m_displayType == UnitDisplayType::Inventory) screen->StartDraggableCardEquip(*this);
}

void FrontEndCard::OnPointerDown(engine::PointerEvent& /*event*/) {
    if (m_cardState == ::CardState::ActiveDraggable) StartDrag();
}
