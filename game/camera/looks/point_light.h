#pragma once

#include <algorithm>

#include "engine/shown/motion/curve.h"
#include "game/camera/looks/light_manager.h"
#include "game/core/pools/pool.h"

namespace QM {

// A steady light: a torch.
class PointLight : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PointLight>& type);
    ~PointLight() override { LightManager::RemoveLight(m_lightData); }

    void SetIntensity(float intensity) { m_intensity = intensity; }

    void OnEnabled() override { LightManager::AddLight(m_lightData); }
    void OnStarted() override { LightManager::AddLight(m_lightData); }  // the manager may have come after it
    void OnUpdate() override;
    void OnDisabled() override { LightManager::RemoveLight(m_lightData); }

    engine::Color m_color;
    float m_intensity = 2;
    float m_attenuation = 10;  // its range

private:
    PointLightData m_lightData{.vPos = {}, .color = {}, .fIntensity = 0, .fAtten = 1, .vCol = {}};  // dark until placed
};

// A short light whose intensity follows a curve: an explosion's.
class PointLightFlash : public Poolable {
public:
    static void Describe(engine::TypeBuilder<PointLightFlash>& type);
    ~PointLightFlash() override { LightManager::RemoveLight(m_lightData); }

    float Duration() const { return std::max(m_duration, 0.05f); }
    void SetDuration(float seconds) { m_duration = seconds; }

    void OnAllocFromPool() override { SetEnabled(true); }
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override { LightManager::RemoveLight(m_lightData); }

    bool m_loop = false;
    float m_baseIntensity = 2;
    float c_maxIntensity = 1000;            // of the curve
    engine::Curve m_intensityOverLifetime;  // from 0 to 1
    PointLightData m_lightData;

private:
    void Shine();

    float m_duration = 0.5f;
    float m_fTimer = 0;
};

}  // namespace QM
