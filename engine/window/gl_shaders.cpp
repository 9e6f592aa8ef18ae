/*
 * Builds an OpenGL program for one variant of a shader, and keeps a list of the uniforms that the
 * driver left in it, with the values they hold. The constructor compiles, links and lists them in
 * that order, and throws with the driver's log if a stage or the link fails. Later, Set compares
 * with the remembered value and calls OpenGL only for a change, so values must not be written to
 * the program past it.
 */
#include "engine/window/gl_shaders.h"

#include <algorithm>
#include <string>

#include "engine/base/error.h"

namespace engine {
namespace {

using WriteWords = void (*)(GLuint, GLsizei, GLsizei*, GLchar*);

// The logs of stages and of programs are read by functions of the same shape, so the caller passes
// the fitting one. A log beyond 1023 characters is cut.
[[noreturn]] void RefuseShader(const ShaderSource& shader, GLuint object, WriteWords write) {
    char words[1024] = "";
    write(object, sizeof words, nullptr, words);
    throw Error("the shader \"" + shader.name + "\" can't be built: " + words);
}

// The stage is attached and marked for deletion before it is compiled, so a failure leaves nothing
// to tidy up here.
GLuint AttachStage(GLuint program, const ShaderSource& shader, GLenum kind, const std::string& text) {
    const GLuint stage = glCreateShader(kind);
    glAttachShader(program, stage);
    glDeleteShader(stage);  // goes once the program lets go of it
    const char* const start = text.c_str();
    glShaderSource(stage, 1, &start, nullptr);
    glCompileShader(stage);
    GLint compiled = 0;
    glGetShaderiv(stage, GL_COMPILE_STATUS, &compiled);
    if (compiled == 0) RefuseShader(shader, stage, glGetShaderInfoLog);
    return stage;
}

}  // namespace

GlProgram::GlProgram(const ShaderSource& shader, const ShaderVariant& variant) {
    // Braces are evaluated from left to right, so a broken vertex stage is reported before a
    // broken pixel stage.
    const GLuint stages[]{AttachStage(m_program, shader, GL_VERTEX_SHADER, VertexShaderText(shader, variant)),
                          AttachStage(m_program, shader, GL_FRAGMENT_SHADER, PixelShaderText(shader, variant))};
    glLinkProgram(m_program);
    // The linked program no longer needs its stages, and letting go of them is what really deletes
    // them.
    for (const GLuint stage : stages) glDetachShader(m_program, stage);
    GLint linked = 0;
    glGetProgramiv(m_program, GL_LINK_STATUS, &linked);
    if (linked == 0) RefuseShader(shader, m_program, glGetProgramInfoLog);
    // FindUniforms writes the texture units with glUniform1i, which reaches only the program in
    // use.
    Use();
    FindUniforms();
}

void GlProgram::FindUniforms() {
    GLint count = 0;
    glGetProgramiv(m_program, GL_ACTIVE_UNIFORMS, &count);
    // Units are dealt out in the order in which the driver lists the samplers, and stay the same
    // from then on.
    int units = 0;
    for (GLint index = 0; index < count; ++index) {
        Uniform& uniform = m_uniforms.emplace_back();
        char written[128] = "";
        glGetActiveUniform(m_program, static_cast<GLuint>(index), sizeof written, nullptr, &uniform.count,
                           &uniform.kind, written);
        const std::string_view name = written;
        // Drivers list an array as "name[0]", while values are looked up by the bare name.
        uniform.name = name.substr(0, name.find('['));
        uniform.location = glGetUniformLocation(m_program, written);
        switch (uniform.kind) {
            case GL_SAMPLER_2D:
            case GL_SAMPLER_3D:
            case GL_SAMPLER_2D_SHADOW:
                uniform.unit = units++;
                glUniform1i(uniform.location, uniform.unit);
                break;
            case GL_FLOAT:
            case GL_FLOAT_VEC2:
            case GL_FLOAT_VEC3:
            case GL_FLOAT_VEC4: {
                float parts[4] = {};
                glGetUniformfv(m_program, uniform.location, parts);
                // A uniform with "= 0.25" in its text starts here as (0.25, 0, 0, 0), and Set
                // returns to that when it is given null.
                uniform.number = uniform.written = {parts[0], parts[1], parts[2], parts[3]};
                break;
            }
            case GL_FLOAT_MAT4:
                break;
            default:
                throw Error("no material can give a shader its \"" + std::string(name) + "\": not a kind of value");
        }
    }
}

void GlProgram::Uniform::Set(const ShaderValue* value) {
    if (kind == GL_FLOAT_MAT4) {
        const std::size_t given = value ? value->matrices.size() : 0;
        // An empty list means that nothing was sent yet, so the first call always sends, even
        // without a value. Without one, the whole array gets default matrices.
        if (given > 0 ? matrices == value->matrices : !matrices.empty() && matrices == std::vector<Matrix4>(count))
            return;
        matrices = given > 0 ? value->matrices : std::vector<Matrix4>(count);
        // Never more than the array holds: of 6 matrices for an array of 4, 4 are sent. GL_TRUE
        // because the rows come first in Matrix4.
        const GLsizei sent = std::min(count, static_cast<GLsizei>(matrices.size()));
        return glUniformMatrix4fv(location, sent, GL_TRUE, matrices.front().m[0].data());
    }
    // Falling back to the written value keeps a number of the previous material from lingering.
    const Vec4 wanted = value ? value->number : written;
    if (wanted == number) return;
    number = wanted;
    switch (kind) {
        case GL_FLOAT:
            return glUniform1f(location, number.x);
        case GL_FLOAT_VEC2:
            return glUniform2f(location, number.x, number.y);
        case GL_FLOAT_VEC3:
            return glUniform3f(location, number.x, number.y, number.z);
        default:
            return glUniform4f(location, number.x, number.y, number.z, number.w);
    }
}

}  // namespace engine
