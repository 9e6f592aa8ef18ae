#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/content/content.h"
#include "engine/shown/pictures/alpha_texture.h"
#include "engine/text/font_file.h"

namespace engine {

// A font: which characters it has, how large they are, and their pictures. None of it needs a window.
class FontAsset : public Asset {
public:
    static void Describe(TypeBuilder<FontAsset>& type);
    static FontAsset& Default();  // of texts without a font

    const std::string& File() const { return m_file; }  // of the font, as the machine finds it
    bool HasCharacter(char32_t character) const;        // in its own file
    bool HasCharacters(std::string_view text) const;
    // For a character that it has not, another font of the machine steps in. If none has it, a box.
    Glyph GlyphOf(char32_t character, bool bold = false) const;
    float Kerning(char32_t left, char32_t right) const;
    float LineHeight() const;  // these in parts of the font size, too
    float Ascender() const;

    // Where the picture of a character lies. The alpha of the texture says how far a point is from the outline: 0.5 is
    // on it, more inside. What is drawn with the shader "CanvasText" is read like that.
    struct Picture {
        Ref<AlphaTexture> texture;  // none for a character that shows nothing
        Rect uv;
        Rect box;  // in parts of the font size, seen from the pen on the base line
    };
    // `grown`: how far its outline is moved outwards, in parts of the font size, a tenth at most.
    const Picture& PictureOf(char32_t character, bool bold = false, float grown = 0);
    const Picture& SolidPicture();  // inside everywhere: for lines
    AlphaTexture& FirstPage();      // the texture that has most pictures

private:
    const FontFile* Opened() const;
    const FontFile* FileWith(char32_t character) const;
    Picture Place(const FontFile::Picture& picture);
    void AddPage();

    std::string m_file;
    int m_face = 0;  // in a file with several
    // In place of the font's own, for one whose capitals don't stand in the middle of its line.
    std::optional<float> m_lineHeight;
    std::optional<float> m_ascender;

    mutable const FontFile* m_opened = nullptr;
    mutable bool m_missing = false;
    mutable std::unordered_map<std::uint64_t, Glyph> m_glyphs;

    std::unordered_map<std::uint64_t, Picture> m_pictures;
    std::vector<Ref<AlphaTexture>> m_pages;
    int m_penX = 0, m_penY = 0, m_rowHeight = 0;  // where the next picture goes on the last page
};

}  // namespace engine
