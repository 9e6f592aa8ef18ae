#include "engine/window/surface.h"

namespace engine {
namespace {

constexpr Surface c_surfaces[] = {
    {.name = "Lit", .lit = true},
    {.name = "Unlit"},
    {.name = "Additive", .adds = true, .seeThrough = true},
    {.name = "Canvas", .ofCanvas = true, .seeThrough = true},
    {.name = "CanvasText", .ofCanvas = true, .outlines = true, .seeThrough = true},
};

constexpr int c_seeThroughQueue = 3000;

}  // namespace

const Surface& Surface::Of(const Material* material, bool graphic) {
    if (material) {
        for (const Surface& surface : c_surfaces) {
            if (material->Shader() == surface.name) return surface;
        }
    }
    for (const Surface& surface : c_surfaces) {
        if (surface.ofCanvas == graphic) return surface;
    }
    return c_surfaces[0];
}

bool IsSeeThrough(const Surface& surface, const Material* material, const ShaderValues* values) {
    if (surface.seeThrough || (material && material->RenderQueue() >= c_seeThroughQueue)) return true;
    return MainColorOf(material, values).a < 1;
}

Color MainColorOf(const Material* material, const ShaderValues* values) {
    if (values && values->Has("_Color")) return values->GetColor("_Color");
    return material ? material->MainColor() : Color{};
}

}  // namespace engine
