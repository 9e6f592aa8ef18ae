#pragma once

#include "engine/shown/motion/curve.h"
#include "game/camera/looks/point_light.h"

// Lets the unit beside it glow in a slow pulse: otherwise during a hero's ability, and no more once it is dead.
class PulseEmissive : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PulseEmissive>& type);

    void OnEnabled() override { m_specialBlend = m_deadBlend = 0; }
    void OnUpdate() override;

private:
    engine::Color m_minCol;
    engine::Color m_maxCol;
    engine::Curve m_curve;
    float m_duration = 1;  // seconds of one pulse
    engine::Color m_minColSpecial;
    engine::Color m_maxColSpecial;
    engine::Curve m_curveSpecial;
    engine::Color m_deadCol{0, 0, 0, 1};

    float m_timer = 0;  // from 0 to 1
    float m_specialBlend = 0;
    float m_deadBlend = 0;
};

// The light beside it comes up from darkness, each time it is enabled.
class IncreaseLightIntensityOnEnable : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<IncreaseLightIntensityOnEnable>& type);

    void OnCreated() override;
    void OnEnabled() override;

private:
    engine::Routine Increase();

    engine::Ref<QM::PointLight> m_light;
    float m_targetIntensity = 1;
    float m_duration = 1;  // seconds
    engine::Curve m_curve = engine::Curve::Linear(0, 0, 1, 1);
};
