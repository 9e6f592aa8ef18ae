#include "game/ui/tweens/kinds/color.h"

#include <algorithm>

#include "engine/canvas/text_label.h"
#include "game/core/utilities/extension_methods.h"

namespace {

engine::Graphic* ImageOrLabelBeside(const engine::Component& tween) {
    if (auto* const image = tween.GetComponent<engine::Image>()) return image;
    return tween.GetComponent<engine::TextLabel>();
}

void SetMaterialAlpha(engine::Material* material, float alpha) {
    if (!material) return;
    engine::Color color = material->MainColor();
    color.a = alpha;
    material->SetMainColor(color);
}

// The type Curve means the curve alone.
float ThroughCurveAndPreset(float value, const engine::Curve& curve, TweenerUtil::TweenType type) {
    const float curved = curve.Evaluate(value);
    return type == TweenerUtil::TweenType::Curve ? curved : TweenerUtil::EvalTweenPreset(curved, type);
}

}  // namespace

void TweenAlpha::Describe(engine::TypeBuilder<TweenAlpha>& type) {
    type.Class<SmoothTweener>("TweenAlpha");
    type.Field("m_alphaStart", &TweenAlpha::m_alphaStart);
    type.Field("m_alphaEnd", &TweenAlpha::m_alphaEnd);
}

void TweenAlpha::Init() {
    m_image = GetComponent<engine::Graphic>();
    m_canvasGroup = GetComponent<engine::CanvasGroup>();
    m_renderer = GetComponent<engine::Renderer>();
    if (!m_image && !m_canvasGroup && !m_renderer) SetEnabled(false);
}

void TweenAlpha::ApplyValue() {
    const float alpha = TweenerUtil::LerpUnclamped(m_alphaStart, m_alphaEnd, ClampedValue());
    if (m_canvasGroup) return m_canvasGroup->SetAlpha(alpha);
    if (m_image) return QM::ExtensionMethods::SetAlpha(*m_image, alpha);
    if (m_renderer) SetMaterialAlpha(m_renderer->OwnMaterial(), alpha);
}

void TweenColor::Describe(engine::TypeBuilder<TweenColor>& type) {
    type.Class<SmoothTweener>("TweenColor");
    type.Field("m_colorStart", &TweenColor::m_colorStart);
    type.Field("m_colorEnd", &TweenColor::m_colorEnd);
    type.Operation("BlendFromCurrentToNewEndColor", &TweenColor::BlendFromCurrentToNewEndColor);
}

void TweenColor::BlendFromCurrentToNewEndColor(engine::Color endColor) {
    Init();
    m_colorStart = m_graphic ? m_graphic->GetColor() : engine::Color{};
    m_colorEnd = endColor;
    Play(Direction::Forward);
}

void TweenColor::Init() {
    m_graphic = ImageOrLabelBeside(*this);
    if (!m_graphic) SetEnabled(false);
}

void TweenColor::ApplyValue() {
    if (m_graphic) m_graphic->SetColor(engine::Lerp(m_colorStart, m_colorEnd, ClampedValue()));
}

void TweenScaleAndColor::Describe(engine::TypeBuilder<TweenScaleAndColor>& type) {
    type.Class<SmoothTweener>("TweenScaleAndColor");
    type.Field("m_colorStart", &TweenScaleAndColor::m_colorStart);
    type.Field("m_scaleStart", &TweenScaleAndColor::m_scaleStart);
    type.Field("m_scaleEnd", &TweenScaleAndColor::m_scaleEnd);
}

void TweenScaleAndColor::Init() {
    m_graphic = ImageOrLabelBeside(*this);
    if (!m_graphic) SetEnabled(false);
}

void TweenScaleAndColor::ApplyValue() {
    if (!m_graphic) return;
    const auto lighter = [this](float channel) { return std::clamp(Lightened(channel), 0.0f, 1.0f); };
    const engine::Color end{lighter(m_colorStart.r), lighter(m_colorStart.g), lighter(m_colorStart.b), m_colorStart.a};
    transform().SetLocalScale(TweenerUtil::LerpUnclamped(m_scaleStart, m_scaleEnd, GetModifiedValue()));
    m_graphic->SetColor(engine::Lerp(m_colorStart, end, ClampedValue()));
}

void TweenScaleAndBrightness::Describe(engine::TypeBuilder<TweenScaleAndBrightness>& type) {
    type.Class<TweenScaleAndColor>("TweenScaleAndBrightness");
    type.Field("m_brightnessEndMultiplier", &TweenScaleAndBrightness::m_brightnessEndMultiplier);
}

void TweenScaleAndLightness::Describe(engine::TypeBuilder<TweenScaleAndLightness>& type) {
    type.Class<TweenScaleAndColor>("TweenScaleAndLightness");
    type.Field("m_lightnessEndAddition", &TweenScaleAndLightness::m_lightnessEndAddition);
}

void TweenerMaterialAlpha::Describe(engine::TypeBuilder<TweenerMaterialAlpha>& type) {
    type.Class<Tweener>("TweenerMaterialAlpha");
    type.Field("m_tweenObj", &TweenerMaterialAlpha::m_tweenObj);
    type.Field("m_alphaTweenType", &TweenerMaterialAlpha::m_alphaTweenType);
    type.Field("m_alphaCurve", &TweenerMaterialAlpha::m_alphaCurve);
}

void TweenerMaterialAlpha::ApplyValue() {
    if (m_alphaTweenType == TweenerUtil::TweenType::None) return;
    SetMaterialAlpha(m_tweenObj.Get(), ThroughCurveAndPreset(GetTweenValue(), m_alphaCurve, m_alphaTweenType));
}

void TweenerScaleAndAlpha::Describe(engine::TypeBuilder<TweenerScaleAndAlpha>& type) {
    type.Class<Tweener>("TweenerScaleAndAlpha");
    type.Field("m_alphaTweenType", &TweenerScaleAndAlpha::m_alphaTweenType);
    type.Field("m_alphaCurve", &TweenerScaleAndAlpha::m_alphaCurve);
    type.Field("m_scaleTweenType", &TweenerScaleAndAlpha::m_scaleTweenType);
    type.Field("m_scaleCurve", &TweenerScaleAndAlpha::m_scaleCurve);
}

void TweenerScaleAndAlpha::Init() {
    m_tweenObj = GetComponent<engine::Image>();
}

void TweenerScaleAndAlpha::ApplyValue() {
    if (!m_tweenObj) return;
    if (m_alphaTweenType != TweenerUtil::TweenType::None) {
        QM::ExtensionMethods::SetAlpha(*m_tweenObj,
                                       ThroughCurveAndPreset(GetTweenValue(), m_alphaCurve, m_alphaTweenType));
    }
    if (m_scaleTweenType != TweenerUtil::TweenType::None) {
        const float scale = ThroughCurveAndPreset(GetTweenValue(), m_scaleCurve, m_scaleTweenType);
        transform().SetLocalScale({scale, scale, scale});
    }
}
