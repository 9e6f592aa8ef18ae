#include "game/ui/screens/base_screen.h"

#include <algorithm>

#include "engine/canvas/event_system.h"
#include "game/ui/overlays/screen_fade.h"
#include "game/ui/screens/screen_manager.h"

namespace {

void StartFadeBetweenScreens(ScreenFade::Direction direction, float seconds) {
    const engine::Ref<ScreenFade> fade = ScreenFade::Instance();
    if (fade) fade->StartScreenFadeWithDuration(direction, ScreenFade::Style::FadeToBlack, seconds);
}

}  // namespace

void BaseScreen::Describe(engine::TypeBuilder<BaseScreen>& type) {
    type.Class<BaseUI>("BaseScreen");
    ENGINE_FIELDS(m_requiredOverlays);
    type.Operation("GoBack", &BaseScreen::GoBack);
}

void BaseScreen::OnCreated() {
    BaseUI::OnCreated();
    ScreenManager* manager = ScreenManager::Instance().Get();
    if (!manager) manager = sceneObject().GetComponentAbove<ScreenManager>();
    if (manager) manager->OnScreenLoaded(*this);
}

void BaseScreen::OnLoaded(ScreenManager& screenManager) {
    m_screenManager = screenManager;
}

void BaseScreen::GoBack() {
    if (m_screenManager) m_screenManager->GoBack();
}

// --- Coming and going

BaseScreen::TransitionStyle BaseScreen::GetTransitionStyle(std::string_view tweenerGroupId) {
    if (tweenerGroupId == "FadeToBlack") return TransitionStyle::FadeToBlack;
    return tweenerGroupId == "FadeToBlackAndHold" ? TransitionStyle::FadeToBlackAndHold : TransitionStyle::Tweeners;
}

bool BaseScreen::IsTweening() const {
    if (m_transitionStyle == TransitionStyle::Tweeners) return BaseUI::IsTweening();
    return ScreenFade::IsInstanceValid() && ScreenFade::Instance()->IsFadeActive();
}

void BaseScreen::TweenIn(std::string_view tweenerGroupId, bool immediate) {
    m_transitionStyle = GetTransitionStyle(tweenerGroupId);
    if (m_transitionStyle == TransitionStyle::Tweeners) return BaseUI::TweenIn(tweenerGroupId, immediate);
    for (const ScreenTweenersGroup& group : TweenerGroups()) {
        for (const engine::Ref<Tweenable_Base>& tween : group.Tweeners) {
            if (tween) tween->PlayOrSkip(true, true);
        }
    }
    if (m_transitionStyle == TransitionStyle::FadeToBlackAndHold) return;
    FadeInFromBlack(immediate ? 0 : c_fadeToBlackDuration);
}

void BaseScreen::TweenOut(std::string_view tweenerGroupId, bool immediate) {
    m_transitionStyle = GetTransitionStyle(tweenerGroupId);
    if (m_transitionStyle == TransitionStyle::Tweeners) return BaseUI::TweenOut(tweenerGroupId, immediate);
    StartFadeBetweenScreens(ScreenFade::Direction::Out, immediate ? 0 : c_fadeToBlackDuration);
}

void BaseScreen::FadeInFromBlack(float seconds) {
    StartFadeBetweenScreens(ScreenFade::Direction::In, seconds);
}

void BaseScreen::OnShowStarted(const ScreenPayload&, StackInteraction stackInteraction) {
    if (stackInteraction == StackInteraction::Reset) HandleStackReset();
    Messaging::Dispatch(Messages::OnScrnShowStart, this);
}

void BaseScreen::OnShowCompleted(const ScreenPayload&, StackInteraction) {
    Messaging::Dispatch(Messages::OnScrnShowCompl, this);
}

void BaseScreen::OnHideStarted(const ScreenPayload&, StackInteraction) {
    // What is typed from now on means nothing here: a link leads away without a touch.
    engine::EventSystem* const events = engine::EventSystem::Current();
    if (events && events->Selected() && events->Selected()->IsBelow(sceneObject())) events->SetSelected(nullptr);
    Messaging::Dispatch(Messages::OnScrnHideStart, this);
}

void BaseScreen::OnHideCompleted(const ScreenPayload&, StackInteraction) {
    Messaging::Dispatch(Messages::OnScrnHideCompl, this);
}

// --- Overlays

void BaseScreen::RemoveRequiredOverlay(const std::string& overlayToRemove) {
    if (std::ranges::find(m_omittedOverlays, overlayToRemove) != m_omittedOverlays.end()) return;
    std::erase(m_requiredOverlays, m_omittedOverlays.emplace_back(overlayToRemove));
}

void BaseScreen::RestoreRequiredOverlayList() {
    m_requiredOverlays.insert(m_requiredOverlays.end(), m_omittedOverlays.begin(), m_omittedOverlays.end());
    m_omittedOverlays.clear();
}
