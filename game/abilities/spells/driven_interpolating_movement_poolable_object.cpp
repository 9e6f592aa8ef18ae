/*
 * Moves an object from an origin to a target as far as its caller's progress says. Process only
 * works out position and facing; OnUpdate puts them on the transform.
 */
#include "game/abilities/spells/driven_interpolating_movement_poolable_object.h"

#include <algorithm>

#include "engine/objects/transform.h"

void DrivenInterpolatingMovementPoolableObject::Describe(
    engine::TypeBuilder<DrivenInterpolatingMovementPoolableObject>& type) {
    type.Class<QM::Poolable>("DrivenInterpolatingMovementPoolableObject");
    ENGINE_FIELDS(m_heightAnimCurve, m_lookAlongMovement);
}

void DrivenInterpolatingMovementPoolableObject::Init(engine::Vec3 origin, engine::Vec3 target) {
    m_origin = m_currentPosition = origin;
    m_target = target;
    m_lookAtDirection = engine::Quat::LookRotation(target - origin);
}

void DrivenInterpolatingMovementPoolableObject::Process(float progress) {
    const float way = std::clamp(progress, 0.0f, 1.0f);
    const float height = std::clamp(m_heightAnimCurve.Evaluate(progress), 0.0f, 1.0f);
    engine::Vec3 next = engine::Lerp(m_origin, m_target, way);
    // Height follows its own curve instead of the straight line: from 0 to 4, a curve value of 0.5
    // gives 2.
    next.y = engine::Lerp(m_origin.y, m_target.y, height);
    // Without movement there is no direction to look in, so the last facing stays.
    if (m_lookAlongMovement && next != m_currentPosition)
        m_lookAtDirection = engine::Quat::LookRotation(next - m_currentPosition);
    m_currentPosition = next;
}

void DrivenInterpolatingMovementPoolableObject::OnUpdate() {
    transform().SetPosition(m_currentPosition);
    transform().SetRotation(m_lookAtDirection);
}
