/*
 * Shows a chest's possible contents in a tooltip beside a tapped target and closes it again on the
 * next press. ShowGacha fills in the contents while the canvas is sorted far back, a routine waits
 * one frame, and PlaceBesideTarget then measures the finished layout, brings the canvas to the
 * front and plays the opening tween. The component is enabled only while m_isVisible is true, so
 * the two have to change together.
 */
#include "game/meta/chests/ui/previews/gacha_details_tooltip.h"

#include "engine/device/input.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/player/model/player_manager.h"
#include "game/ui/cameras/ui_camera.h"

namespace {

constexpr int c_orderBehindAll = -6000, c_orderOverAll = 6000;

}  // namespace

void GachaDetailsTooltip::Describe(engine::TypeBuilder<GachaDetailsTooltip>& type) {
    type.Class<SceneSingleton>("GachaDetailsTooltip");
    ENGINE_FIELDS(m_tierGachaPreview, m_tooltipTitle, m_rootTween, m_arrow, m_canvas, m_arrowTopBottomAnchorOffset,
                  m_arrowLeftRightAnchorOffset);
}

void GachaDetailsTooltip::OnCreated() {
    OnAwake(this);
    m_rootTween->sceneObject().SetActive(false);
    SetEnabled(false);
}

void GachaDetailsTooltip::ShowGacha(const std::string& gachaBoxType, engine::RectTransform* target,
                                    TooltipPlacement preferredPlacement, TooltipPlacement fallbackPlacement) {
    // A different kind may take over from the one shown without a Hide in between: kind and target
    // are overwritten and a new Place routine starts.
    if (m_isVisible ? gachaBoxType == m_displayType : m_rootTween->IsTweening()) return;
    if (!target || m_rootTween->IsTweening() || !GachaManager::GetDefinitionByType(gachaBoxType)) return;
    m_displayType = gachaBoxType;
    m_target.PointAt(*target);
    m_canvas->SetSortingOrder(c_orderBehindAll);
    m_rootTween->sceneObject().SetActive(true);
    // PlaceBesideTarget measures this object in world space, so a scale left over from a tween
    // would give it the wrong size.
    m_rootTween->transform().SetLocalScale({1, 1, 1});
    // The kind goes first, because Refresh looks its contents up by the stored type.
    m_tierGachaPreview->SetType(gachaBoxType);
    m_tierGachaPreview->Refresh(PlayerManager::Player().ActualTier());
    m_tooltipTitle->SetText(CometDefinition::Get(gachaBoxType).LocalizedName());
    SetEnabled(true);
    m_isVisible = true;
    engine::Routines::Start(Place(this, preferredPlacement, fallbackPlacement));
}

engine::Routine GachaDetailsTooltip::Place(engine::Ref<GachaDetailsTooltip> tooltip,
                                           TooltipPlacement preferredPlacement, TooltipPlacement fallbackPlacement) {
    co_await engine::NextFrame{};
    // The tooltip may have been destroyed or hidden during the frame, so both are checked before
    // it is touched.
    if (tooltip && tooltip->m_isVisible) tooltip->PlaceBesideTarget(preferredPlacement, fallbackPlacement);
}

void GachaDetailsTooltip::PlaceBesideTarget(TooltipPlacement preferredPlacement, TooltipPlacement fallbackPlacement) {
    const engine::Camera* const camera = UICamera::GetMainUICamera();
    if (!camera || !m_target.Get()) return;
    m_canvas->SetSortingOrder(c_orderOverAll);
    TooltipPlacement side;
    CorvaneTooltip::PlaceOnCanvas(
        m_rootTween->transform(),
        CorvaneTooltip::CalculateBestPosition(m_target.Get()->WorldRect(),
                                              engine::RectTransform::Of(m_rootTween->sceneObject())->WorldRect(),
                                              *camera, side, preferredPlacement, {&fallbackPlacement, 1}));
    m_rootTween->Play(ITweenable::Direction::Forward);
    PlaceArrow(side);
}

void GachaDetailsTooltip::PlaceArrow(TooltipPlacement side) const {
    // Rows are picked by the numeric value of TooltipPlacement and must keep its order. Row 0 puts
    // the arrow on the right edge, moves it inwards by 23.3 with the default offset, and turns it
    // by 180 degrees.
    const struct {
        engine::Vec2 anchor, position;
        float angle;
    } c_arrows[] = {{{1, 0.5f}, {-m_arrowLeftRightAnchorOffset, 0}, 180},
                    {{0, 0.5f}, {m_arrowLeftRightAnchorOffset, 0}, 0},
                    {{0.5f, 0}, {0, m_arrowTopBottomAnchorOffset}, 90},
                    {{0.5f, 1}, {0, -m_arrowTopBottomAnchorOffset}, -90}};
    const auto& arrow = c_arrows[static_cast<int>(side)];
    m_arrow->SetAnchorMin(arrow.anchor);
    m_arrow->SetAnchorMax(arrow.anchor);
    m_arrow->SetAnchoredPosition(arrow.position);
    m_arrow->SetLocalRotation(engine::Quat::Euler({0, 0, arrow.angle}));
}

void GachaDetailsTooltip::OnUpdate() {
    // The tap that opened the tooltip can still be held down; without the second test it would
    // close it at once.
    const bool isPressed = engine::Input::PointerPressed() && !m_target.IsStillTapped();
    if (isPressed || m_target.CallsForClosing()) Hide();
}

void GachaDetailsTooltip::Hide() {
    SetEnabled(false);
    m_isVisible = false;
    m_rootTween->PlayReverse();
}
