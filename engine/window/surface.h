#pragma once

#include "engine/canvas/frame_renderer.h"
#include "engine/shown/materials/shader_source.h"

namespace engine {

// The material's shader. Without one, graphics are drawn as "Canvas" and models as "Lit".
const ShaderSource& ShaderOf(const Material* material, bool graphic);

// Hides nothing behind it, so it is drawn after all that does.
bool IsSeeThrough(const ShaderSource& shader, const Material* material, const ShaderValues* values);

// Who has the value: the renderer, else the material, else the global ones. None when nobody does.
const ShaderValue* ValueOf(NameHash name, const Material* material, const ShaderValues* values);

// "_Color", no more opaque than "_Alpha" where there is one.
Color MainColorOf(const Material* material, const ShaderValues* values);

}  // namespace engine
