/*
 * Lays out the cards of an opened chest, either as a still row or as a circle that keeps passing
 * by. InitCardView keeps its own copy of the reward, picks one of the two layouts and measures it,
 * but makes no cards. OnEnabled makes them from that copy, so InitCardView has to run before the
 * object becomes active. After that, OnUpdate and SetRotation both shift the chosen layout's
 * viewPosition, from which each card's place, height and scale are worked out.
 */
#include "game/meta/chests/ui/summary/comet_summary_card_view.h"

#include <cmath>
#include <utility>

#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/time/clock.h"
#include "game/core/utilities/extension_methods.h"
#include "game/online/providers/game_configuration_provider.h"

// --- How cards lie

void CometSummaryCardView::CardView::Describe(engine::TypeBuilder<CardView>& type) {
    type.Record("CometSummaryCardView.CardView");
    ENGINE_FIELDS(AnchorMin, AnchorMax, AnchoredPosition, StretchPosition, UseLayoutGroup, OffsetPosition, AnimateView,
                  CardPadding, CycleSpeed, CardHeightCurve, CardMaxHeight, CardMinHeight, CardScaleCurve, CardMaxScale,
                  CardMinScale);
}

float CometSummaryCardView::CardView::IntervalPosition(int index) const {
    // viewPosition stays below ViewWidth, so one subtraction is enough to wrap. With an interval
    // of 200, a width of 1200 and a viewPosition of 500, index 4 lands on 1300 and comes back in
    // at 100.
    const float x = viewPosition + ViewInterval * static_cast<float>(index);
    return x > ViewWidth ? x - ViewWidth : x;
}

engine::Vec3 CometSummaryCardView::CardView::PositionAt(float x) const {
    // The curve's value blends the two heights: with 0 and 50, a curve value of 0.5 gives 25.
    return {x, std::lerp(CardMinHeight, CardMaxHeight, CardHeightCurve.Evaluate(Fraction(x))), 1};
}

float CometSummaryCardView::CardView::ScaleAt(float x) const {
    return std::lerp(CardMinScale, CardMaxScale, CardScaleCurve.Evaluate(Fraction(x)));
}

void CometSummaryCardView::CardView::MoveTo(float position) {
    // The width is 0 until InitCardView has measured, and also when no card is left; dividing by
    // it would spoil viewPosition.
    if (ViewWidth <= 0) return;
    // Rounding down also brings negative positions back into the range: with a width of 1200, -100
    // becomes 1100.
    viewPosition = position - ViewWidth * std::floor(position / ViewWidth);
}

// --- The view

void CometSummaryCardView::Describe(engine::TypeBuilder<CometSummaryCardView>& type) {
    type.Class<DrivenRotatable>("CometSummaryCardView");
    ENGINE_FIELDS(m_rotationScale, m_flatView, m_carouselView, m_cardTemplate, m_cardLayer, m_cardPadding,
                  m_layoutGroup);
}

void CometSummaryCardView::InitCardView(const AwardableGachaBox& details) {
    // Clears the advert flags too, so SetAdvertButtons has to be called after this method, not
    // before it.
    CleanupCardView();
    m_gachaPayload = details;
    // A card that this client doesn't know gets no place.
    std::erase_if(m_gachaPayload->GachaAwarded.units,
                  [](const UnitAward& award) { return !GameConfigurationProvider::GetUnitDefinition(award.unitId); });
    const float interval = engine::RectTransform::Of(m_cardTemplate->sceneObject())->GetRect().width + m_cardPadding;
    const auto cards = static_cast<float>(m_gachaPayload->GachaAwarded.units.size());
    // The search includes inactive objects, since the view may still be inactive here. A canvas
    // above it is required: the result is used unchecked.
    const auto* const canvas = sceneObject().GetComponentAbove<engine::Canvas>(engine::Inactive::Include);
    const float canvasWidth = engine::RectTransform::Of(canvas->sceneObject())->GetRect().width;
    // Must be settled before Chosen() is used below, which goes by it. With cards 250 wide, a
    // padding of 70 and a canvas of 1200, three cards need 960 and lie flat; four need 1280 and
    // become a carousel, whose width is 1600 with the spacer.
    m_viewType = interval * cards > canvasWidth ? ViewType::Carousel : ViewType::Flat;
    Chosen().ViewWidth = interval * (m_viewType == ViewType::Carousel ? cards + c_carouselSpacerValue : cards);
    Chosen().ViewInterval = interval;
    Chosen().viewPosition = m_rotation = 0;
    PlaceOnCanvas();
}

void CometSummaryCardView::PlaceOnCanvas() {
    const CardView& view = Chosen();
    auto* const rect = engine::RectTransform::Of(sceneObject());
    rect->SetAnchorMin(view.AnchorMin);
    rect->SetAnchorMax(view.AnchorMax);
    // Needs the ViewInterval of this reward, so InitCardView measures before it calls this.
    const engine::Vec2 shift{view.OffsetPosition ? -view.ViewInterval : 0, 0};
    rect->SetAnchoredPosition(view.AnchoredPosition + shift);
    const engine::Device& device = engine::Device::Current();
    rect->SetSizeDelta(view.StretchPosition ? view.AnchoredPosition
                                            : engine::Vec2{static_cast<float>(device.screenWidth),
                                                           static_cast<float>(device.screenHeight)});
}

void CometSummaryCardView::CleanupCardView() {
    // The list is emptied as the cards go, and with the payload gone as well, OnEnabled makes
    // nothing until the next InitCardView.
    for (const auto& card : std::exchange(m_cardObjects, {})) engine::Destroy(card.Get());
    m_gachaPayload.reset();
    m_gachaSupportsAdvert = m_advertIsReady = false;
}

void CometSummaryCardView::SetAdvertButtons(bool showAdvert, bool interactable) {
    // Kept for cards that don't exist yet: SpawnCards hands both flags on when the view is enabled
    // later.
    m_gachaSupportsAdvert = showAdvert;
    m_advertIsReady = interactable;
    for (const auto& card : m_cardObjects)
        card->GetComponent<CometSummaryCard>()->SetAdvertButton(showAdvert, interactable);
}

void CometSummaryCardView::OnEnabled() {
    // Enabling the view again while its cards still exist must not make a second set.
    if (m_gachaPayload && m_cardObjects.empty()) SpawnCards();
}

void CometSummaryCardView::SpawnCards() {
    if (m_layoutGroup) {
        m_layoutGroup->SetSpacing(Chosen().CardPadding);
        m_layoutGroup->SetEnabled(Chosen().UseLayoutGroup);
    }
    int index = static_cast<int>(m_gachaPayload->GachaAwarded.units.size());
    for (const UnitAward& award : m_gachaPayload->GachaAwarded.units) {
        CometSummaryCard& card = engine::Instantiate(*m_cardTemplate, &sceneObject());
        m_cardObjects.emplace_back(card.sceneObject());
        Place(card.sceneObject(), Chosen().IntervalPosition(index--));
        QM::ExtensionMethods::SetLayerRecursively(&card.sceneObject(), m_cardLayer);
        card.SetUnitId(award.unitId);
        card.SetCardCount(award.count);
        // Comes after the id and the count, because the card passes both on to its advert handler
        // in this call.
        card.SetAdvertButton(m_gachaSupportsAdvert, m_advertIsReady);
        if (auto* const tween = card.GetComponent<Tweenable_Base>()) tween->Play(ITweenable::Direction::Forward);
    }
}

void CometSummaryCardView::Place(engine::SceneObject& card, float x) {
    card.transform().SetLocalPosition(Chosen().PositionAt(x));
    const float scale = Chosen().ScaleAt(x);
    card.transform().SetLocalScale({scale, scale, scale});
}

// --- Turning it

void CometSummaryCardView::SetRotation(float rotation) {
    // m_rotation is held in layout units and isn't wrapped, so GetRotation can divide the scale
    // out again: 50 at a scale of 0.1 is stored as 5 and read back as 50.
    m_rotation = rotation * m_rotationScale;
    Chosen().MoveTo(m_rotation);
}

void CometSummaryCardView::OnUpdate() {
    CardView& view = Chosen();
    if (!view.AnimateView || m_cardObjects.empty()) return;
    m_dragging = engine::Input::PointerHeld();
    // While the pointer is held the cards don't move on by themselves; only SetRotation shifts
    // them then.
    if (!m_dragging) {
        const float step = view.CycleSpeed * engine::Clock::DeltaTime();
        view.MoveTo(view.viewPosition + step);
        m_rotation += step;  // a drag goes on from here
    }
    // Runs during a drag too, as SetRotation changes only viewPosition and leaves the card objects
    // where they are.
    for (int index = 0; index < std::ssize(m_cardObjects); ++index) {
        Place(*m_cardObjects[index], view.IntervalPosition(index));
    }
}
