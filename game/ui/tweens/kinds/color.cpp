/*
 * These tweens turn a position in time into transparency, colour and, for some, scale. Where there
 * is an Init, it finds the component to change, and ApplyValue then writes the present value to
 * it. The smooth kinds blend between two ends and read ClampedValue for colours but
 * GetModifiedValue for scale. The kinds built straight on Tweener send GetTweenValue through a
 * curve and a preset instead.
 */
#include "game/ui/tweens/kinds/color.h"

#include <algorithm>

#include "engine/canvas/text_label.h"
#include "game/core/utilities/extension_methods.h"

namespace {

// The image wins when both are there. Null means neither, and each Init that calls this then
// disables its tween.
engine::Graphic* ImageOrLabelBeside(const engine::Component& tween) {
    if (auto* const image = tween.GetComponent<engine::Image>()) return image;
    return tween.GetComponent<engine::TextLabel>();
}

// Reads the whole colour and writes it back, so that red, green and blue stay as they are. A null
// material is passed over.
void SetMaterialAlpha(engine::Material* material, float alpha) {
    if (!material) return;
    engine::Color color = material->MainColor();
    color.a = alpha;
    material->SetMainColor(color);
}

// The type Curve means the curve alone.
float ThroughCurveAndPreset(float value, const engine::Curve& curve, TweenerUtil::TweenType type) {
    // The preset gets the curve's result, not the raw value: where the curve gives 0.8 at 0.5, the
    // preset is evaluated at 0.8.
    const float curved = curve.Evaluate(value);
    return type == TweenerUtil::TweenType::Curve ? curved : TweenerUtil::EvalTweenPreset(curved, type);
}

}  // namespace

void TweenAlpha::Describe(engine::TypeBuilder<TweenAlpha>& type) {
    type.Class<SmoothTweener>("TweenAlpha");
    ENGINE_FIELDS(m_alphaStart, m_alphaEnd);
}

void TweenAlpha::Init() {
    m_image = GetComponent<engine::Graphic>();
    m_canvasGroup = GetComponent<engine::CanvasGroup>();
    m_renderer = GetComponent<engine::Renderer>();
    // One of the three is enough to go on; ApplyValue picks which of them is faded.
    if (!m_image && !m_canvasGroup && !m_renderer) SetEnabled(false);
}

void TweenAlpha::ApplyValue() {
    const float alpha = TweenerUtil::LerpUnclamped(m_alphaStart, m_alphaEnd, ClampedValue());
    // The group comes first and ends the step, so a graphic on the same object keeps its own
    // alpha.
    if (m_canvasGroup) return m_canvasGroup->SetAlpha(alpha);
    if (m_image) return QM::ExtensionMethods::SetAlpha(*m_image, alpha);
    if (m_renderer) SetMaterialAlpha(m_renderer->OwnMaterial(), alpha);
}

void TweenColor::Describe(engine::TypeBuilder<TweenColor>& type) {
    type.Class<SmoothTweener>("TweenColor");
    ENGINE_FIELDS(m_colorStart, m_colorEnd);
    type.Operation("BlendFromCurrentToNewEndColor", &TweenColor::BlendFromCurrentToNewEndColor);
}

void TweenColor::BlendFromCurrentToNewEndColor(engine::Color endColor) {
    // The graphic has to be found before its colour is read below, or the blend would start from a
    // default colour.
    Init();
    // Starting from the colour now shown lets a new blend take over from an unfinished one without
    // a jump.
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
    ENGINE_FIELDS(m_colorStart, m_scaleStart, m_scaleEnd);
}

void TweenScaleAndColor::Init() {
    m_graphic = ImageOrLabelBeside(*this);
    if (!m_graphic) SetEnabled(false);
}

void TweenScaleAndColor::ApplyValue() {
    if (!m_graphic) return;
    // Each channel is held within 0 and 1 by itself: with the multiplier 1.3, 0.5 becomes 0.65,
    // but 0.9 would be 1.17 and stops at 1. The start alpha is kept below.
    const auto lighter = [this](float channel) { return std::clamp(Lightened(channel), 0.0f, 1.0f); };
    const engine::Color end{lighter(m_colorStart.r), lighter(m_colorStart.g), lighter(m_colorStart.b), m_colorStart.a};
    transform().SetLocalScale(TweenerUtil::LerpUnclamped(m_scaleStart, m_scaleEnd, GetModifiedValue()));
    m_graphic->SetColor(engine::Lerp(m_colorStart, end, ClampedValue()));
}

void TweenScaleAndBrightness::Describe(engine::TypeBuilder<TweenScaleAndBrightness>& type) {
    type.Class<TweenScaleAndColor>("TweenScaleAndBrightness");
    ENGINE_FIELDS(m_brightnessEndMultiplier);
}

void TweenScaleAndLightness::Describe(engine::TypeBuilder<TweenScaleAndLightness>& type) {
    type.Class<TweenScaleAndColor>("TweenScaleAndLightness");
    ENGINE_FIELDS(m_lightnessEndAddition);
}

void TweenerMaterialAlpha::Describe(engine::TypeBuilder<TweenerMaterialAlpha>& type) {
    type.Class<Tweener>("TweenerMaterialAlpha");
    ENGINE_FIELDS(m_tweenObj, m_alphaTweenType, m_alphaCurve);
}

void TweenerMaterialAlpha::ApplyValue() {
    // None leaves the material's alpha as it is, rather than writing a zero.
    if (m_alphaTweenType == TweenerUtil::TweenType::None) return;
    SetMaterialAlpha(m_tweenObj.Get(), ThroughCurveAndPreset(GetTweenValue(), m_alphaCurve, m_alphaTweenType));
}

void TweenerScaleAndAlpha::Describe(engine::TypeBuilder<TweenerScaleAndAlpha>& type) {
    type.Class<Tweener>("TweenerScaleAndAlpha");
    ENGINE_FIELDS(m_alphaTweenType, m_alphaCurve, m_scaleTweenType, m_scaleCurve);
}

void TweenerScaleAndAlpha::Init() {
    // The tween stays enabled without an image, but ApplyValue then returns at once, so the scale
    // isn't changed either.
    m_tweenObj = GetComponent<engine::Image>();
}

void TweenerScaleAndAlpha::ApplyValue() {
    if (!m_tweenObj) return;
    if (m_alphaTweenType != TweenerUtil::TweenType::None) {
        QM::ExtensionMethods::SetAlpha(*m_tweenObj,
                                       ThroughCurveAndPreset(GetTweenValue(), m_alphaCurve, m_alphaTweenType));
    }
    // Alpha and scale are independent: with one type at None, the other still runs.
    if (m_scaleTweenType != TweenerUtil::TweenType::None) {
        const float scale = ThroughCurveAndPreset(GetTweenValue(), m_scaleCurve, m_scaleTweenType);
        transform().SetLocalScale({scale, scale, scale});
    }
}
