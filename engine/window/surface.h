#pragma once

#include "engine/canvas/frame_renderer.h"

namespace engine {

// How a material's shader draws. The names are those in content; others, and none, draw as the first row that fits.
struct Surface {
    const char* name;
    bool ofCanvas = false;    // what graphics take that name none
    bool lit = false;         // by the sun; else in its own colours
    bool outlines = false;    // the texture's alpha says how far away the outline is: letters
    bool adds = false;        // its light to what is behind
    bool seeThrough = false;  // always; others only when their colour or their place among the render queues says so

    static const Surface& Of(const Material* material, bool graphic);
};

// Hides nothing behind it, so it is drawn after all that does.
bool IsSeeThrough(const Surface& surface, const Material* material, const ShaderValues* values);

// The renderer's own value, else the material's.
Color MainColorOf(const Material* material, const ShaderValues* values);

}  // namespace engine
