#pragma once

#include <compare>
#include <cstdint>
#include <string>

#include "engine/shown/materials/shader_source.h"

namespace engine {

// One of the programs that a shader can become. What is off is not in it, and costs nothing.
struct ShaderVariant {
    enum Feature : std::uint32_t {
        MainTexture = 1 << 0,
        AlphaTexture = 1 << 1,
        Clipped = 1 << 2,
        OpensMask = 1 << 3,
        Fog = 1 << 4,
        PointLights = 1 << 5,
        Shadowed = 1 << 6,
        ByPixel = 1 << 7,
        Highlight = 1 << 8,
        ShadowPass = 1 << 9,
    };
    std::uint32_t features = 0;
    std::uint32_t switches = 0;  // a bit for each keyword of the shader, then for each of its optional values
    int pass = 0;
    auto operator<=>(const ShaderVariant&) const = default;
};

// The whole texts: what every shader is given, its own, and the main function that calls it.
std::string VertexShaderText(const ShaderSource& shader, const ShaderVariant& variant);
std::string PixelShaderText(const ShaderSource& shader, const ShaderVariant& variant);

}  // namespace engine
