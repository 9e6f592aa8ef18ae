/*
 * Puts together the GLSL text of a shader's vertex and fragment stage out of fixed pieces and the
 * shader's own text. A stage is the version line, the definitions, the declarations that both
 * stages share, those of the one stage, the shader's text, and last a main function that calls
 * into it. Variants of a shader differ only in their definitions, which turn parts of the pieces
 * on and off. What is worked out at the vertices reaches the pixels through the VARYING names,
 * which are outputs in one stage and inputs in the other. Nothing is kept between calls.
 */
#include "engine/window/gl_shader_text.h"

#include <utility>

namespace engine {
namespace {

constexpr const char* c_bothStagesText = R"(
VARYING vec2 uv;
uniform sampler2D _MainTex;
uniform float time;

#ifndef PASS
VARYING vec2 uv2;
VARYING vec3 localPosition;
VARYING vec3 worldPosition;
VARYING vec3 worldNormal;
VARYING vec4 vertexColor;
VARYING vec4 screenPosition;
VARYING vec3 softLight;
VARYING vec3 sunlight;
VARYING float fogAmount;

uniform vec4 _Color;
uniform vec3 eyePosition;
uniform vec3 towardsSun;
uniform vec3 sunColor;

uniform vec4 _CharacterLightColor = vec4(1);
uniform vec4 _FogParams;
uniform vec4 _FogColor;
uniform vec4 _VtxLightPosX, _VtxLightPosY, _VtxLightPosZ, _VtxLightAttenSq;
uniform vec3 _VtxLightCol0, _VtxLightCol1, _VtxLightCol2, _VtxLightCol3;

vec3 DirectColor() {
#ifdef CHARACTER_LIGHT
    return _CharacterLightColor.rgb * vec3(0.62, 0.59, 0.52);
#else
    return sunColor;
#endif
}

// All that no shadow holds back: the sky, and the four point lights.
vec3 SoftLightAt(vec3 place, vec3 normal) {
    vec3 light = mix(vec3(0.36, 0.34, 0.36), vec3(0.55, 0.60, 0.70), normal.y * 0.5 + 0.5);
#ifdef CHARACTER_LIGHT
    light *= _CharacterLightColor.w;
#endif
#ifdef QM_VERTEXLIT
    vec4 x = _VtxLightPosX - place.x, y = _VtxLightPosY - place.y, z = _VtxLightPosZ - place.z;
    vec4 distanceSquared = max(x * x + y * y + z * z, 0.0001);
    vec4 facing = (x * normal.x + y * normal.y + z * normal.z) * inversesqrt(distanceSquared);
    vec4 reach = max(1 - distanceSquared * _VtxLightAttenSq * 0.25, 0);  // nothing at its range
    vec4 amount = max(facing * 0.7 + 0.3, 0) * reach * reach;
    light += _VtxLightCol0 * amount.x + _VtxLightCol1 * amount.y + _VtxLightCol2 * amount.z + _VtxLightCol3 * amount.w;
#endif
    return light;
}

vec3 SunlightOn(vec3 normal) {
    return DirectColor() * max(dot(normal, towardsSun), 0);
}

float FogAt(vec3 place) {
    float amount = clamp((distance(place, eyePosition) - _FogParams.x) * _FogParams.y, 0, 1);
    return mix(amount, amount * (2 - amount), _FogParams.z) * _FogColor.a;
}
#endif
)";

// The locations are fixed, so vertex arrays can be set up without asking a program. placement
// takes three of them, 5 to 7, one for each row of a matrix whose last row is taken to be 0 0 0 1.
// Vertex is what Shape is given before anything is placed in the world.
constexpr const char* c_beforeVertexText = R"(
layout(location = 0) in vec3 inPosition;
layout(location = 1) in vec3 inNormal;
layout(location = 2) in vec2 inUv;
layout(location = 3) in vec4 inColor;
layout(location = 4) in vec2 inUv2;
layout(location = 5) in vec4 placement[3];

uniform mat4 worldToClip;
uniform vec4 textureScaleOffset;

struct Vertex {
    vec3 position;
    vec3 normal;
    vec2 uv;
    vec2 uv2;
    vec4 color;
};
)";

// In a pass the vertices 0, 1 and 2 get the uv (0,0), (2,0) and (0,2), so the corners lie at
// (-1,-1), (3,-1) and (-1,3), and the visible part has uv from 0 to 1 without a vertex buffer.
// Otherwise normals go through the cross products of the placement's rows, which keeps them
// upright under uneven scales. The sign turns them back after mirroring, and 1e-30 guards against
// a normal of length zero. Without shadows the sunlight joins softLight, so that pixels need one
// value fewer.
constexpr const char* c_afterVertexText = R"(
#ifdef PASS
void main() {
    uv = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2;  // one triangle that covers everything
    gl_Position = vec4(uv * 2 - 1, 0, 1);
}
#else
void main() {
    Vertex vertex = Vertex(inPosition, inNormal, inUv * textureScaleOffset.xy + textureScaleOffset.zw, inUv2, inColor);
#ifdef SHAPES
    Shape(vertex);
#endif
    vec4 point = vec4(vertex.position, 1);
    vec3 place = vec3(dot(placement[0], point), dot(placement[1], point), dot(placement[2], point));
    // Right for every scale, mirrored ones included.
    vec3 x = placement[0].xyz, y = placement[1].xyz, z = placement[2].xyz;
    vec3 normal = vertex.normal * mat3(cross(y, z), cross(z, x), cross(x, y));
    normal *= sign(dot(x, cross(y, z))) * inversesqrt(max(dot(normal, normal), 1e-30));

    uv = vertex.uv;
    uv2 = vertex.uv2;
    localPosition = vertex.position;
    worldPosition = place;
    worldNormal = normal;
    vertexColor = vertex.color;
    gl_Position = screenPosition = worldToClip * vec4(place, 1);
    // What the pixels don't read is left out when the program is built.
    sunlight = SunlightOn(normal);
    softLight = SoftLightAt(place, normal);
#ifndef SHADOWED
    softLight += sunlight;
#endif
    fogAmount = FogAt(place);
#ifdef PAINTED_AT_VERTICES
    vertexColor *= _Color * vec4(softLight, 1);
#ifdef QM_VERTEXFOG
    vertexColor.rgb = mix(vertexColor.rgb, _FogColor.rgb, fogAmount);
#endif
#endif
}
#endif
)";

// InSun moves the point along its normal before it looks up the depth, and needs no division by w
// because the sun's view has no perspective. The comparison gives 1 in light and 0 in shadow, so a
// shadowStrength of 0.6 leaves 0.4 of the sunlight in full shadow. Only that direct part is
// dimmed, never the soft light. The highlight looks up its table by the fourth power of the
// mirrored amount and by the smoothness, both kept off the table's edges.
constexpr const char* c_beforePixelText = R"(
#ifndef PASS
uniform mat4 worldToSun;
uniform float shadowOffset;
uniform float shadowStrength;
uniform sampler2DShadow sunDepth;
uniform sampler2D _QM_PBRSpecLUT;
uniform float _Smoothness = 0.25;
uniform vec4 _QM_ColorSpaceDielectricSpec = vec4(0.816);  // the share of the light that a surface doesn't mirror

vec4 Tint() {
    return vertexColor * _Color;
}

vec4 BaseColor() {
#ifdef MAIN_TEXTURE
    return Tint() * texture(_MainTex, uv);
#else
    return Tint();
#endif
}

vec2 ScreenUv() {
    return screenPosition.xy / screenPosition.w * 0.5 + 0.5;
}

float InSun() {
#ifdef SHADOWED
    vec3 seenFromSun = (worldToSun * vec4(worldPosition + worldNormal * shadowOffset, 1)).xyz * 0.5 + 0.5;
    return mix(1.0, texture(sunDepth, seenFromSun), shadowStrength);
#else
    return 1.0;
#endif
}

vec4 Lit(vec4 color) {
#if defined(BY_PIXEL)
    vec3 normal = normalize(worldNormal);
    vec3 direct = SunlightOn(normal) * InSun();
    color.rgb *= SoftLightAt(worldPosition, normal) + direct;
#ifdef HIGHLIGHT
    float mirrored = max(dot(normal, normalize(towardsSun + normalize(eyePosition - worldPosition))), 0);
    mirrored *= mirrored;
    vec2 place = clamp(vec2(mirrored * mirrored, _Smoothness), 0.02, 0.98);
    color.rgb += direct * (1 - _QM_ColorSpaceDielectricSpec.rgb) * textureLod(_QM_PBRSpecLUT, place, 0).r;
#endif
#elif defined(SHADOWED)
    color.rgb *= softLight + sunlight * InSun();
#else
    color.rgb *= softLight;
#endif
    return color;
}
#endif
)";

// The order matters here. Clipping comes first, to skip the rest. The mask test comes after the
// alpha texture, because it must see the final alpha. Multiplying comes last for the same reason:
// 0.8 at an alpha of 0.5 ends as 0.4.
constexpr const char* c_afterPixelText = R"(
uniform sampler2D alphaTexture;
uniform mat4 worldToClipRect;
uniform vec4 clipRect;

out vec4 drawn;

void main() {
#ifdef CLIPPED
    vec2 inClipRect = (worldToClipRect * vec4(worldPosition, 1)).xy;
    if (any(lessThan(inClipRect, clipRect.xy)) || any(greaterThan(inClipRect, clipRect.zw))) discard;
#endif
#ifdef SHADOW_PASS
    Paint();  // for its holes
#elif defined(PAINTED_AT_VERTICES)
    drawn = vertexColor;
#else
    drawn = Paint();
#endif
#if defined(QM_VERTEXFOG) && defined(BY_PIXEL)
    drawn.rgb = mix(drawn.rgb, _FogColor.rgb, FogAt(worldPosition));
#elif defined(QM_VERTEXFOG) && !defined(PAINTED_AT_VERTICES)
    drawn.rgb = mix(drawn.rgb, _FogColor.rgb, fogAmount);
#endif
#ifdef ALPHA_TEXTURE
    drawn.a *= texture(alphaTexture, uv).r;
#endif
#ifdef OPENS_MASK
    if (drawn.a <= 0.002) discard;  // where nothing is drawn no mask is open
#endif
#ifdef MULTIPLIES
    drawn.rgb *= drawn.a;
#endif
}
)";

// Only of what the text asks for: a driver knows a stage that it has built already by its text.
std::string DefinitionsFor(const std::string& asking, const ShaderSource& shader, const ShaderVariant& variant) {
    using enum ShaderVariant::Feature;
    // Ties each feature bit to the name that the pieces test with #ifdef. A feature without a row
    // here would change nothing in the text.
    constexpr std::pair<ShaderVariant::Feature, const char*> c_features[] = {
        {MainTexture, "MAIN_TEXTURE"}, {AlphaTexture, "ALPHA_TEXTURE"}, {Clipped, "CLIPPED"},
        {OpensMask, "OPENS_MASK"},     {Fog, "QM_VERTEXFOG"},           {PointLights, "QM_VERTEXLIT"},
        {Shadowed, "SHADOWED"},        {ByPixel, "BY_PIXEL"},           {Highlight, "HIGHLIGHT"},
        {ShadowPass, "SHADOW_PASS"},
    };
    // GLSL wants the version before everything but comments and blanks, so the definitions must
    // stay in front of the pieces.
    std::string text = "#version 330 core\n";
    // The name is searched for in the whole stage, the shader's own text included. CLIPPED, for
    // example, is tested only in the pixel piece, so clipping leaves the vertex text as it was
    // unless the shader's own vertex text names it.
    const auto define = [&](bool on, const std::string& name, const std::string& value = "") {
        if (on && asking.find(name) != std::string::npos) text += "#define " + name + value + '\n';
    };
    for (const auto& [feature, name] : c_features) define(variant.features & feature, name);
    // The count runs on through both loops, and also over names that the text doesn't ask for, so
    // it must follow the order of ShaderVariant::switches. With two keywords and one optional
    // value, switches of 5 turn on the first keyword and the value, and leave the second keyword
    // off.
    int bit = 0;
    for (const std::string& keyword : shader.keywords) define(variant.switches >> bit++ & 1, keyword);
    for (const std::string& value : shader.optionalValues) define(variant.switches >> bit++ & 1, "WITH" + value);
    // From here on most definitions follow from the shader itself, so they are the same in its
    // variants.
    define(shader.lighting == ShaderSource::Lighting::Character, "CHARACTER_LIGHT");
    define(shader.blend == ShaderSource::Blend::Multiply, "MULTIPLIES");
    // With SHAPES the main function calls Shape, so a vertex text outside of passes has to define
    // it.
    define(!shader.vertexText.empty(), "SHAPES");
    // Most of an arena. Where processors draw, each value that a pixel takes from its vertices counts.
    define(shader.name == "Lit" && !(variant.features & (MainTexture | ByPixel | Shadowed)), "PAINTED_AT_VERTICES");
    // Pass 0 is defined too, as "PASS 0": #ifdef tells that it is a pass, and the value tells
    // which.
    define(shader.passes > 0, "PASS", ' ' + std::to_string(variant.pass));
    return text;
}

}  // namespace

std::string VertexShaderText(const ShaderSource& shader, const ShaderVariant& variant) {
    // The line count starts again at the shader's own text, so that the driver's complaints carry
    // line numbers that fit it.
    const std::string text = std::string("#define VARYING out\n") + c_bothStagesText + c_beforeVertexText +
                             "#line 1\n" + shader.vertexText + c_afterVertexText;
    return DefinitionsFor(text, shader, variant) + text;
}

std::string PixelShaderText(const ShaderSource& shader, const ShaderVariant& variant) {
    // The shader's text stands after the helpers, so it can call BaseColor, Lit and ScreenUv, and
    // before the main function, which needs it to define Paint.
    const std::string text = std::string("#define VARYING in\n") + c_bothStagesText + c_beforePixelText + "#line 1\n" +
                             shader.pixelText + c_afterPixelText;
    return DefinitionsFor(text, shader, variant) + text;
}

}  // namespace engine
