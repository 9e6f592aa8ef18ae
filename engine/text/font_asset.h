#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/content/content.h"
#include "engine/shown/texture.h"

namespace engine {

// Sizes of one character, in parts of the font size.
struct Glyph {
    float advance = 0.5f;
    Rect box;  // what is drawn, seen from the pen on the base line
};

// A font: which characters it has and how large they are. Measuring a text needs no window; whoever draws turns the
// font file into pictures of the glyphs.
class FontAsset : public Asset {
public:
    static void Describe(TypeBuilder<FontAsset>& type);

    const std::string& File() const { return m_file; }  // of the font, as the machine finds it
    bool HasCharacter(char32_t character) const;
    bool HasCharacters(std::string_view text) const;
    Glyph GlyphOf(char32_t character) const;  // of a character that it has not: a box
    float Kerning(char32_t left, char32_t right) const;
    float LineHeight() const { return m_lineHeight; }
    float Ascender() const { return m_ascender; }

private:
    std::string m_file;
    float m_lineHeight = 1.2f;
    float m_ascender = 0.9f;
};

}  // namespace engine
