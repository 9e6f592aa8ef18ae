/*
 * Bends a flow direction near the object that carries the component. Evaluate brings the point
 * into the object's local space, GetWeight turns it into a strength, and a push of that size is
 * added along a fixed direction or along the line through the centre. The sum isn't normalized.
 */
#include "game/sim/grid/flowfield_modifier.h"

#include <algorithm>
#include <numbers>

void FlowfieldModifier::Describe(engine::TypeBuilder<FlowfieldModifier>& type) {
    type.Class<engine::Component>("FlowfieldModifier");
    ENGINE_FIELDS(m_Shape, m_Direction, m_Size, m_WorldDir, m_Strength, m_Falloff);
}

const engine::EnumTable& EnumTableOf(FlowfieldModifier::Shape) {
    static constexpr engine::EnumMember members[] = {{"Rect", 0}, {"Circle", 1}};
    static constexpr engine::EnumTable table{"FlowfieldModifier.Shape", members};
    return table;
}

const engine::EnumTable& EnumTableOf(FlowfieldModifier::Direction) {
    static constexpr engine::EnumMember members[] = {{"Constant", 0}, {"Attract", 1}, {"Repel", 2}};
    static constexpr engine::EnumTable table{"FlowfieldModifier.Direction", members};
    return table;
}

float FlowfieldModifier::GetWeight(engine::Vec3 localPos) const {
    float weight = 1;
    if (m_Shape == Shape::Circle) {
        const float distance = engine::Length(engine::Vec2{localPos.x, localPos.z});
        if (distance >= m_Size) return 0;
        if (m_Falloff > 0) weight = (m_Size - distance) / m_Size * m_Falloff;
    } else {
        // m_Size is half the side of the square. With size 4 and falloff 1, the point (3, 1) lies
        // 1 inside the edge and weighs 0.25.
        const float beyondEdge = std::max(std::abs(localPos.x), std::abs(localPos.z)) - m_Size;
        if (beyondEdge >= 0) return 0;
        if (m_Falloff > 0) weight = m_Falloff * (-beyondEdge / m_Size);
    }
    // Clamping comes before the strength, so a falloff of 2 gives full weight over the inner half,
    // and the strength itself may exceed 1.
    return std::clamp(weight, 0.0f, 1.0f) * m_Strength;
}

engine::Vec3 FlowfieldModifier::Evaluate(engine::Vec3 pos, engine::Vec3 flowVec) const {
    const engine::Vec3 local = transform().InverseTransformPoint(pos);
    const float weight = GetWeight(local);
    // A negative strength ends here too and leaves the flow unchanged.
    if (weight <= 0) return flowVec;
    if (m_Direction == Direction::Constant) {
        const float angle = m_WorldDir * std::numbers::pi_v<float> / 180;
        // An angle of 0 degrees points along x, and 90 along negative z, whatever the object's
        // rotation.
        return flowVec + engine::Vec3{std::cos(angle), 0, -std::sin(angle)} * weight;
    }
    const engine::Vec3 away = transform().TransformDirection(engine::Normalized(local));
    return flowVec + (m_Direction == Direction::Attract ? -away : away) * weight;
}
