#pragma once

#include <string>

#include "engine/text/font_file.h"

namespace engine {

// Every font of this machine, for the characters that a text's own font lacks: players' names come in any script.
class SpareFonts {
public:
    // The one whose style fits best, for readers of that language: Chinese characters look different in Japan. None
    // when no font has the character.
    static const FontFile* With(char32_t character, bool bold);
    static void SetLanguage(std::string language);  // as in "ja_JP"
};

}  // namespace engine
