#include "game/widgets/display/viewer/rotators.h"

#include <cmath>

#include "engine/objects/transform.h"
#include "engine/time/clock.h"
#include "game/core/components/auto_component.h"

namespace {

void SpinAround(engine::Transform& spun, engine::Vec3 axis, float degreesPerSecond) {
    spun.SetLocalRotation(spun.LocalRotation() *
                          engine::Quat::AngleAxis(degreesPerSecond * engine::Clock::DeltaTime(), axis));
}

// The shorter way round, at an uneven pace.
engine::Quat BlendRotations(engine::Quat from, engine::Quat to, float blend) {
    const float sign = from.x * to.x + from.y * to.y + from.z * to.z + from.w * to.w < 0 ? -1 : 1;
    const auto part = [&](float engine::Quat::*member) { return engine::Lerp(from.*member, sign * to.*member, blend); };
    const engine::Quat sum{part(&engine::Quat::x), part(&engine::Quat::y), part(&engine::Quat::z),
                           part(&engine::Quat::w)};
    const float length = std::sqrt(sum.x * sum.x + sum.y * sum.y + sum.z * sum.z + sum.w * sum.w);
    return {sum.x / length, sum.y / length, sum.z / length, sum.w / length};
}

}  // namespace

void RotatorScaler::Describe(engine::TypeBuilder<RotatorScaler>& type) {
    type.Class<engine::Component>("RotatorScaler");
    ENGINE_FIELDS(spinScale);
    type.Member("SpinScale", &RotatorScaler::SpinScale, &RotatorScaler::SetSpinScale);
}

void RotatorPingPong::Describe(engine::TypeBuilder<RotatorPingPong>& type) {
    type.Class<engine::Component>("RotatorPingPong");
    ENGINE_FIELDS(m_minRotation, m_maxRotation, m_speed, m_time);
    type.Wire("m_rotatorScaler", &RotatorPingPong::m_rotatorScaler, engine::SearchDirection::Up);
}

void RotatorPingPong::OnCreated() {
    QM::AutoComponent::Setup(*this);
}

void RotatorPingPong::OnLateUpdate() {
    m_time += (m_rotatorScaler ? m_rotatorScaler->SpinScale() : 1) * engine::Clock::DeltaTime() * m_speed;
    m_time -= 2 * std::floor(m_time / 2);
    const float swing = 1 - std::abs(m_time - 1);
    transform().SetLocalRotation(BlendRotations(engine::Quat::Euler(m_minRotation), engine::Quat::Euler(m_maxRotation),
                                                swing * swing * (3 - 2 * swing)));
}

void RotateAroundX::Describe(engine::TypeBuilder<RotateAroundX>& type) {
    type.Class<engine::Component>("RotateAroundX");
    ENGINE_FIELDS(m_rate);
}

void RotateAroundX::OnUpdate() {
    SpinAround(transform(), {1, 0, 0}, m_rate);
}

void RotateAroundZ::Describe(engine::TypeBuilder<RotateAroundZ>& type) {
    type.Class<engine::Component>("RotateAroundZ");
    ENGINE_FIELDS(m_rate);
}

void RotateAroundZ::OnUpdate() {
    SpinAround(transform(), {0, 0, 1}, m_rate);
}
