/*
 * Describes a light's settings as named fields and its kinds as words.
 */
#include "engine/shown/views/light.h"

namespace engine {

// The numbers are those of LightKind's enumerators, so a new kind needs its entry here.
const EnumTable& EnumTableOf(LightKind) {
    static constexpr EnumMember members[] = {{"Directional", 0}, {"Point", 1}, {"Spot", 2}};
    static constexpr EnumTable table{"LightKind", members};
    return table;
}

void Light::Describe(TypeBuilder<Light>& type) {
    type.Class<Component>("Light");
    ENGINE_FIELDS(kind, color, intensity, range, spotAngle, castsShadows, shadowBias, shadowNormalBias, shadowNearPlane,
                  shadowStrength);
}

}  // namespace engine
