/*
 * Sets the listed transforms to a scale of 1 and later gives them back the scales it kept, matched
 * by their place in the list.
 */
#include "game/ar/model/bone_controller.h"

void BoneController::Describe(engine::TypeBuilder<BoneController>& type) {
    type.Class<engine::Component>("BoneController");
    type.Field("m_scaledTransforms", &BoneController::m_scaledTransforms);
}

void BoneController::SetModelAtUnitScale(bool unitScale) {
    // Kept scales mark that unit scale is on. Without this check a second call with true would
    // keep the ones as if they were the original scales.
    if (unitScale != m_savedScales.empty()) return;
    m_savedScales.resize(m_scaledTransforms.size());
    for (std::size_t index = 0; index < m_scaledTransforms.size(); ++index) {
        engine::Transform* const part = m_scaledTransforms[index].Get();
        if (!part) continue;
        if (unitScale) m_savedScales[index] = part->LocalScale();
        part->SetLocalScale(unitScale ? engine::Vec3{1, 1, 1} : m_savedScales[index]);
    }
    if (!unitScale) m_savedScales.clear();
}
