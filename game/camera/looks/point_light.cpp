/*
 * Fills the light records that are handed to LightManager on enabling and taken out on disabling.
 * The steady light copies its settings and place at each update, while the flash runs a timer down
 * and follows its curve until it loops or disables itself.
 */
#include "game/camera/looks/point_light.h"

#include "engine/objects/transform.h"
#include "engine/time/clock.h"

namespace QM {

void PointLight::Describe(engine::TypeBuilder<PointLight>& type) {
    type.Class<engine::Component>("QM.PointLight");
    ENGINE_FIELDS(m_color, m_intensity, m_attenuation);
}

void PointLight::OnUpdate() {
    m_lightData.color = m_color;
    m_lightData.fAtten = m_attenuation;
    m_lightData.fIntensity = m_intensity;
    m_lightData.vPos = transform().Position();
}

void PointLightFlash::Describe(engine::TypeBuilder<PointLightFlash>& type) {
    type.Class<Poolable>("QM.PointLightFlash");
    ENGINE_FIELDS(m_loop, m_duration, m_baseIntensity, c_maxIntensity, m_intensityOverLifetime, m_lightData);
}

// Dark until its first update: the record still has the place of its last use.
void PointLightFlash::OnEnabled() {
    m_lightData.fIntensity = 0;
    LightManager::AddLight(m_lightData);
    m_fTimer = Duration();
}

void PointLightFlash::OnUpdate() {
    m_fTimer -= engine::Clock::DeltaTime();
    if (m_fTimer > 0) return Shine();
    if (m_loop) {
        m_fTimer = Duration();
    } else {
        SetEnabled(false);
    }
}

void PointLightFlash::Shine() {
    // With 0.4 of 0.5 seconds left, the curve is read at 0.2. Duration is at least 0.05, so this
    // can't divide by zero.
    const float curve = m_intensityOverLifetime.Evaluate(1 - m_fTimer / Duration());
    m_lightData.vPos = transform().Position();
    m_lightData.fIntensity = std::max(std::min(curve, c_maxIntensity), 0.0f) * m_baseIntensity;
}

}  // namespace QM
