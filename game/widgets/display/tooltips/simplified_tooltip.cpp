#include "game/widgets/display/tooltips/simplified_tooltip.h"

#include <utility>

#include "engine/base/math.h"
#include "engine/device/input.h"
#include "engine/shown/views/camera.h"
#include "game/ui/cameras/ui_camera.h"
#include "game/widgets/parts.h"

void SimplifiedTooltip::Describe(engine::TypeBuilder<SimplifiedTooltip>& type) {
    type.Class<SceneSingleton>("SimplifiedTooltip");
    ENGINE_FIELDS(m_rootTween, m_arrow, m_canvas, m_tooltipText, m_arrowTopBottomAnchorOffset,
                  m_arrowLeftRightAnchorOffset);
}

void SimplifiedTooltip::ShowTextTooltip(const std::string& tooltipText, engine::RectTransform& targetRectTransform,
                                        bool) {
    if (IsVisible() && tooltipText == m_displayedText) return;
    m_displayedText = tooltipText;
    StopRoutine(m_construction);
    m_construction =
        StartRoutine(ConstructTooltip(tooltipText, targetRectTransform, CorvaneTooltip::TooltipPlacement::Top));
}

engine::Routine SimplifiedTooltip::ConstructTooltip(std::string tooltipText, engine::Ref<engine::RectTransform> target,
                                                    CorvaneTooltip::TooltipPlacement preferred) {
    using enum CorvaneTooltip::TooltipPlacement;
    m_target.PointAt(*target);
    SetEnabled(true);
    m_tooltipText->SetText(std::move(tooltipText));
    m_canvas->SetSortingOrder(-c_sortingOrder);
    // It is laid out for its text in this frame, unseen and at its full size.
    m_rootTween->Reset();
    ShowPart(m_rootTween, true);
    m_rootTween->transform().SetLocalScale({1, 1, 1});
    co_await engine::NextFrame{};

    m_canvas->SetSortingOrder(c_sortingOrder);
    const engine::Camera* const camera = UICamera::GetMainUICamera();
    if (!target || !camera || !Enabled()) co_return ShowPart(m_rootTween, false);
    static constexpr CorvaneTooltip::TooltipPlacement c_sides[] = {Top, Bottom, Left, Right};
    CorvaneTooltip::TooltipPlacement side = preferred;
    const engine::Vec2 position = CorvaneTooltip::CalculateBestPosition(
        target->WorldRect(), m_rootTween->cachedRectTrans()->WorldRect(), *camera, side, preferred, c_sides);
    CorvaneTooltip::PlaceOnCanvas(m_rootTween->transform(), position);
    m_rootTween->Reset();
    ShowPart(m_rootTween, true);
    m_rootTween->Play(Tweener::Direction::Forward);
    PointArrow(side);
}

void SimplifiedTooltip::PointArrow(CorvaneTooltip::TooltipPlacement side) {
    struct Arrow {
        engine::Vec2 anchor, position;
        float degrees;
    };
    const Arrow bySide[] = {
        {{1, 0.5f}, {-m_arrowLeftRightAnchorOffset, 0}, 180},
        {{0, 0.5f}, {m_arrowLeftRightAnchorOffset, 0}, 0},
        {{0.5f, 0}, {0, m_arrowTopBottomAnchorOffset}, 90},
        {{0.5f, 1}, {0, -m_arrowTopBottomAnchorOffset}, -90},
    };
    const Arrow& arrow = bySide[static_cast<int>(side)];
    m_arrow->SetAnchorMin(arrow.anchor);
    m_arrow->SetAnchorMax(arrow.anchor);
    m_arrow->SetAnchoredPosition(arrow.position);
    m_arrow->SetRotation(engine::Quat::Euler({0, 0, arrow.degrees}));
}

void SimplifiedTooltip::OnUpdate() {
    const bool pressed = engine::Input::PointerPressed() && !m_target.IsStillTapped();
    if (!pressed && !m_target.CallsForClosing()) return;
    SetEnabled(false);
    m_rootTween->PlayReverse();
}
