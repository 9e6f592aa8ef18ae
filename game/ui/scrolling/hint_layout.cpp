#include "game/ui/scrolling/hint_layout.h"

#include "engine/time/clock.h"

void ScrollPanelHintLayout::Describe(engine::TypeBuilder<ScrollPanelHintLayout>& type) {
    type.Class<engine::Component>("ScrollPanelHintLayout");
    ENGINE_FIELDS(InsetFromEdge);
    type.Operation("Scroll", &ScrollPanelHintLayout::Scroll);
}

void ScrollPanelHintLayout::Init(engine::ScrollView& scrollRect, char directionLetter) {
    m_scrollRect = scrollRect;
    m_canvasGroup = sceneObject().GetComponentBelow<engine::CanvasGroup>(engine::Inactive::Include);
    if (!m_canvasGroup) m_canvasGroup = sceneObject().AddComponent<engine::CanvasGroup>();
    m_canvasGroup->SetBlocksRaycasts(false);
    m_scrollDirection = directionLetter == 'D'   ? Direction::Down
                        : directionLetter == 'L' ? Direction::Left
                        : directionLetter == 'R' ? Direction::Right
                                                 : Direction::Up;
}

void ScrollPanelHintLayout::UpdateArrowStatus(bool active, bool immediate) {
    if (immediate) {
        sceneObject().SetActive(active);
        m_animState = active ? AnimState::Visible : AnimState::Hidden;
    } else if (!active) {
        StartFadeOut();
    } else if (m_animState != AnimState::Unset) {
        StartFadeIn();
    }
}

void ScrollPanelHintLayout::StartFadeIn() {
    if (!IsVisible()) StartFade(AnimState::FadingIn);
}

void ScrollPanelHintLayout::StartFadeOut() {
    if (IsVisible()) StartFade(AnimState::FadingOut);
}

void ScrollPanelHintLayout::StartFade(AnimState fade) {
    const double now = engine::Clock::SinceStartUnscaled();
    const double left = IsFading() ? std::max(0.0, m_fadeStartTime + c_fadeTime - now) : 0;
    m_fadeStartTime = now - left;
    m_animState = fade;
    sceneObject().SetActive(true);
    Fade();
}

void ScrollPanelHintLayout::Fade() {
    if (!IsFading()) return;
    const auto done = static_cast<float>((engine::Clock::SinceStartUnscaled() - m_fadeStartTime) / c_fadeTime);
    const bool appears = m_animState == AnimState::FadingIn;
    SetAlpha(std::clamp(appears ? done : 1 - done, 0.0f, 1.0f));
    if (done >= 1) UpdateArrowStatus(appears, true);
}

void ScrollPanelHintLayout::HideImmediate() {
    UpdateArrowStatus(false, true);
}

void ScrollPanelHintLayout::ResetAndHide() {
    SetAlpha(1);
    HideImmediate();
}

void ScrollPanelHintLayout::SetAlpha(float alpha) {
    if (m_canvasGroup) m_canvasGroup->SetAlpha(alpha);
}

void ScrollPanelHintLayout::Scroll() {
    if (!m_scrollRect) return;
    const bool upright = m_scrollDirection == Direction::Up || m_scrollDirection == Direction::Down;
    const bool rises = m_scrollDirection == Direction::Up || m_scrollDirection == Direction::Right;
    const engine::Axis axis = upright ? engine::Axis::Vertical : engine::Axis::Horizontal;
    const float step = (rises ? c_scrollSpeed : -c_scrollSpeed) * engine::Clock::DeltaTime();
    m_scrollRect->SetNormalizedPosition(axis, m_scrollRect->NormalizedPosition(axis) + step);
}
