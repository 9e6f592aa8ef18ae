/*
 * Turns names and other written words into label text, escaped so that markup characters show as
 * themselves.
 */
#include "game/ui/text/wording.h"

#include "engine/text/font_asset.h"
#include "engine/text/markup.h"
#include "engine/text/utf8.h"
#include "game/core/text/text.h"

ShortName::ShortName(std::string_view name) : Words({}) {
    constexpr float c_mostWidth = 11;  // in parts of the font size: 15 usual letters take nine
    float width = 0;
    for (const char32_t character : engine::CharactersOf(name)) {
        width += engine::FontAsset::Default().GlyphOf(character, true).advance;
        // At 0.6 per letter, 18 letters make 10.8 and fit. The 19th would make 11.4, so the
        // ellipsis takes its place, and its own width isn't counted.
        if (width > c_mostWidth) {
            written += "…";
            return;
        }
        engine::AppendCharacter(written, character);
    }
}

// A ShortName was cut before this, so the cut can't split an escape.
Wording::Wording(const Words& words) : m_label(engine::EscapeMarkup(words.written)) {}

std::string Wording::TextOf(std::string_view strID) {
    return QM::Text::GetIfNotNullOrEmpty(strID);
}
