/*
 * Drives the particle effects of a comet's model. CometVFX passes a rate or a switch on to the
 * entries of m_vfx, while turning emission on and off works on a separate list of particle
 * systems, found by a search of the scene.
 */
#include "game/meta/chests/ui/opening/stage/comet_vfx.h"

#include "game/widgets/parts.h"

const engine::EnumTable& EnumTableOf(CometState) {
    // The numbers follow the order of CometState, so a new state needs its entry here too.
    static constexpr engine::EnumMember members[] = {
        {"Stored", 0},     {"Extracting", 1},  {"Extracted", 2}, {"Dragging", 3},
        {"InCrucible", 4}, {"TapSequence", 5}, {"Exploding", 6},
    };
    static constexpr engine::EnumTable table{"CometState", members};
    return table;
}

void CometVFX::VFX::Describe(engine::TypeBuilder<VFX>& type) {
    type.Record("CometVFX.VFX");
    ENGINE_FIELDS(m_particleSystem, m_minEmission, m_maxEmission, m_sceneObjectVFX);
}

void CometVFX::VFX::SetEmissionFraction(float fraction) const {
    // Linear between the two rates: with the defaults 50 and 130, a fraction of 0.25 gives 70. The
    // fraction isn't clamped.
    if (m_particleSystem) m_particleSystem->rateOverTime = m_minEmission + (m_maxEmission - m_minEmission) * fraction;
}

void CometVFX::VFX::SetVFXActive(bool enabled) const {
    ShowPart(m_sceneObjectVFX, enabled);
}

void CometVFX::Describe(engine::TypeBuilder<CometVFX>& type) {
    type.Class<engine::Component>("CometVFX");
    ENGINE_FIELDS(m_cometState, m_vfx);
    type.Operation("SetEmissionFraction", &CometVFX::SetEmissionFraction);
    type.Operation("SetVFXActive", &CometVFX::SetVFXActive);
    type.Operation("SetEmissionEnabled", &CometVFX::SetEmissionEnabled);
}

void CometVFX::SetEmissionFraction(float fraction) {
    for (const VFX& vfx : m_vfx) vfx.SetEmissionFraction(fraction);
}

void CometVFX::SetVFXActive(bool enabled) {
    for (const VFX& vfx : m_vfx) vfx.SetVFXActive(enabled);
    SetEmissionEnabled(enabled);
}

void CometVFX::SetEmissionEnabled(bool enabled) {
    // Searched on the first call and then kept, with inactive objects included so that effects
    // hidden at that moment are found too. Systems added after that are not picked up.
    if (m_particleSystems.empty()) {
        for (auto* system : sceneObject().GetComponentsBelow<engine::ParticleSystem>(engine::Inactive::Include))
            m_particleSystems.emplace_back(system);
    }
    for (const engine::Ref<engine::ParticleSystem>& system : m_particleSystems) {
        if (system) system->emissionEnabled = enabled;
    }
}

void CometCrucible::Describe(engine::TypeBuilder<CometCrucible>& type) {
    type.Class<engine::Component>("CometCrucible");
    ENGINE_FIELDS(m_vfx);
}
