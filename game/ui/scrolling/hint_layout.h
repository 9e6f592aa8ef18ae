#pragma once

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/scroll_view.h"

// One arrow at the edge of a scroll view. Drawn pointing left; fades by real time.
class ScrollPanelHintLayout : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ScrollPanelHintLayout>& type);

    enum class Direction { Up, Down, Left, Right };

    void Init(engine::ScrollView& scrollRect, char directionLetter);  // 'U', 'D', 'L' or 'R'

    bool IsVisible() const { return m_animState == AnimState::FadingIn || m_animState == AnimState::Visible; }
    void UpdateArrowStatus(bool active, bool immediate);
    void StartFadeIn();  // both go on from where a fade the other way stands
    void StartFadeOut();
    void HideImmediate();
    void ResetAndHide();
    void SetAlpha(float alpha);

    void Scroll();  // one frame's worth, while the player holds the arrow

    void OnUpdate() override { Fade(); }

    float InsetFromEdge = 0;

private:
    enum class AnimState { Unset, FadingIn, Visible, FadingOut, Hidden };

    static constexpr float c_fadeTime = 0.3f;
    static constexpr float c_scrollSpeed = 0.4f;  // of the whole way, each second

    bool IsFading() const { return m_animState == AnimState::FadingIn || m_animState == AnimState::FadingOut; }
    void StartFade(AnimState fade);
    void Fade();

    AnimState m_animState = AnimState::Unset;
    double m_fadeStartTime = 0;
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    engine::Ref<engine::ScrollView> m_scrollRect;
    Direction m_scrollDirection = Direction::Up;
};
