/*
 * Feeds numbers to shaders from components that sit beside or point at what is drawn. Some work
 * per frame: they advance a clock or take an animated field, bring it into a range, and set a
 * named value on a material. Others write once, as they are created or enabled. Missing images,
 * renderers and materials are passed over without a message, so a component that is not set up
 * does nothing.
 */
#include "game/camera/components/animators/materials.h"

#include <numbers>

#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"

void ApplySheen::Describe(engine::TypeBuilder<ApplySheen>& type) {
    type.Class<engine::Component>("ApplySheen");
    ENGINE_FIELDS(m_image, m_sheenTimer);
}

void ApplySheen::OnUpdate() {
    // OnCreated calls this too, so the material has the value before the first update.
    if (m_image) m_image->OwnMaterial().SetFloat("_SheenTimer", m_sheenTimer);
}

void ScanlineController::Describe(engine::TypeBuilder<ScanlineController>& type) {
    type.Class<engine::Component>("ScanlineController");
    ENGINE_FIELDS(m_scanlineImage, m_scanlineMaterial, m_scanlineScrollRate, m_scanlineVScale, m_pulseScrollRate,
                  m_pulseVScale);
}

void ScanlineController::OnUpdate() {
    engine::Material* const material = m_scanlineImage ? &m_scanlineImage->OwnMaterial() : m_scanlineMaterial.Get();
    if (!material) return;
    const float seconds = engine::Clock::UnscaledDeltaTime();
    // fmod keeps the fraction, so a long run costs no precision: 0.95 + 0.1 becomes 0.05. A
    // negative rate gives values between -1 and 0.
    m_scanlineScroll = std::fmod(m_scanlineScroll + m_scanlineScrollRate * seconds, 1.0f);
    m_pulseScroll = std::fmod(m_pulseScroll + m_pulseScrollRate * seconds, 1.0f);
    material->SetVector("_ScanlineControl", {m_scanlineVScale, m_scanlineScroll, 0, 0});
    material->SetVector("_PulseControl", {m_pulseVScale, m_pulseScroll, 0, 0});
}

const engine::EnumTable& EnumTableOf(MaterialTimingController::WrapMode) {
    // The numbers must match the order of WrapMode. The table is static because the caller gets a
    // reference to it.
    static constexpr engine::EnumMember members[] = {{"One", 0}, {"TwoPi", 1}};
    static constexpr engine::EnumTable table{"TimingWrapMode", members};
    return table;
}

void MaterialTimingController::Mapping::Describe(engine::TypeBuilder<Mapping>& type) {
    type.Record("MaterialTimingController.Mapping");
    ENGINE_FIELDS(m_targetName, m_speedMultiplier, m_wrapMode);
}

void MaterialTimingController::Describe(engine::TypeBuilder<MaterialTimingController>& type) {
    type.Class<engine::Component>("MaterialTimingController");
    ENGINE_FIELDS(m_mappings);
}

void MaterialTimingController::OnLateUpdate() {
    auto* const graphic = GetComponent<engine::Graphic>();
    auto* const renderer = GetComponent<engine::Renderer>();
    // A graphic goes before a renderer when the object has both.
    engine::Material* const material = graphic ? &graphic->OwnMaterial() : renderer ? renderer->OwnMaterial() : nullptr;
    if (!material) return;
    for (const Mapping& mapping : m_mappings) {
        // The period has to suit the shader's use of the value. At 12.5 seconds and speed 1, One
        // gives 0.5 and TwoPi about 6.217, which a sine carries across the wrap without a jump.
        const float period = mapping.m_wrapMode == WrapMode::One ? 1 : 2 * std::numbers::pi_v<float>;
        // Taken from the time since the scene loaded, not added up here, so components with the
        // same speed and wrap run in step.
        material->SetFloat(mapping.m_targetName,
                           std::fmod(engine::Clock::SinceSceneLoad() * mapping.m_speedMultiplier, period));
    }
}

void UVScroll::Describe(engine::TypeBuilder<UVScroll>& type) {
    type.Class<engine::Component>("UVScroll");
    ENGINE_FIELDS(m_scrollAxis, m_scrollSpeed);
}

void UVScroll::OnCreated() {
    // Without a renderer there is nothing to scroll, so the updates are switched off.
    if (!GetComponent<engine::Renderer>()) SetEnabled(false);
}

void UVScroll::OnUpdate() {
    constexpr float c_wrap = 1000;
    m_offset += m_scrollAxis * (m_scrollSpeed * engine::Clock::DeltaTime());
    auto* const renderer = GetComponent<engine::Renderer>();
    if (engine::Material* const material = renderer ? renderer->OwnMaterial() : nullptr)
        material->SetMainTextureOffset(m_offset);
    // Takes away a whole number of repeats, so a repeating texture does not jump: 1000.25 becomes
    // 0.25.
    if (m_offset.x > c_wrap) m_offset.x -= c_wrap;
    if (m_offset.y > c_wrap) m_offset.y -= c_wrap;
}

void ShaderAttributeTween::Describe(engine::TypeBuilder<ShaderAttributeTween>& type) {
    type.Class<engine::Component>("ShaderAttributeTween");
    ENGINE_FIELDS(m_attributeName, m_duration, m_delay, m_renderer, StartValue, EndValue);
}

void ShaderAttributeTween::OnEnabled() {
    // Goes back to the start at once, so that the delay shows StartValue and not what an earlier
    // run left behind.
    m_timer = 0;
    Write(StartValue);
}

void ShaderAttributeTween::OnUpdate() {
    m_timer += engine::Clock::DeltaTime();
    if (m_timer <= m_delay) return;
    // Keeps a duration of zero out of the division below; the value then goes straight to its end
    // after the delay.
    if (m_duration <= 0) return Write(EndValue);
    // With a delay of 1 and a duration of 2, a timer of 2 gives (2 - 1) / 2, half way.
    if (m_timer <= m_delay + m_duration) Write(engine::Lerp(StartValue, EndValue, (m_timer - m_delay) / m_duration));
}

void ShaderAttributeTween::Write(float value) const {
    if (engine::Material* const material = m_renderer ? m_renderer->OwnMaterial() : nullptr)
        material->SetFloat(m_attributeName, value);
}

void SetMaterialPropertyBlock::ColorPropertyBlock::Describe(engine::TypeBuilder<ColorPropertyBlock>& type) {
    type.Record("ColorPropertyBlock");
    ENGINE_FIELDS(propertyName, propertyColor);
}

void SetMaterialPropertyBlock::Describe(engine::TypeBuilder<SetMaterialPropertyBlock>& type) {
    type.Class<engine::Component>("SetMaterialPropertyBlock");
    ENGINE_FIELDS(m_renderer, m_colorProperties);
}

void SetMaterialPropertyBlock::OnEnabled() {
    if (!m_renderer) return;
    // Written on enabling alone: a colour changed in the list later needs the component enabled
    // again.
    for (const auto& [name, color] : m_colorProperties) m_renderer->Values().SetColor(name, color);
}

void ForceSetRenderQueue::Describe(engine::TypeBuilder<ForceSetRenderQueue>& type) {
    type.Class<engine::Component>("ForceSetRenderQueue");
    ENGINE_FIELDS(m_materials, m_renderQueue);
}

void ForceSetRenderQueue::OnCreated() {
    for (const auto& material : m_materials) {
        if (material) material->SetRenderQueue(m_renderQueue);
    }
}
