#pragma once

#include <string>
#include <vector>

#include "game/battleview/effects/unit_attached_vfx.h"

// Each start moves a value of the material beside it on to the next one of a list: an ammunition belt, a filling gauge.
class AnimateMaterialProperty : public UnitAttachedVFX {
public:
    static void Describe(engine::TypeBuilder<AnimateMaterialProperty>& type);
    enum class MaterialAnimatedProperty { MainTexOffsetX, MainTexOffsetY, Property };

    void Init() override;
    void OnUpdate() override;

protected:
    void Internal_Play() override;

private:
    void Write(float value) const;

    std::string m_materialPropertyName;
    std::vector<float> m_incrementValues;  // the last one is shown at once
    float m_incrementDuration = 0;         // seconds
    MaterialAnimatedProperty m_animatedMaterialPropertyType = MaterialAnimatedProperty::MainTexOffsetX;

    int m_incrementValueIndex = -1;
    float m_incrementTimer = 0;
    bool m_isMoving = false;
};
const engine::EnumTable& EnumTableOf(AnimateMaterialProperty::MaterialAnimatedProperty);
