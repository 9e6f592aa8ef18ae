#pragma once

#include <array>
#include <vector>

#include "engine/objects/component.h"

namespace QM {

struct PointLightData {
    static void Describe(engine::TypeBuilder<PointLightData>& type);

    engine::Vec3 vPos;  // in the world
    engine::Color color;
    float fIntensity = 1;
    float fAtten = 1;   // its range
    engine::Vec3 vCol;  // colour times intensity, as the shaders get it
};

// Tells the shaders of four point lights: of all that there are, those that came last.
class LightManager : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<LightManager>& type);

    // Nothing happens without a manager. The light stays its owner's, who removes it before it ends.
    static void AddLight(PointLightData& light);
    static void RemoveLight(PointLightData& light);
    static bool IsInstanceCreated() { return static_cast<bool>(s_Instance); }
    static engine::Color GetVeryRoughAmbientBoost();

    void ResetLights();
    int NumActiveLights() const { return m_numActiveLights; }

    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override;

private:
    static constexpr int c_slots = 4;
    static constexpr PointLightData c_unusedLight{{0, 1000, 0}, {0, 0, 0, 0}, 1, 1, {}};

    void WriteVectors() const;

    static inline engine::Ref<LightManager> s_Instance;

    std::vector<PointLightData*> m_AllLights;  // the first four shine
    std::array<PointLightData, c_slots> m_aActiveLights{c_unusedLight, c_unusedLight, c_unusedLight, c_unusedLight};
    int m_numActiveLights = 0;
    int lastReplacedIdx = 0;
    bool needsRefresh = false;
};

}  // namespace QM
