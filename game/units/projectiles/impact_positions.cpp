/*
 * Turns points stored relative to a model into world points, with the model's transform at the
 * time of the call.
 */
#include "game/units/projectiles/impact_positions.h"

void ImpactPositions::Describe(engine::TypeBuilder<ImpactPositions>& type) {
    type.Record("ImpactPositions");
    ENGINE_FIELDS(m_attachTransform, m_localRelativeImpactPositions);
}

engine::Vec3 ImpactPositions::GetImpactPosition(int index) const {
    const engine::Transform* model = m_attachTransform.Get();
    // An index outside the list throws, but only while there is a model; without one it is not
    // looked at.
    return model ? model->TransformPoint(m_localRelativeImpactPositions.at(index)) : engine::Vec3();
}

engine::Vec3 ImpactPositions::GetImpactWorldPositionClosestTo(engine::Vec3 position) const {
    const engine::Transform* model = m_attachTransform.Get();
    if (!model) return position;
    if (m_localRelativeImpactPositions.empty()) return model->Position();
    engine::Vec3 closest = GetImpactPosition(0);
    for (const engine::Vec3 local : m_localRelativeImpactPositions) {
        const engine::Vec3 point = model->TransformPoint(local);
        // Of points equally near, the earliest in the list stays.
        if (Length(point - position) < Length(closest - position)) closest = point;
    }
    return closest;
}
