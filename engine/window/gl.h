#pragma once

// OpenGL 3.3, for the sources of this folder only.
#define GL_GLEXT_PROTOTYPES
#include <GL/glcorearb.h>

#include <utility>

namespace engine {

// Something that the graphics device keeps for us, given back with its owner.
template <void (*Make)(GLsizei, GLuint*), void (*Delete)(GLsizei, const GLuint*)>
class GlObject {
public:
    GlObject() { Make(1, &m_name); }
    ~GlObject() {
        if (m_name != 0) Delete(1, &m_name);
    }
    GlObject(GlObject&& other) noexcept : m_name(std::exchange(other.m_name, 0)) {}
    GlObject& operator=(GlObject&& other) noexcept {
        std::swap(m_name, other.m_name);
        return *this;
    }
    operator GLuint() const { return m_name; }

private:
    GLuint m_name = 0;
};

using GlBuffer = GlObject<glGenBuffers, glDeleteBuffers>;
using GlVertexArray = GlObject<glGenVertexArrays, glDeleteVertexArrays>;
using GlTexture = GlObject<glGenTextures, glDeleteTextures>;
using GlSampler = GlObject<glGenSamplers, glDeleteSamplers>;
using GlFramebuffer = GlObject<glGenFramebuffers, glDeleteFramebuffers>;
using GlRenderbuffer = GlObject<glGenRenderbuffers, glDeleteRenderbuffers>;

inline void GlEnable(GLenum what, bool enable) {
    enable ? glEnable(what) : glDisable(what);
}

// Which attribute of a vertex has which number in the shaders.
enum GlAttribute : GLuint { Position, Normal, Uv, VertexColor, Uv2, Placement };  // the placement takes three: its rows

}  // namespace engine
