#include "engine/shown/views/light.h"

namespace engine {

const EnumTable& EnumTableOf(LightKind) {
    static constexpr EnumMember members[] = {{"Directional", 0}, {"Point", 1}, {"Spot", 2}};
    static constexpr EnumTable table{"LightKind", members};
    return table;
}

void Light::Describe(TypeBuilder<Light>& type) {
    type.Class<Component>("Light");
    type.Field("kind", &Light::kind);
    type.Field("color", &Light::color);
    type.Field("intensity", &Light::intensity);
    type.Field("range", &Light::range);
    type.Field("spotAngle", &Light::spotAngle);
    type.Field("castsShadows", &Light::castsShadows);
    type.Field("shadowBias", &Light::shadowBias);
    type.Field("shadowNormalBias", &Light::shadowNormalBias);
    type.Field("shadowNearPlane", &Light::shadowNearPlane);
    type.Field("shadowStrength", &Light::shadowStrength);
}

}  // namespace engine
