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

out vec4 drawn;

void main() {
    vec2 inClipRect = (worldToClipRect * vec4(worldPosition, 1)).xy;
    if (any(lessThan(inClipRect, clipRect.xy)) || any(greaterThan(inClipRect, clipRect.zw))) discard;
    drawn = vertexColor * mainColor;
#ifdef OUTLINES
    float inside = texture(mainTexture, textureUv).a - 0.5;
    drawn.a *= clamp(inside / max(fwidth(inside), 0.0001) + 0.5, 0, 1);
#else
    drawn *= texture(mainTexture, textureUv);
    drawn.a *= texture(alphaTexture, textureUv).r;
#endif
#ifdef LIT
    vec3 normal = normalize(worldNormal);
    vec3 fromSky = mix(vec3(0.36, 0.34, 0.36), vec3(0.55, 0.60, 0.70), normal.y * 0.5 + 0.5);
    drawn.rgb *= fromSky + sunColor.rgb * max(dot(normal, towardsSun.xyz), 0);
#endif
    if (drawn.a <= 0.002) discard;  // where nothing is drawn no mask is open
}
)";

GLuint Compile(GLenum kind, const std::string& definitions, const char* source) {
    const GLuint shader = glCreateShader(kind);
    const std::string text = "#version 330 core\n" + definitions + source;
    const char* const start = text.c_str();
    glShaderSource(shader, 1, &start, nullptr);
    glCompileShader(shader);
    return shader;
}

}  // namespace

GlProgram::GlProgram(const Surface& surface) : m_program(glCreateProgram()) {
    std::string definitions;
    if (surface.lit) definitions += "#define LIT\n";
    if (surface.outlines) definitions += "#define OUTLINES\n";
    for (const auto& [kind, source] :
         {std::pair{GL_VERTEX_SHADER, c_vertexShader}, {GL_FRAGMENT_SHADER, c_fragmentShader}}) {
        const GLuint shader = Compile(kind, definitions, source);
        glAttachShader(m_program, shader);
        glDeleteShader(shader);  // goes with the program
    }
    glLinkProgram(m_program);
    GLint linked = 0;
    glGetProgramiv(m_program, GL_LINK_STATUS, &linked);
    if (linked == 0) {
        char words[1024] = "";
        glGetProgramInfoLog(m_program, sizeof words, nullptr, words);
        glDeleteProgram(m_program);
        throw Error("the shader \"" + std::string(surface.name) + "\" can't be built: " + words);
    }
    constexpr std::array c_names = {"worldToClip", "textureScaleOffset", "mainColor", "worldToClipRect",
                                    "clipRect",    "sunColor",           "towardsSun"};
    static_assert(c_names.size() == static_cast<std::size_t>(GlValue::Count));
    std::ranges::transform(c_names, m_locations.begin(),
                           [this](const char* name) { return glGetUniformLocation(m_program, name); });
    Use();
    glUniform1i(glGetUniformLocation(m_program, "mainTexture"), 0);
    glUniform1i(glGetUniformLocation(m_program, "alphaTexture"), 1);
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
