/*
 * Asks ICU's Unicode tables about single characters, and folds the case of a text by decoding it
 * and encoding it anew one character at a time. The tests for unseen characters build on each
 * other: what counts as a control character also takes no room, and what takes no room also shows
 * nothing.
 */
#include "engine/text/letters.h"

#include <unicode/uchar.h>

#include "engine/text/utf8.h"

namespace engine {

bool IsLetterOrDigit(char32_t character) {
    return u_isalnum(static_cast<UChar32>(character));
}

std::string WithoutCase(std::string_view utf8) {
    std::string folded;
    for (std::size_t position = 0; position < utf8.size();) {
        const auto character = static_cast<UChar32>(NextCharacter(utf8, position));
        // Folds one character to exactly one, so "ß" stays as it is and does not match "ss".
        AppendCharacter(folded, static_cast<char32_t>(u_foldCase(character, U_FOLD_CASE_DEFAULT)));
    }
    return folded;
}

bool IsDigit(char32_t character) {
    return u_isdigit(static_cast<UChar32>(character));
}

bool IsControlCharacter(char32_t character) {
    return u_charType(static_cast<UChar32>(character)) == U_CONTROL_CHAR;
}

bool ShowsNothing(char32_t character) {
    return TakesNoRoom(character) || u_isUWhiteSpace(static_cast<UChar32>(character));
}

bool TakesNoRoom(char32_t character) {
    const auto asked = static_cast<UChar32>(character);
    return IsControlCharacter(character) || u_hasBinaryProperty(asked, UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
}

}  // namespace engine
