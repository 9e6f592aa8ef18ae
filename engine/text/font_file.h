#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/math.h"

namespace engine {

// Sizes of one character, in parts of the font size.
struct Glyph {
    float advance = 0.5f;
    Rect box;  // what is drawn, seen from the pen on the base line
};

// One face of a font file of this machine. Only this class knows the library that reads it.
class FontFile {
public:
    // By path, or by name in the content's folder "fonts" or the system's fonts. Raises an error without such a font.
    // Each is opened once, for everybody who draws from it.
    static const FontFile& Open(const std::string& file, int face);

    FontFile(const std::filesystem::path& path, int face);
    ~FontFile();

    bool IsBold() const;
    bool Has(char32_t character) const;
    Glyph GlyphOf(char32_t character, bool bold) const;
    float Kerning(char32_t left, char32_t right) const;
    float LineHeight() const;
    float Ascender() const;

    // How far each pixel lies from the outline, rows from the bottom up: 255 well inside, 128 on it, 0 well outside.
    struct Picture {
        int width = 0, height = 0;
        std::vector<std::uint8_t> distances;
        Rect box;  // of the whole picture, in parts of the font size, seen from the pen
    };
    static constexpr float Reach = 0.125f;  // from the outline to 0 and to 255, in parts of the font size
    Picture Draw(char32_t character, bool bold) const;

private:
    struct Face;
    std::unique_ptr<Face> m_face;
};

}  // namespace engine
