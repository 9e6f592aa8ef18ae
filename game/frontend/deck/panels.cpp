#include "game/frontend/deck/panels.h"

#include <utility>

#include "engine/base/process_state.h"
#include "engine/objects/scene.h"
#include "game/core/services/tutorial_progress.h"

namespace {

struct SquadPanelSwitches {
    std::optional<std::string> enforceReplaceId;
};

bool MayBeReplaced(const FrontEndCard& card) {
    const std::optional<std::string>& enforced = engine::ProcessState<SquadPanelSwitches>().enforceReplaceId;
    return !enforced || enforced == card.UnitId();
}

// Without a look into the cards, which hold nearly all of the page's objects: one drop resets the panels five times.
template <class Visit>
void ForEachCardBelow(const engine::SceneObject& object, const Visit& visit) {
    if (auto* const card = object.GetComponent<FrontEndCard>()) return visit(*card);
    for (int index = 0; index < object.ChildCount(); ++index) {
        if (object.Child(index).IsActive()) ForEachCardBelow(object.Child(index), visit);
    }
}

}  // namespace

void BaseDeckPanel::ResetCards() const {
    ForEachCardBelow(sceneObject(), [](FrontEndCard& card) { card.SetCardState(CardState::Normal); });
}

void DeckSquadPanel::SetEnforceReplaceId(std::optional<std::string> id) {
    engine::ProcessState<SquadPanelSwitches>().enforceReplaceId = std::move(id);
    for (DeckSquadPanel* const panel : engine::Scenes::FindAll<DeckSquadPanel>()) panel->ResetToNormal();
}

void DeckSquadPanel::ResetToNormal() {
    ForEachCardBelow(sceneObject(), [](FrontEndCard& card) {
        card.SetCardState(MayBeReplaced(card) ? CardState::Normal : CardState::Disabled);
    });
}

void DeckSquadPanel::SetToEquipTarget(const FrontEndCard& cardInitiatingSwap) {
    ForEachCardBelow(sceneObject(), [&](FrontEndCard& card) {
        const bool takesIt = card.IsGeneral() == cardInitiatingSwap.IsGeneral() && MayBeReplaced(card);
        card.SetCardState(takesIt ? CardState::ActiveDragReceiver : CardState::Disabled);
    });
}

void DeckInventoryPanel::Describe(engine::TypeBuilder<DeckInventoryPanel>& type) {
    type.Class<BaseDeckPanel>("DeckInventoryPanel");
    ENGINE_FIELDS(m_blackOutTweener, m_scrollRect);
}

void DeckInventoryPanel::ResetToNormal() {
    ResetCards();
    m_scrollRect->SetEnabled(true);
    m_blackOutTweener->PlayReverse();
}

void DeckInventoryPanel::SetToDragging(FrontEndCard& cardInitiatingSwap) {
    if (!cardInitiatingSwap.IsDragged()) {  // it floats in the grid's corner
        engine::RectTransform& place = *engine::RectTransform::Of(cardInitiatingSwap.sceneObject());
        const engine::Rect rect = place.GetRect();
        place.SetAnchorMin({0, 1});
        place.SetAnchorMax({0, 1});
        place.SetAnchoredPosition({(1 - place.Pivot().x) * rect.width, -(1 - place.Pivot().y) * rect.height});
    }
    cardInitiatingSwap.SetCardState(CardState::ActiveDraggable);
    m_blackOutTweener->PlayOrSkip(true, false);
    m_scrollRect->SetEnabled(false);
}

void DeckInventoryPanel::SetViewportBottomPadding(float padding) {
    engine::RectTransform& viewport = m_scrollRect->Viewport();
    viewport.SetOffsetMin({viewport.OffsetMin().x, padding});
}

void DeckInventoryPanel::OnEnabled() {
    BaseDeckPanel::OnEnabled();
    engine::RectTransform& content = *m_scrollRect->Content();
    content.SetAnchoredPosition({content.AnchoredPosition().x, 0});
    m_scrollRect->StopMovement();
}

void DeckInventoryPanel::OnUpdate() {
    m_scrollRect->SetScrollsVertically(TutorialProgress::Get().IsLastSetComplete());
}

void PlayerScrollListener::Describe(engine::TypeBuilder<PlayerScrollListener>& type) {
    type.Class<engine::Component>("PlayerScrollListener");
    ENGINE_FIELDS(m_onScrolled);
}

void PlayerScrollListener::Tell() {
    const auto* const view = GetComponent<engine::ScrollView>();
    if (view && view->Enabled() && (view->ScrollsVertically() || view->ScrollsHorizontally())) m_onScrolled.Raise();
}
