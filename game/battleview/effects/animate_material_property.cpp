/*
 * Steps a material value through a list, one entry for each start. Internal_Play picks the next
 * entry and restarts the timer, OnUpdate blends from the entry before it, and Write puts the
 * result into the texture offset or the named property. After the last entry the list begins
 * again.
 */
#include "game/battleview/effects/animate_material_property.h"

#include "engine/objects/scene_object.h"
#include "engine/shown/models/renderer.h"
#include "engine/time/clock.h"

const engine::EnumTable& EnumTableOf(AnimateMaterialProperty::MaterialAnimatedProperty) {
    static constexpr engine::EnumMember members[] = {{"MainTexOffsetX", 0}, {"MainTexOffsetY", 1}, {"Property", 2}};
    static constexpr engine::EnumTable table{"MaterialAnimatedProperty", members};
    return table;
}

void AnimateMaterialProperty::Describe(engine::TypeBuilder<AnimateMaterialProperty>& type) {
    type.Class<UnitAttachedVFX>("AnimateMaterialProperty");
    ENGINE_FIELDS(m_materialPropertyName, m_incrementValues, m_incrementDuration, m_animatedMaterialPropertyType);
}

void AnimateMaterialProperty::Init() {
    UnitAttachedVFX::Init();
    // One before the first entry, so that the first start lands on index 0.
    m_incrementValueIndex = -1;
    m_isMoving = false;
}

void AnimateMaterialProperty::Internal_Play() {
    if (m_incrementValues.empty()) return;
    m_incrementTimer = 0;
    m_incrementValueIndex = (m_incrementValueIndex + 1) % static_cast<int>(m_incrementValues.size());
    m_isMoving = true;
}

void AnimateMaterialProperty::OnUpdate() {
    if (!m_isMoving) return;
    const int last = static_cast<int>(m_incrementValues.size()) - 1;
    m_incrementTimer += engine::Clock::DeltaTime();
    // Decided before the blend, so the final update writes the target exactly. A duration of 0
    // ends here too, and the division below isn't reached.
    m_isMoving = m_incrementValueIndex != last && m_incrementTimer < m_incrementDuration;
    // Entry 0 comes from the last one. With 0, 0.5 and 1, the starts blend from 1 to 0, blend from
    // 0 to 0.5, then jump to 1.
    const float from = m_incrementValues[m_incrementValueIndex > 0 ? m_incrementValueIndex - 1 : last];
    const float to = m_incrementValues[m_incrementValueIndex];
    Write(m_isMoving ? engine::Lerp(from, to, m_incrementTimer / m_incrementDuration) : to);
}

void AnimateMaterialProperty::Write(float value) const {
    auto* const renderer = GetComponent<engine::Renderer>();
    engine::Material* const material = renderer ? renderer->OwnMaterial() : nullptr;
    if (!material) return;
    switch (m_animatedMaterialPropertyType) {
        case MaterialAnimatedProperty::MainTexOffsetX:
            return material->SetMainTextureOffset({value, 0});
        case MaterialAnimatedProperty::MainTexOffsetY:
            return material->SetMainTextureOffset({0, value});
        case MaterialAnimatedProperty::Property:
            return material->SetFloat(m_materialPropertyName, value);
    }
}
