#pragma once

#include <vector>

#include "engine/shown/materials/name_hash.h"
#include "engine/shown/materials/shader_values.h"
#include "engine/window/gl.h"
#include "engine/window/gl_shader_text.h"

namespace engine {

// A program on the graphics device.
class GlProgram {
public:
    GlProgram(const ShaderSource& shader, const ShaderVariant& variant);  // raises an error with the driver's words

    // What it can be told: only what it reads.
    struct Uniform {
        NameHash name;
        GLenum kind = 0;
        GLint location = 0;
        GLint count = 1;  // of an array
        int unit = -1;    // of a texture
        Vec4 written;     // as its text says: for when nobody has a value
        Vec4 number;      // as it is now
        std::vector<Matrix4> matrices;

        void Set(const ShaderValue* value);  // while the program is in use; what it has already is not sent again
    };
    std::vector<Uniform>& Uniforms() { return m_uniforms; }
    void Use() const { glUseProgram(m_program); }

private:
    static void Make(GLsizei, GLuint* name) { *name = glCreateProgram(); }
    static void Delete(GLsizei, const GLuint* name) { glDeleteProgram(*name); }
    void FindUniforms();

    GlObject<Make, Delete> m_program;
    std::vector<Uniform> m_uniforms;
};

}  // namespace engine
