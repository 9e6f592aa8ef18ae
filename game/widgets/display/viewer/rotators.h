#pragma once

#include "engine/base/math.h"
#include "engine/objects/component.h"
#include "engine/types/type_info.h"

// How fast the rotators on and below its object go.
class RotatorScaler : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<RotatorScaler>& type);

    float SpinScale() const { return spinScale; }
    void SetSpinScale(float scale) { spinScale = scale; }

private:
    float spinScale = 1;
};

// Swings between two orientations.
class RotatorPingPong : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<RotatorPingPong>& type);

    void OnCreated() override;
    void OnLateUpdate() override;

private:
    engine::Vec3 m_minRotation{-20, 0, 0};
    engine::Vec3 m_maxRotation{20, 0, 0};
    float m_speed = 0.3f;  // swings a second
    float m_time = 0;
    engine::Ref<RotatorScaler> m_rotatorScaler;
};

class RotateAroundX : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<RotateAroundX>& type);

    void OnUpdate() override;

private:
    float m_rate = 50;  // degrees a second
};

class RotateAroundZ : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<RotateAroundZ>& type);

    void OnUpdate() override;

private:
    float m_rate = 50;
};
