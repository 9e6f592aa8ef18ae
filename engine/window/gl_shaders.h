#pragma once

#include <array>

#include "engine/base/math.h"
#include "engine/window/gl.h"
#include "engine/window/surface.h"

namespace engine {

// What a program can be told. Textures lie in the units 0 (the main one), 1 (its alpha) and 2 (what stands in the sun).
enum class GlValue {
    WorldToClip,
    TextureScaleOffset,
    MainColor,
    WorldToClipRect,
    ClipRect,
    SunColor,
    TowardsSun,
    WorldToSun,
    Count
};

// A program on the graphics device.
class GlProgram {
public:
    explicit GlProgram(const Surface& surface);  // raises an error with the driver's words
    ~GlProgram();
    GlProgram(const GlProgram&) = delete;
    GlProgram& operator=(const GlProgram&) = delete;

    void Use() const { glUseProgram(m_program); }
    // Only while it is in use. Nothing happens for what the program doesn't need.
    void Set(GlValue name, const Matrix4& value) const;
    void Set(GlValue name, Vec4 value) const;
    void Set(GlValue name, Color value) const { Set(name, Vec4{value.r, value.g, value.b, value.a}); }

private:
    GLint Location(GlValue name) const { return m_locations[static_cast<std::size_t>(name)]; }

    GLuint m_program;
    std::array<GLint, static_cast<std::size_t>(GlValue::Count)> m_locations;
};

}  // namespace engine
