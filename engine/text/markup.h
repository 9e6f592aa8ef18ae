#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"

namespace engine {

// One character of a text and how its tags want it. Sizes are in parts of the text's font size.
struct TextCharacter {
    char32_t character = 0;
    float scale = 1;
    float raise = 0;    // above the base line
    float spacing = 0;  // after it
    bool bold = false;
    std::optional<Color> color;
    int picture = -1;  // shown in its place: an index into the text's pictures
};

// <sprite="atlas" name="name">
struct TextPicture {
    std::string atlas;
    std::string name;
    float aspect = 1;  // width divided by height; whoever has the picture sets it
};

struct MarkedText {
    std::vector<TextCharacter> characters;
    std::vector<TextPicture> pictures;
};

// What is no tag stays as it is written. The font size is needed for sizes in canvas units: <size=30>.
MarkedText ReadMarkup(std::string_view text, float fontSize);
MarkedText WithoutMarkup(std::string_view text);

// The same text, with nothing in it that ReadMarkup takes for a tag. It may be cut and changed to capitals later.
std::string EscapeMarkup(std::string_view text);

}  // namespace engine
