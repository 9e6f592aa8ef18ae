#pragma once

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/shown/models/renderer.h"
#include "game/ui/tweens/tweener.h"

// Fades the canvas group of its object, else its graphic, else its renderer.
class TweenAlpha : public SmoothTweener {
public:
    static void Describe(engine::TypeBuilder<TweenAlpha>& type);

    float m_alphaStart = 0;
    float m_alphaEnd = 1;

protected:
    void Init() override;
    void ApplyValue() override;

private:
    engine::Ref<engine::Graphic> m_image;
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    engine::Ref<engine::Renderer> m_renderer;
};

// Blends the colour of the image on its object, else that of the label.
class TweenColor : public SmoothTweener {
public:
    static void Describe(engine::TypeBuilder<TweenColor>& type);
    void BlendFromCurrentToNewEndColor(engine::Color endColor);

    engine::Color m_colorStart;
    engine::Color m_colorEnd{0, 1, 1, 1};

protected:
    void Init() override;
    void ApplyValue() override;

private:
    engine::Ref<engine::Graphic> m_graphic;
};

// Scales its object while the image, or else the label, turns from the start colour to a lighter one.
class TweenScaleAndColor : public SmoothTweener {
public:
    static void Describe(engine::TypeBuilder<TweenScaleAndColor>& type);

protected:
    virtual float Lightened(float channel) const = 0;
    void Init() override;
    void ApplyValue() override;

private:
    engine::Color m_colorStart;
    engine::Vec3 m_scaleStart{0.5f, 0.5f, 0.5f};
    engine::Vec3 m_scaleEnd{1, 1, 1};

    engine::Ref<engine::Graphic> m_graphic;
};

class TweenScaleAndBrightness : public TweenScaleAndColor {
public:
    static void Describe(engine::TypeBuilder<TweenScaleAndBrightness>& type);

private:
    float Lightened(float channel) const override { return channel * m_brightnessEndMultiplier; }
    float m_brightnessEndMultiplier = 1.3f;
};

class TweenScaleAndLightness : public TweenScaleAndColor {
public:
    static void Describe(engine::TypeBuilder<TweenScaleAndLightness>& type);

private:
    float Lightened(float channel) const override { return channel + m_lightnessEndAddition; }
    float m_lightnessEndAddition = 0.2f;
};

// Fades a material asset, and so everything that is drawn with it. The value passes the curve, then the preset.
class TweenerMaterialAlpha : public Tweener {
public:
    static void Describe(engine::TypeBuilder<TweenerMaterialAlpha>& type);

private:
    void ApplyValue() override;

    engine::Ref<engine::Material> m_tweenObj;
    TweenerUtil::TweenType m_alphaTweenType = TweenerUtil::TweenType::None;
    engine::Curve m_alphaCurve = engine::Curve::Linear(0, 0, 1, 1);
};

// Fades and scales the image on its object, each by a curve and a preset of its own.
class TweenerScaleAndAlpha : public Tweener {
public:
    static void Describe(engine::TypeBuilder<TweenerScaleAndAlpha>& type);

private:
    void Init() override;
    void ApplyValue() override;

    TweenerUtil::TweenType m_alphaTweenType = TweenerUtil::TweenType::None;
    engine::Curve m_alphaCurve = engine::Curve::Linear(0, 0, 1, 1);
    TweenerUtil::TweenType m_scaleTweenType = TweenerUtil::TweenType::None;
    engine::Curve m_scaleCurve = engine::Curve::Linear(0, 0, 1, 1);

    engine::Ref<engine::Image> m_tweenObj;
};
