/*
 * Works out the light at a point from the nearest light probe, and decides which renderers below
 * an object take part in shadows. The probe's coefficients are summed against the direction of the
 * normal, and the result is converted from linear to gamma colour.
 */
#include "game/camera/components/meshes/lighting.h"

#include <algorithm>

#include "engine/objects/scene_object.h"
#include "engine/shown/views/light_probes.h"

namespace {

float LinearToGamma(float linear) {
    // Clamped first, so negative sums and overbright light stay within 0 to 1. A linear 0.5 comes
    // out near 0.735.
    linear = std::clamp(linear, 0.0f, 1.0f);
    return linear <= 0.0031308f ? linear * 12.92f : 1.055f * std::pow(linear, 1 / 2.4f) - 0.055f;
}

}  // namespace

void GenerateSpecularLUT::Describe(engine::TypeBuilder<GenerateSpecularLUT>& type) {
    type.Class<engine::Component>("GenerateSpecularLUT");
    ENGINE_FIELDS(Width, Height, NdotHPower, Scale, AssignTexture, SmoothnessToPower, SmoothnessToScale, Normalization,
                  NdotLContribution, WiderSpecContribution);
}

engine::Vec3 LightProbeUtil::SampleLightProbes(engine::Vec3 worldPos, const engine::Renderer* renderer,
                                               engine::Vec3 normal) {
    const engine::LightProbe* const probe = engine::LightProbes::Nearest(worldPos);
    // White stands for no probe light, and leaves a colour multiplied by it unchanged.
    if (!probe || !renderer || !renderer->UsesLightProbes()) return {1, 1, 1};
    const auto [x, y, z] = Normalized(normal);
    // The order must match that of the probe's coefficients. No constant factors are applied here,
    // so the coefficients have to include them.
    const float harmonics[] = {1, y, z, x, x * y, y * z, 3 * z * z - 1, x * z, x * x - y * y};
    engine::Vec3 light;
    // A probe with fewer coefficients gives a shorter sum and is not read past its end.
    for (std::size_t i = 0; i < std::min(std::size(harmonics), probe->coefficients.size()); ++i) {
        light += probe->coefficients[i] * harmonics[i];
    }
    return {LinearToGamma(light.x), LinearToGamma(light.y), LinearToGamma(light.z)};
}

void ShadowSetup::Describe(engine::TypeBuilder<ShadowSetup>& type) {
    type.Class<engine::Component>("ShadowSetup");
    ENGINE_FIELDS(m_permittedShadowCasters, m_permittedShadowRecievers);
}

void ShadowSetup::OnCreated() {
    // All are switched off before the permitted ones are switched on; the other way round would
    // undo the lists.
    for (auto* const renderer : sceneObject().GetComponentsBelow<engine::MeshRenderer>()) {
        renderer->SetCastsShadows(false);
        renderer->SetReceivesShadows(false);
    }
    for (const auto& renderer : m_permittedShadowCasters) {
        if (renderer) renderer->SetCastsShadows(true);
    }
    for (const auto& renderer : m_permittedShadowRecievers) {
        if (renderer) renderer->SetReceivesShadows(true);
    }
}
