#pragma once

#include <limits>
#include <string_view>
#include <vector>

#include "engine/text/font_asset.h"
#include "engine/text/markup.h"

namespace engine {

// Of the language in use: characters that no line may end with, and those that none may begin with.
void SetLineBreakRules(std::string_view leadingCharacters, std::string_view followingCharacters);

struct TextFormat {
    const FontAsset* font = nullptr;
    float size = 36;
    // In hundredths of the font size, added to the font's own.
    float characterSpacing = 0;
    float lineSpacing = 0;
    float paragraphSpacing = 0;
    float width = std::numeric_limits<float>::infinity();  // where lines wrap
};

struct TextLine {
    int begin = 0, end = 0;  // characters
    float width = 0;         // without blanks at its end
    float baseline = 0;      // below the top of the text
};

// Where everything lies; the same on every machine that has the font.
struct TextLayout {
    std::vector<TextLine> lines;
    std::vector<float> pens;  // of each character, from the left of its line, and after the last
    Vec2 size;
    bool splitsWords = false;  // one was longer than the width
};

TextLayout LayOutText(const MarkedText& text, const TextFormat& format);

// How high a picture in a text is, and how far it hangs below the base line, in parts of the font size.
inline constexpr float TextPictureHeight = 1;
inline constexpr float TextPictureDepth = 0.15f;

}  // namespace engine
