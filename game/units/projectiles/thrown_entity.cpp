/*
 * Leaves an entity's flight to its thrown-object component and draws the model where that flight
 * has brought it.
 */
#include "game/units/projectiles/thrown_entity.h"

#include "engine/objects/transform.h"
#include "game/units/movement/thrown_object.h"

void ThrownEntity::Describe(engine::TypeBuilder<ThrownEntity>& type) {
    type.Class<LockstepEntity>("ThrownEntity");
    ENGINE_FIELDS(m_moveComponentThrown);
}

void ThrownEntity::InitPositionAndOrientation(LockstepEntity& start, LockstepEntity& target, Fixed currentOrientation) {
    // The target's position is read once, here, so the throw is aimed at where the target stood at
    // that moment.
    m_moveComponentThrown->InitPositionAndOrientation(*this, start, target.Position.Current(), currentOrientation);
}

Fixed ThrownEntity::GetDuration() const {
    return m_moveComponentThrown->GetMoveDurationToTarget();
}

void ThrownEntity::OnUpdate() {
    engine::Transform& model = transform();
    model.SetLocalPosition(Position.Interpolated());
    // Faces along the flight, not by the entity's Orientation.
    model.SetLocalRotation(engine::Quat::LookRotation(m_moveComponentThrown->GetCurrentDirection()));
}
