#include "game/widgets/display/tooltips/corvane_tooltip.h"

#include <utility>

#include "engine/device/device.h"
#include "engine/device/input.h"
#include "game/audio/playback/audio_controller.h"
#include "game/core/components/input_qm.h"
#include "game/core/text/text.h"
#include "game/core/utilities/extension_methods.h"
#include "game/ui/cameras/ui_camera.h"
#include "game/widgets/parts.h"

namespace {

struct TooltipCandidate {
    CorvaneTooltip::TooltipPlacement side;
    engine::Vec2 center;
    engine::Vec2 correction;

    float Misfit() const { return Dot(correction, correction); }
};

TooltipCandidate CandidateOn(CorvaneTooltip::TooltipPlacement side, const engine::Rect& target, engine::Rect tooltip,
                             const engine::Rect& container) {
    constexpr engine::Vec2 c_directions[] = {{-1, 0}, {1, 0}, {0, 1}, {0, -1}};
    const engine::Vec2 direction = c_directions[static_cast<int>(side)];
    const engine::Vec2 center =
        target.Center() +
        engine::Vec2{direction.x * (target.width + tooltip.width), direction.y * (target.height + tooltip.height)} / 2;
    tooltip.x = center.x - tooltip.width / 2;
    tooltip.y = center.y - tooltip.height / 2;
    return {side, center, QM::ExtensionMethods::BestOffsetToAvoidOverlap(tooltip, container)};
}

}  // namespace

void CorvaneTooltip::Describe(engine::TypeBuilder<CorvaneTooltip>& type) {
    type.Class<SceneSingleton>("CorvaneTooltip");
    ENGINE_FIELDS(m_rootTween, m_titleText, m_descriptionText, m_titleOnlyText, m_iconImage, m_normalMode,
                  m_extendedMode, m_extendedModeButtonText, m_audioOnShow, m_audioOnDismiss);
    type.Operation("OnActionButtonClicked", &CorvaneTooltip::OnActionButtonClicked);
}

void CorvaneTooltip::OnCreated() {
    OnAwake(this);
    if (m_isVisible) return;
    ShowPart(m_rootTween, false);
    SetEnabled(false);
}

// --- Showing

void CorvaneTooltip::ShowStandardMode(const std::string& title, const std::string& description,
                                      engine::Ref<engine::Sprite> icon, engine::RectTransform* target,
                                      Callback onDismissedCallback, bool preLocalised) {
    ShowPart(m_normalMode, true);
    ShowPart(m_extendedMode, false);
    Show(title, description, icon, target, std::move(onDismissedCallback), preLocalised);
}

void CorvaneTooltip::ShowExtendedMode(const std::string& title, const std::string& description,
                                      engine::Ref<engine::Sprite> icon, engine::RectTransform* target,
                                      const std::string& actionButtonText, Callback onActionButtonClickedCallback,
                                      Callback onDismissedCallback, bool preLocalised) {
    if (!onActionButtonClickedCallback || actionButtonText.empty()) {
        return ShowStandardMode(title, description, icon, target, std::move(onDismissedCallback), preLocalised);
    }
    m_extendedModeButtonText->SetText(preLocalised ? actionButtonText : QM::Text::Get(actionButtonText));
    m_onActionButtonClickedCallback = std::move(onActionButtonClickedCallback);
    ShowPart(m_extendedMode, true);
    ShowPart(m_normalMode, false);
    Show(title, description, icon, target, std::move(onDismissedCallback), preLocalised);
}

void CorvaneTooltip::Show(std::string title, std::string description, engine::Ref<engine::Sprite> icon,
                          engine::RectTransform* target, Callback onDismissed, bool preLocalised) {
    if (!m_isVisible && m_rootTween->IsTweening()) return;
    if (!preLocalised) {
        title = QM::Text::Get(title);
        description = QM::Text::GetIfNotNullOrEmpty(description);
    }
    if (AlreadyShows(title, description, icon)) return;
    Fill(title, description, icon);
    m_onDismissedCallback = std::move(onDismissed);

    m_target.PointAt(target ? *target : *cachedRectTrans());
    if (const engine::Camera* const camera = UICamera::GetMainUICamera()) {
        PlaceOnCanvas(m_rootTween->transform(),
                      CalculateBestPosition(m_target.Get()->WorldRect(), cachedRectTrans()->WorldRect(), *camera,
                                            TooltipPlacement::Right, TooltipPlacement::Left));
    }
    ShowPart(m_rootTween, true);
    m_rootTween->Play(ITweenable::Direction::Forward);
    AudioController::Play(m_audioOnShow);
    SetEnabled(true);
    m_isVisible = true;
    m_wasTouching = false;
}

// The labels that are hidden still hold the texts of earlier tooltips.
bool CorvaneTooltip::AlreadyShows(const std::string& title, const std::string& description,
                                  const engine::Ref<engine::Sprite>& icon) const {
    if (!m_isVisible || icon != m_iconImage->GetSprite()) return false;
    if (m_titleOnlyText->sceneObject().IsActive()) return title == m_titleOnlyText->Text();
    return title == m_titleText->Text() && description == m_descriptionText->Text();
}

void CorvaneTooltip::Fill(const std::string& title, const std::string& description, engine::Ref<engine::Sprite> icon) {
    const bool described = !description.empty();
    (described ? m_titleText : m_titleOnlyText)->SetText(title);
    if (described) m_descriptionText->SetText(description);
    ShowPart(m_titleText, described);
    ShowPart(m_descriptionText, described);
    ShowPart(m_titleOnlyText, !described);
    m_iconImage->SetSprite(icon);
    ShowPart(m_iconImage, static_cast<bool>(icon));  // without a sprite it would be a white box
}

void CorvaneTooltip::OnActionButtonClicked() {
    CallOnce(m_onActionButtonClickedCallback);
}

// --- Closing

void CorvaneTooltip::OnUpdate() {
    if (m_target.CallsForClosing()) return Close();
    // The tap that opened it must not close it: a finger that has just lifted is listed for one more frame.
    if (m_target.IsStillTapped()) return;
    const bool isTouching = QM::Input_QM::IsTouching();
    if (m_wasTouching && !isTouching) return Close();
    m_wasTouching = isTouching || engine::Input::PointerPressed();  // a quick tap is over within its frame
}

void CorvaneTooltip::Close() {
    SetEnabled(false);
    m_isVisible = false;
    m_rootTween->PlayReverse();
    AudioController::Play(m_audioOnDismiss);
    CallOnce(m_onDismissedCallback);
}

// --- Placing

engine::Vec2 CorvaneTooltip::CalculateBestPosition(const engine::Rect& target, const engine::Rect& tooltip,
                                                   const engine::Camera& uiCamera, TooltipPlacement preferredPlacement,
                                                   TooltipPlacement fallbackPlacement) {
    TooltipPlacement chosen;
    return CalculateBestPosition(target, tooltip, uiCamera, chosen, preferredPlacement, {&fallbackPlacement, 1});
}

engine::Vec2 CorvaneTooltip::CalculateBestPosition(const engine::Rect& target, const engine::Rect& tooltip,
                                                   const engine::Camera& uiCamera, TooltipPlacement& chosenPlacement,
                                                   TooltipPlacement preferredPlacement,
                                                   std::span<const TooltipPlacement> fallbackPlacements) {
    constexpr engine::Vec2 c_screenMargin{0.04f, 0};
    const engine::Rect container =
        QM::ExtensionMethods::ScreenToWorldRect(uiCamera, GetScreenRectWithPercentMargin(c_screenMargin));
    const TooltipCandidate preferred = CandidateOn(preferredPlacement, target, tooltip, container);
    TooltipCandidate best = preferred;
    for (const TooltipPlacement side : fallbackPlacements) {
        if (best.Misfit() == 0) break;
        best = CandidateOn(side, target, tooltip, container);
    }
    if (preferred.Misfit() < best.Misfit()) best = preferred;
    chosenPlacement = best.side;
    return best.center + best.correction;
}

void CorvaneTooltip::PlaceOnCanvas(engine::Transform& placed, engine::Vec2 worldPosition) {
    placed.SetPosition({worldPosition.x, worldPosition.y, 0});
    const engine::Vec3 local = placed.LocalPosition();
    placed.SetLocalPosition({local.x, local.y, 0});
}

engine::Rect CorvaneTooltip::GetScreenRectWithPixelMargin(engine::Vec2 pixelMargin) {
    const engine::Device& device = engine::Device::Current();
    return {pixelMargin.x, pixelMargin.y, device.screenWidth - 2 * pixelMargin.x,
            device.screenHeight - 2 * pixelMargin.y};
}

engine::Rect CorvaneTooltip::GetScreenRectWithPercentMargin(engine::Vec2 percentMargin) {
    const engine::Rect screen = GetScreenRect();
    return GetScreenRectWithPixelMargin({percentMargin.x * screen.width, percentMargin.y * screen.height});
}
