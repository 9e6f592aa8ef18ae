#pragma once

#include <optional>
#include <vector>

#include "engine/canvas/canvas.h"
#include "engine/canvas/layout_group.h"
#include "engine/shown/motion/curve.h"
#include "game/meta/chests/records/awardable_gacha_box.h"
#include "game/meta/chests/ui/summary/comet_summary_cards.h"
#include "game/widgets/display/viewer/rotatable.h"

// The cards that a chest gave: in a row, or, when that is too long for the screen, passing by in a circle. They are
// made when its object becomes active.
class CometSummaryCardView : public DrivenRotatable {
public:
    static void Describe(engine::TypeBuilder<CometSummaryCardView>& type);

    enum class ViewType { Flat, Carousel };

    // How the cards lie. Height and scale follow curves from the right end of the way to its left end.
    struct CardView {
        static void Describe(engine::TypeBuilder<CardView>& type);

        float IntervalPosition(int index) const;
        float Fraction(float x) const { return x > 0 && ViewWidth > 0 ? 1 - x / ViewWidth : 0; }
        engine::Vec3 PositionAt(float x) const;
        float ScaleAt(float x) const;
        void MoveTo(float position);

        engine::Vec2 AnchorMin, AnchorMax, AnchoredPosition;
        bool StretchPosition = false;
        bool UseLayoutGroup = false;
        bool OffsetPosition = false;  // the way begins a card left of the screen
        bool AnimateView = false;
        float CardPadding = 100;
        float CycleSpeed = 0;  // in a second
        engine::Curve CardHeightCurve = engine::Curve::Linear(0, 0, 1, 0);
        float CardMaxHeight = 50, CardMinHeight = 0;
        engine::Curve CardScaleCurve = engine::Curve::Linear(0, 0, 1, 0);
        float CardMaxScale = 50, CardMinScale = 0;

        float viewPosition = 0;
        float ViewWidth = 0;  // of the whole way
        float ViewInterval = 0;
    };

    void InitCardView(const AwardableGachaBox& details);
    void CleanupCardView();
    void SetAdvertButtons(bool showAdvert, bool interactable);
    ViewType GetViewType() const { return m_viewType; }
    const std::vector<engine::Ref<engine::SceneObject>>& CardObjects() const { return m_cardObjects; }

    void SetRotation(float rotation) override;
    float GetRotation() const override { return m_rotationScale != 0 ? m_rotation / m_rotationScale : 0; }
    void ResetRotation() override { m_dragging = false; }

    void OnEnabled() override;
    void OnUpdate() override;

private:
    static constexpr int c_carouselSpacerValue = 1;  // cards that would fit into the gap at the end of the circle

    CardView& Chosen() { return m_viewType == ViewType::Carousel ? m_carouselView : m_flatView; }
    void PlaceOnCanvas();
    void SpawnCards();
    void Place(engine::SceneObject& card, float x);

    float m_rotationScale = 0.1f;
    CardView m_flatView, m_carouselView;
    engine::Ref<CometSummaryCard> m_cardTemplate;
    int m_cardLayer = 0;
    float m_cardPadding = 70;
    engine::Ref<engine::HorizontalLayoutGroup> m_layoutGroup;

    std::vector<engine::Ref<engine::SceneObject>> m_cardObjects;
    ViewType m_viewType = ViewType::Flat;
    float m_rotation = 0;
    bool m_dragging = false;
    std::optional<AwardableGachaBox> m_gachaPayload;
    bool m_gachaSupportsAdvert = false, m_advertIsReady = false;
};
