#include "engine/text/font_asset.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/process_state.h"
#include "engine/shown/new_asset.h"
#include "engine/text/letters.h"
#include "engine/text/spare_fonts.h"
#include "engine/text/utf8.h"
#include "engine/types/type_info.h"

namespace engine {
namespace {

constexpr int c_pageSize = 1024;
constexpr char32_t c_solid = 0x110000;  // beyond the last character

std::uint64_t KeyOf(char32_t character, bool bold) {
    return static_cast<std::uint64_t>(character) << 1 | (bold ? 1 : 0);
}

// The outline comes to lie where the distance was 128 - steps.
FontFile::Picture Grown(FontFile::Picture picture, int steps) {
    if (steps == 0) return picture;
    const int edge = 128 - steps;
    for (std::uint8_t& distance : picture.distances) {
        distance = static_cast<std::uint8_t>(std::min(distance * 128 / edge, 255));
    }
    return picture;
}

}  // namespace

void FontAsset::Describe(TypeBuilder<FontAsset>& type) {
    type.Class<Asset>("FontAsset");
    type.Field("file", &FontAsset::m_file);
    type.Field("face", &FontAsset::m_face);
    type.Field("lineHeight", &FontAsset::m_lineHeight);
    type.Field("ascender", &FontAsset::m_ascender);
}

FontAsset& FontAsset::Default() {
    struct Made {
        Ref<FontAsset> font;
    };
    Ref<FontAsset>& font = ProcessState<Made>().font;
    if (!font) {
        font = &NewAsset<FontAsset>("default");
        font->m_file = "NotoSans-Regular.ttf";
    }
    return *font;
}

const FontFile* FontAsset::Opened() const {
    if (m_opened || m_missing) return m_opened;
    try {
        m_opened = &FontFile::Open(m_file, m_face);
    } catch (const Error& error) {
        m_missing = true;  // texts still get a size
        Log(LogLevel::Error, "font \"" + Name() + "\": " + error.what());
    }
    return m_opened;
}

const FontFile* FontAsset::FileWith(char32_t character) const {
    const FontFile* const own = Opened();
    if (own && own->Has(character)) return own;
    const FontFile* const spare = SpareFonts::With(character, own && own->IsBold());
    return spare ? spare : own;
}

// --- Sizes

bool FontAsset::HasCharacter(char32_t character) const {
    return ShowsNothing(character) || (Opened() && Opened()->Has(character));
}

bool FontAsset::HasCharacters(std::string_view text) const {
    return std::ranges::all_of(CharactersOf(text), [this](char32_t character) { return HasCharacter(character); });
}

Glyph FontAsset::GlyphOf(char32_t character, bool bold) const {
    const auto [known, isNew] = m_glyphs.try_emplace(KeyOf(character, bold));
    if (!isNew) return known->second;
    if (TakesNoRoom(character)) return known->second = {0, {}};
    if (const FontFile* const file = FileWith(character)) known->second = file->GlyphOf(character, bold);
    return known->second;
}

float FontAsset::Kerning(char32_t left, char32_t right) const {
    return Opened() ? Opened()->Kerning(left, right) : 0;
}

float FontAsset::LineHeight() const {
    return m_lineHeight.value_or(Opened() ? Opened()->LineHeight() : 1.2f);
}

float FontAsset::Ascender() const {
    return m_ascender.value_or(Opened() ? Opened()->Ascender() : 0.9f);
}

// --- Pictures

const FontAsset::Picture& FontAsset::PictureOf(char32_t character, bool bold, float grown) {
    const int steps = static_cast<int>(std::clamp(grown, 0.0f, 0.1f) / FontFile::Reach * 128);
    const auto [known, isNew] =
        m_pictures.try_emplace(static_cast<std::uint64_t>(steps) << 32 | KeyOf(character, bold));
    if (!isNew || ShowsNothing(character)) return known->second;
    if (const FontFile* const file = FileWith(character)) {
        known->second = Place(Grown(file->Draw(character, bold), steps));
    }
    return known->second;
}

const FontAsset::Picture& FontAsset::SolidPicture() {
    const auto [known, isNew] = m_pictures.try_emplace(KeyOf(c_solid, false));
    if (!isNew) return known->second;
    constexpr int size = 4;
    Picture& picture = known->second = Place({size, size, std::vector<std::uint8_t>(size * size, 255), {}});
    constexpr float pixel = 1.0f / c_pageSize;  // away from the edge, where it would blend with its surroundings
    picture.uv = {picture.uv.x + pixel, picture.uv.y + pixel, 2 * pixel, 2 * pixel};
    return picture;
}

// Lines are part of every text, so what they are drawn with is on this page.
AlphaTexture& FontAsset::FirstPage() {
    if (m_pages.empty()) {
        AddPage();
        SolidPicture();
    }
    return *m_pages.front();
}

void FontAsset::AddPage() {
    m_pages.emplace_back(AlphaTexture::New(c_pageSize, c_pageSize))->SetName(Name());
    m_penX = m_penY = m_rowHeight = 0;
}

// Row by row, as they come.
FontAsset::Picture FontAsset::Place(const FontFile::Picture& picture) {
    constexpr int gap = 1;
    if (picture.width == 0 || picture.width > c_pageSize || picture.height > c_pageSize) return {};
    FirstPage();
    if (m_penX + picture.width > c_pageSize) {
        m_penX = 0;
        m_penY += m_rowHeight + gap;
        m_rowHeight = 0;
    }
    if (m_penY + picture.height > c_pageSize) AddPage();

    m_pages.back()->SetAlphas(m_penX, m_penY, picture.width, picture.distances);
    constexpr float page = c_pageSize;
    const Rect uv{static_cast<float>(m_penX) / page, static_cast<float>(m_penY) / page,
                  static_cast<float>(picture.width) / page, static_cast<float>(picture.height) / page};
    m_penX += picture.width + gap;
    m_rowHeight = std::max(m_rowHeight, picture.height);
    return {m_pages.back(), uv, picture.box};
}

}  // namespace engine
