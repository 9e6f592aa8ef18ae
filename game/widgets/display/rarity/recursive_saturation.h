#pragma once

#include <string>
#include <vector>

#include "engine/canvas/graphic.h"
#include "engine/objects/component.h"
#include "engine/shown/materials/material.h"
#include "engine/types/type_info.h"

// Greys the graphics on and below its object, after the frame's updates. Each gets a material of its own for that,
// which ends with it; one that was never grey keeps the shared one, and can be drawn together with its like.
class RecursiveSaturation : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<RecursiveSaturation>& type);

    static constexpr const char* c_alreadySupportsSaturationTag = "AlreadySupportsSaturation";
    static constexpr const char* c_doNotDesaturateTag = "DoNotDesaturate";

    float Saturation() const { return m_saturation; }  // 0 is grey, 1 full colour
    void SetSaturation(float saturation) { m_saturation = saturation; }

    // After graphics came or were activated. They follow from the next change on, or from ForceApply.
    void Recache() { m_shouldRecache = true; }
    void ForceApply() { m_forceApply = true; }
    void RecacheInternal();

    void OnLateUpdate() override;

private:
    void GiveMaterialTo(engine::Graphic& graphic) const;

    // Either takes the place of the default material, which knows of saturation by itself.
    engine::Ref<engine::Material> m_material;
    std::string m_shader;
    float m_saturation = 1;

    std::vector<engine::Ref<engine::Graphic>> m_graphics;
    std::vector<engine::Ref<RecursiveSaturation>> m_childRecursiveSaturations;
    float m_saturationLastFrame = -1;
    bool m_shouldRecache = true;
    bool m_forceApply = false;
};
