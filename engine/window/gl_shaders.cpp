#include "engine/window/gl_shaders.h"

#include <algorithm>
#include <string>

#include "engine/base/error.h"

namespace engine {
namespace {

constexpr const char* c_vertexShader = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 uv;
layout(location = 3) in vec4 color;
layout(location = 4) in vec4 placement[3];

uniform mat4 worldToClip;
uniform vec4 textureScaleOffset;

out vec3 worldPosition;
out vec3 worldNormal;
out vec2 textureUv;
out vec4 vertexColor;

void main() {
    vec4 point = vec4(position, 1);
    worldPosition = vec3(dot(placement[0], point), dot(placement[1], point), dot(placement[2], point));
    // Right for every scale, mirrored ones included.
    vec3 x = placement[0].xyz, y = placement[1].xyz, z = placement[2].xyz;
    worldNormal = vec3(dot(cross(y, z), normal), dot(cross(z, x), normal), dot(cross(x, y), normal));
    worldNormal *= sign(dot(x, cross(y, z)));
    textureUv = uv * textureScaleOffset.xy + textureScaleOffset.zw;
    vertexColor = color;
    gl_Position = worldToClip * vec4(worldPosition, 1);
}
)";

constexpr const char* c_fragmentShader = R"(
in vec3 worldPosition;
in vec3 worldNormal;
in vec2 textureUv;
in vec4 vertexColor;

uniform vec4 mainColor;
uniform sampler2D mainTexture;
uniform sampler2D alphaTexture;
uniform mat4 worldToClipRect;
uniform vec4 clipRect;
uniform vec4 sunColor;
uniform vec4 towardsSun;

uniform mat4 worldToSun;
uniform sampler2DShadow sunDepth;

out vec4 drawn;

float Sunlight(vec3 normal) {
    float facing = dot(normal, towardsSun.xyz);
    if (facing <= 0) return 0.0;
    vec3 place = (worldToSun * vec4(worldPosition + normal * 0.03, 1)).xyz * 0.5 + 0.5;
    return facing * texture(sunDepth, place);
}

void main() {
#ifdef CUT
    vec2 inClipRect = (worldToClipRect * vec4(worldPosition, 1)).xy;
    if (any(lessThan(inClipRect, clipRect.xy)) || any(greaterThan(inClipRect, clipRect.zw))) discard;
#endif
    drawn = vertexColor * mainColor;
#ifdef OUTLINES
    float inside = texture(mainTexture, textureUv).a - 0.5;
    drawn.a *= clamp(inside / max(fwidth(inside), 0.0001) + 0.5, 0, 1);
#else
    drawn *= texture(mainTexture, textureUv);
#endif
#ifdef LIT
    vec3 normal = normalize(worldNormal);
    vec3 fromSky = mix(vec3(0.36, 0.34, 0.36), vec3(0.55, 0.60, 0.70), normal.y * 0.5 + 0.5);
    drawn.rgb *= fromSky + sunColor.rgb * Sunlight(normal);
#endif
#ifdef CUT
    drawn.a *= texture(alphaTexture, textureUv).r;
    if (drawn.a <= 0.002) discard;  // where nothing is drawn no mask is open
#endif
}
)";

using WriteWords = void (*)(GLuint, GLsizei, GLsizei*, GLchar*);

[[noreturn]] void Fail(const Surface& surface, GLuint object, WriteWords write) {
    char words[1024] = "";
    write(object, sizeof words, nullptr, words);
    throw Error("the shader \"" + std::string(surface.name) + "\" can't be built: " + words);
}

void Attach(GLuint program, const Surface& surface, GLenum kind, const char* source) {
    std::string text = "#version 330 core\n";
    if (surface.lit) text += "#define LIT\n";
    if (surface.ofCanvas) text += "#define CUT\n";
    if (surface.outlines) text += "#define OUTLINES\n";
    text += source;
    const GLuint shader = glCreateShader(kind);
    const char* const start = text.c_str();
    glShaderSource(shader, 1, &start, nullptr);
    glCompileShader(shader);
    GLint compiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (compiled == 0) Fail(surface, shader, glGetShaderInfoLog);
    glAttachShader(program, shader);
    glDeleteShader(shader);  // goes with the program
}

}  // namespace

GlProgram::GlProgram(const Surface& surface) : m_program(glCreateProgram()) {
    Attach(m_program, surface, GL_VERTEX_SHADER, c_vertexShader);
    Attach(m_program, surface, GL_FRAGMENT_SHADER, c_fragmentShader);
    glLinkProgram(m_program);
    GLint linked = 0;
    glGetProgramiv(m_program, GL_LINK_STATUS, &linked);
    if (linked == 0) Fail(surface, m_program, glGetProgramInfoLog);

    constexpr std::array c_names = {"worldToClip", "textureScaleOffset", "mainColor",  "worldToClipRect",
                                    "clipRect",    "sunColor",           "towardsSun", "worldToSun"};
    static_assert(c_names.size() == static_cast<std::size_t>(GlValue::Count));
    std::ranges::transform(c_names, m_locations.begin(),
                           [this](const char* name) { return glGetUniformLocation(m_program, name); });
    Use();
    constexpr const char* c_textures[] = {"mainTexture", "alphaTexture", "sunDepth"};
    for (GLint unit = 0; unit < 3; ++unit) glUniform1i(glGetUniformLocation(m_program, c_textures[unit]), unit);
}

GlProgram::~GlProgram() {
    glDeleteProgram(m_program);
}

void GlProgram::Set(GlValue name, const Matrix4& value) const {
    glUniformMatrix4fv(Location(name), 1, GL_TRUE, value.m[0].data());
}

void GlProgram::Set(GlValue name, Vec4 value) const {
    glUniform4f(Location(name), value.x, value.y, value.z, value.w);
}

}  // namespace engine
