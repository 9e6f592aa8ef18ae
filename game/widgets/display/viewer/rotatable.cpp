#include "game/widgets/display/viewer/rotatable.h"

#include <cmath>

#include "engine/base/math.h"
#include "engine/objects/transform.h"

void DrivenRotatable::Describe(engine::TypeBuilder<DrivenRotatable>& type) {
    type.Class<engine::Component>("DrivenRotatable");
}

void InputRotatable::Describe(engine::TypeBuilder<InputRotatable>& type) {
    type.Class<DrivenRotatable>("InputRotatable");
    ENGINE_FIELDS(m_rotation, m_rotationScale);
}

void InputRotatable::SetRotation(float rotation) {
    const float yaw = m_rotationScale * rotation;
    m_rotation = yaw - 360 * std::floor((yaw + 180) / 360);
    transform().SetLocalRotation(engine::Quat::Euler({0, -m_rotation, 0}));
}
