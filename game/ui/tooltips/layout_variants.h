#pragma once

#include "game/ui/tooltips/layout.h"

class TweenPosition;

// Dims all of the screen but one rectangle. The tutorial has it.
class IUISpotlighter {
public:
    virtual void SetTargetRect(engine::Ref<engine::RectTransform> target) = 0;
    virtual void SetTweenDelay(float delay) = 0;

protected:
    ~IUISpotlighter() = default;
};

// Bobs along the direction in which it grows. Its tween is authored for growing upwards.
class UIToolTipLayout_Bouncing : public UIToolTipLayout {
public:
    static void Describe(engine::TypeBuilder<UIToolTipLayout_Bouncing>& type);

    void OnCreated() override;

protected:
    void SetupAnchorsAndPositions() override;

private:
    engine::Ref<TweenPosition> m_bounceTweenerOrNull;

    engine::Vec2 m_initialBounceTweenMotion;
};

class UIToolTipLayout_Spotlight : public UIToolTipLayout_Bouncing {
public:
    static void Describe(engine::TypeBuilder<UIToolTipLayout_Spotlight>& type);

    void SetTarget(engine::Ref<engine::RectTransform> target);
    void SetTweenDelay(float delay) override;

private:
    engine::Ref<IUISpotlighter> m_spotlighter;
};
