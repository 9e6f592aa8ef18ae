#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A shader as it is written: one of the engine's own, or content/shaders/NAME.glsl. docs/content.md tells what its
// "#pragma" lines mean.
struct ShaderSource {
    // None when there is no such shader. Raises an error for a file that makes no sense.
    static const ShaderSource* Find(std::string_view name);
    static ShaderSource Parse(std::string name, std::string_view text);

    enum class Blend {
        None,
        Alpha,
        Add,
        Multiply
    };  // None: solid, unless its colour or its render queue say otherwise
    enum class Lighting { None, Sun, Character };

    std::string name;
    std::uint64_t id = 0;  // another one each time it is read
    Blend blend = Blend::None;
    Lighting lighting = Lighting::None;
    bool fog = false;
    bool twoSided = false;
    bool onGround = false;  // wins against the surface that it lies on
    bool overAll = false;   // nothing hides it
    int passes = 0;         // above 0: it draws one picture into another, and no meshes

    std::vector<std::string> keywords;
    std::vector<std::string> cuttingKeywords;  // those of them that cut holes, which the shadow then has too
    std::uint32_t together = 0;                // a bit for each of them that turns on the others of these bits, too
    std::vector<std::string> optionalValues;   // "_Name" for each WITH_Name in its text
    std::vector<std::string> textures;         // those that its text declares
    std::string vertexText;                    // empty: the vertices stay as they are
    std::string pixelText;

    // A bit for each keyword, then for each optional value: those that are on when these are.
    std::uint32_t AllOn(std::uint32_t switches) const { return switches & together ? switches | together : switches; }
};

// The text of one of the engine's own shaders; empty for other names.
std::string_view StandardShaderText(std::string_view name);

}  // namespace engine
