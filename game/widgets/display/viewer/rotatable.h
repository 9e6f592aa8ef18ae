#pragma once

#include "engine/objects/component.h"
#include "engine/types/type_info.h"

// What a drag can turn. The rotation is in units of the drag, not in degrees.
class DrivenRotatable : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<DrivenRotatable>& type);

    virtual void SetRotation(float rotation) = 0;
    virtual float GetRotation() const = 0;
    virtual void ResetRotation() = 0;  // it was touched, or has come to rest
};

// Turns its object about the vertical axis, against the sign of the drag.
class InputRotatable : public DrivenRotatable {
public:
    static void Describe(engine::TypeBuilder<InputRotatable>& type);

    void SetRotation(float rotation) override;
    float GetRotation() const override { return m_rotationScale != 0 ? m_rotation / m_rotationScale : 0; }
    void ResetRotation() override {}

private:
    float m_rotation = 0;  // degrees, from -180 to below 180
    float m_rotationScale = 0.1f;
};
