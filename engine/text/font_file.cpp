#include "engine/text/font_file.h"

#include <ft2build.h>

#include <map>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_TRUETYPE_TABLES_H

#include "engine/base/error.h"
#include "engine/base/process_state.h"
#include "engine/content/content.h"
#include "engine/text/outline_distances.h"

namespace engine {
namespace {

constexpr int c_pixelsPerEm = 48;  // of the drawn glyphs; distances let them grow well beyond
constexpr int c_reach = static_cast<int>(c_pixelsPerEm * FontFile::Reach);
constexpr float c_boldening = 1 / 24.0f;

FT_Library Library() {
    static const FT_Library library = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made) != 0) throw Error("no fonts: FreeType doesn't start");
        return made;
    }();
    return library;
}

// Facts about the machine, looked up once.
const std::map<std::string, std::filesystem::path>& SystemFonts() {
    static const std::map<std::string, std::filesystem::path> fonts = [] {
        namespace fs = std::filesystem;
        std::map<std::string, fs::path> found;
        for (const char* folder : {"/usr/local/share/fonts", "/usr/share/fonts"}) {
            std::error_code unreadable;
            fs::recursive_directory_iterator files(folder, fs::directory_options::skip_permission_denied, unreadable);
            for (; !unreadable && files != fs::recursive_directory_iterator(); files.increment(unreadable)) {
                found.emplace(files->path().filename().string(), files->path());
            }
        }
        return found;
    }();
    return fonts;
}

std::filesystem::path FindFont(const std::string& file) {
    if (std::filesystem::path(file).is_absolute()) return file;
    const std::filesystem::path own = Content::Folder() / "fonts" / file;
    std::error_code missing;
    if (std::filesystem::is_regular_file(own, missing)) return own;
    const auto found = SystemFonts().find(file);
    if (found == SystemFonts().end()) throw Error("this machine has no font \"" + file + "\"");
    return found->second;
}

}  // namespace

struct FontFile::Face {
    FT_Face face = nullptr;
    ~Face() { FT_Done_Face(face); }

    float InEms(FT_Pos units) const { return static_cast<float>(units) / static_cast<float>(face->units_per_EM); }
};

const FontFile& FontFile::Open(const std::string& file, int face) {
    struct Opened {
        std::map<std::pair<std::filesystem::path, int>, std::unique_ptr<FontFile>> files;
    };
    const std::filesystem::path path = FindFont(file);
    std::unique_ptr<FontFile>& opened = ProcessState<Opened>().files[{path, face}];
    if (!opened) opened = std::make_unique<FontFile>(path, face);
    return *opened;
}

FontFile::FontFile(const std::filesystem::path& path, int face) : m_face(std::make_unique<Face>()) {
    if (FT_New_Face(Library(), path.c_str(), face, &m_face->face) != 0 || !FT_IS_SCALABLE(m_face->face)) {
        throw Error("\"" + path.string() + "\" is no font that can be drawn at any size");
    }
    FT_Set_Pixel_Sizes(m_face->face, 0, c_pixelsPerEm);
}

FontFile::~FontFile() = default;

bool FontFile::IsBold() const {
    constexpr int c_semiBold = 600;
    const auto* const style = static_cast<const TT_OS2*>(FT_Get_Sfnt_Table(m_face->face, FT_SFNT_OS2));
    return style && style->usWeightClass >= c_semiBold;
}

bool FontFile::Has(char32_t character) const {
    return FT_Get_Char_Index(m_face->face, character) != 0;
}

// In the font's own units, so that sizes are the same whatever is drawn.
Glyph FontFile::GlyphOf(char32_t character, bool bold) const {
    const FT_Face face = m_face->face;
    if (FT_Load_Char(face, character, FT_LOAD_NO_SCALE) != 0) return {};
    const FT_Glyph_Metrics& metrics = face->glyph->metrics;
    const float wider = bold ? c_boldening : 0;
    return {m_face->InEms(metrics.horiAdvance) + wider,
            {m_face->InEms(metrics.horiBearingX), m_face->InEms(metrics.horiBearingY - metrics.height),
             m_face->InEms(metrics.width) + wider, m_face->InEms(metrics.height) + wider}};
}

float FontFile::Kerning(char32_t left, char32_t right) const {
    const FT_Face face = m_face->face;
    if (!FT_HAS_KERNING(face)) return 0;
    FT_Vector kerning{};
    FT_Get_Kerning(face, FT_Get_Char_Index(face, left), FT_Get_Char_Index(face, right), FT_KERNING_UNSCALED, &kerning);
    return m_face->InEms(kerning.x);
}

float FontFile::LineHeight() const {
    return m_face->InEms(m_face->face->height);
}

float FontFile::Ascender() const {
    return m_face->InEms(m_face->face->ascender);
}

FontFile::Picture FontFile::Draw(char32_t character, bool bold) const {
    const FT_Face face = m_face->face;
    if (FT_Load_Char(face, character, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return {};
    const FT_GlyphSlot slot = face->glyph;
    if (bold) FT_Outline_Embolden(&slot->outline, static_cast<FT_Pos>(c_pixelsPerEm * 64 * c_boldening));
    const FT_Bitmap& bitmap = slot->bitmap;
    if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0 || bitmap.width == 0 || bitmap.rows == 0) {
        return {};  // a space
    }
    std::vector<std::uint8_t> coverage;
    coverage.reserve(static_cast<std::size_t>(bitmap.width) * bitmap.rows);
    for (int row = static_cast<int>(bitmap.rows) - 1; row >= 0; --row) {
        const std::uint8_t* const start = bitmap.buffer + row * bitmap.pitch;
        coverage.insert(coverage.end(), start, start + bitmap.width);
    }

    Picture picture;
    picture.width = static_cast<int>(bitmap.width) + 2 * c_reach;
    picture.height = static_cast<int>(bitmap.rows) + 2 * c_reach;
    // FreeType's own way to these distances takes thirty times as long.
    picture.distances = OutlineDistances(coverage, static_cast<int>(bitmap.width), c_reach);
    constexpr float em = c_pixelsPerEm;
    picture.box = {static_cast<float>(slot->bitmap_left - c_reach) / em,
                   static_cast<float>(slot->bitmap_top + c_reach - picture.height) / em,
                   static_cast<float>(picture.width) / em, static_cast<float>(picture.height) / em};
    return picture;
}

}  // namespace engine
