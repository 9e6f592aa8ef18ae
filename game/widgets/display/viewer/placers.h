#pragma once

#include "engine/base/math.h"
#include "engine/objects/component.h"
#include "engine/types/type_info.h"

// Keeps its object at one height in the world, whatever animates it.
class ResetHeight : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ResetHeight>& type);

    void OnLateUpdate() override;

private:
    float m_height = 0;
};

class ResetOrientation : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ResetOrientation>& type);

    void OnLateUpdate() override;
};

// Follows the finger while that is down.
class PositionMarkerToInput : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PositionMarkerToInput>& type);

    void OnUpdate() override;

private:
    engine::Vec3 m_offset;
};
