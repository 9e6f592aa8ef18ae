/*
 * Copies a text with blanks for its control characters; the two public functions differ only in
 * what they put for a line break.
 */
#include "engine/text/one_line.h"

#include "engine/text/letters.h"
#include "engine/text/utf8.h"

namespace engine {
namespace {

std::string WithoutControls(std::string_view text, std::string_view lineBreak) {
    std::string harmless;
    for (const char32_t one : CharactersOf(text)) {
        if (one == U'\n') {
            harmless += lineBreak;
        } else {
            // Tabs and "\r" become blanks, too: "a\r\nb" keeps a blank before its break.
            AppendCharacter(harmless, IsControlCharacter(one) ? U' ' : one);
        }
    }
    return harmless;
}

}  // namespace

std::string OneLine(std::string_view text) {
    return WithoutControls(text, " ");
}

std::string OneMessage(std::string_view text) {
    return WithoutControls(text, "\n    ");
}

}  // namespace engine
