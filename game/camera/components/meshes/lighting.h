#pragma once

#include <string_view>

#include "engine/shown/models/renderer.h"

// The settings from which a tool makes the picture of highlights, "_QM_PBRSpecLUT".
class GenerateSpecularLUT : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GenerateSpecularLUT>& type);
    static constexpr std::string_view c_fileName = "/PBRSpecularLUT.png";

    int Width = 256;
    int Height = 32;
    float NdotHPower = 4;
    float Scale = 4;
    engine::Ref<engine::Texture> AssignTexture;
    engine::Curve SmoothnessToPower;
    engine::Curve SmoothnessToScale;
    engine::Curve Normalization;
    engine::Curve NdotLContribution;
    engine::Curve WiderSpecContribution;
};

// The colour of the light that the scene's probes give to a surface; white without probes, or for a renderer that
// takes none.
namespace LightProbeUtil {

engine::Vec3 SampleLightProbes(engine::Vec3 worldPos, const engine::Renderer* renderer, engine::Vec3 normal);
inline engine::Vec3 SampleLightProbesUp(engine::Vec3 pos, const engine::Renderer* renderer) {
    return SampleLightProbes(pos, renderer, {0, 1, 0});
}

}  // namespace LightProbeUtil

// Only the listed ones of the models below it cast shadows, and only the listed ones take them.
class ShadowSetup : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ShadowSetup>& type);

    void OnCreated() override;

private:
    std::vector<engine::Ref<engine::Renderer>> m_permittedShadowCasters;
    std::vector<engine::Ref<engine::Renderer>> m_permittedShadowRecievers;
};
