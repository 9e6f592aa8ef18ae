#pragma once

#include "engine/objects/component.h"
#include "engine/objects/transform.h"

// Placed in an arena by its designer: bends the flow field around it when that is baked. Does nothing in a match.
class FlowfieldModifier : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FlowfieldModifier>& type);

    enum class Shape { Rect, Circle };
    enum class Direction { Constant, Attract, Repel };

    float GetWeight(engine::Vec3 localPos) const;
    engine::Vec3 Evaluate(engine::Vec3 pos, engine::Vec3 flowVec) const;

private:
    Shape m_Shape = Shape::Rect;
    Direction m_Direction = Direction::Constant;
    float m_Size = 0;      // half-width of the square, or radius
    float m_WorldDir = 0;  // degrees
    float m_Strength = 1;
    float m_Falloff = 0;  // 0 to 1
};
const engine::EnumTable& EnumTableOf(FlowfieldModifier::Shape);
const engine::EnumTable& EnumTableOf(FlowfieldModifier::Direction);
