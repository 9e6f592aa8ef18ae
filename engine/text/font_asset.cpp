#include "engine/text/font_asset.h"

#include "engine/types/type_info.h"

namespace engine {

void FontAsset::Describe(TypeBuilder<FontAsset>& type) {
    type.Class<Asset>("FontAsset");
    type.Field("file", &FontAsset::m_file);
}

bool FontAsset::HasCharacter(char32_t /*character*/) const {
    return true;
}

bool FontAsset::HasCharacters(std::string_view /*text*/) const {
    return true;
}

Glyph FontAsset::GlyphOf(char32_t /*character*/) const {
    return {};
}

float FontAsset::Kerning(char32_t /*left*/, char32_t /*right*/) const {
    return 0;
}

}  // namespace engine
