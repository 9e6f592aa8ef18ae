// The shaders that are there whatever the content. They are written like those in content/shaders.

#include <utility>

#include "engine/shown/materials/shader_source.h"

namespace engine {
namespace {

// Each text passes through the same reader as a file, so a "WITH_" name in it becomes an optional
// value: "Canvas" has "_DetailTex" and "_Saturation". None has a vertex section. In "CanvasText",
// `edge` is the share of the 0 to 1 range that one pixel spans: at one texel a pixel it is 1/12,
// so alpha climbs from 0 to 1 while `inside` goes from -1/24 to 1/24. Its lower limit prevents a
// division by 0.
constexpr std::pair<std::string_view, std::string_view> c_standardShaders[] = {
    {"Lit", R"(
#pragma light sun
#pragma fog
vec4 Paint() { return Lit(BaseColor()); }
)"},

    {"Unlit", R"(
vec4 Paint() { return BaseColor(); }
)"},

    {"Transparent", R"(
#pragma blend alpha
#pragma onGround
vec4 Paint() { return BaseColor(); }
)"},

    {"Additive", R"(
#pragma blend add
vec4 Paint() { return BaseColor(); }
)"},

    {"Canvas", R"(
#pragma blend alpha
uniform sampler2D _DetailTex;
uniform float _Saturation = 1;

vec4 Paint() {
    vec4 color = BaseColor();
#ifdef WITH_DetailTex
    vec4 detail = texture(_DetailTex, uv2);
    color.rgb *= mix(vec3(1), detail.rgb, detail.a);
#endif
#ifdef WITH_Saturation
    color.rgb = mix(vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), color.rgb, _Saturation);
#endif
    return color;
}
)"},

    // The texture's alpha says how far away the outline of the letter is.
    {"CanvasText", R"(
#pragma blend alpha
uniform float _Saturation = 1;

vec4 Paint() {
    float inside = texture(_MainTex, uv).a - 0.5;
    vec4 color = Tint();
    // Not by the change of `inside` itself: across a thin stem that is 0, and the stem would be lost. From 0 to 1 are
    // twelve texels: see FontFile::Reach.
    vec2 texels = uv * vec2(textureSize(_MainTex, 0));
    float edge = (length(dFdx(texels)) + length(dFdy(texels))) / 2 / 12;
    color.a *= clamp(inside / clamp(edge, 0.0001, 1) + 0.5, 0, 1);
#ifdef WITH_Saturation
    color.rgb = mix(vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), color.rgb, _Saturation);
#endif
    return color;
}
)"},

    {"Copy", R"(
#pragma passes 1
vec4 Paint() { return texture(_MainTex, uv); }
)"},
};

}  // namespace

// No text in the table is empty, as each begins with a line break, so ShaderSource::Find can take
// an empty result for an unknown name.
std::string_view StandardShaderText(std::string_view name) {
    for (const auto& [known, text] : c_standardShaders) {
        if (known == name) return text;
    }
    return {};
}

}  // namespace engine
