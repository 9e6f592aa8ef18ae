/*
 * Collects the graphics below an object and writes one saturation value into their materials
 * whenever it changes. Setters only store a value or a flag; the work waits for OnLateUpdate,
 * which first recollects if asked to, then writes. Nested components receive the value as their
 * own and apply it in their own late update.
 */
#include "game/widgets/display/rarity/recursive_saturation.h"

#include <memory>
#include <utility>

#include "engine/canvas/mask.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/materials/name_hash.h"

void RecursiveSaturation::Describe(engine::TypeBuilder<RecursiveSaturation>& type) {
    type.Class<engine::Component>("RecursiveSaturation");
    ENGINE_FIELDS(m_material, m_shader, m_saturation);
    type.Member("Saturation", &RecursiveSaturation::Saturation, &RecursiveSaturation::SetSaturation);
    type.Operation("Recache", &RecursiveSaturation::Recache);
    type.Operation("ForceApply", &RecursiveSaturation::ForceApply);
}

void RecursiveSaturation::RecacheInternal() {
    const std::vector<RecursiveSaturation*> nested = sceneObject().GetComponentsBelow<RecursiveSaturation>();
    m_childRecursiveSaturations.assign(nested.begin(), nested.end());
    m_graphics.clear();
    for (engine::Graphic* graphic : sceneObject().GetComponentsBelow<engine::Graphic>()) {
        const std::string& tag = graphic->sceneObject().Tag();
        // Graphics skipped here are left out of m_graphics, so they keep both their material and
        // their colour. Those that already support saturation are listed, but keep the material
        // they have.
        if (graphic->GetComponent<engine::ShapeMask>() || tag == c_doNotDesaturateTag) continue;
        if (tag != c_alreadySupportsSaturationTag) GiveMaterialTo(*graphic);
        m_graphics.emplace_back(graphic);
    }
}

void RecursiveSaturation::GiveMaterialTo(engine::Graphic& graphic) const {
    // Only the default material is replaced, so a graphic with a special one keeps it. m_material
    // goes before m_shader; with neither, the default stays.
    if (graphic.GetMaterial() != &engine::Graphic::DefaultMaterial()) return;
    if (m_material) return graphic.SetMaterial(m_material);
    if (m_shader.empty()) return;
    const std::unique_ptr<engine::Material> made = engine::Material::Make(m_shader);
    graphic.SetMaterial(made.get());
    // The local material ends with this function, so the graphic has to take its own before that.
    graphic.OwnMaterial();
}

void RecursiveSaturation::OnLateUpdate() {
    static constexpr engine::NameHash c_saturation = "_Saturation";
    if (std::exchange(m_shouldRecache, false)) RecacheInternal();
    // The last value starts at -1, so the first update gets past this even at the initial
    // saturation of 1.
    if (m_saturation == m_saturationLastFrame && !m_forceApply) return;

    m_forceApply = false;
    for (const engine::Ref<engine::Graphic>& graphic : m_graphics) {
        // At 1, a material without the property is left alone, so no copy is made for nothing. At
        // 0.5, each graphic that still exists gets its own.
        if (!graphic || (m_saturation == 1 && !graphic->GetMaterial()->Has(c_saturation))) continue;
        graphic->OwnMaterial().SetFloat(c_saturation, m_saturation);
    }
    for (const engine::Ref<RecursiveSaturation>& nested : m_childRecursiveSaturations) {
        if (nested) nested->m_saturation = m_saturation;
    }
    m_saturationLastFrame = m_saturation;
}
