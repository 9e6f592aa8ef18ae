#pragma once

#include <cstddef>
#include <string>
#include <string_view>

#include "engine/text/utf8.h"

// Texts are UTF-8. A lone half of a surrogate pair, which JSON may hold, is kept as if it were a character.
namespace QM {

// The character at `position`, which moves behind it; U+FFFD for a byte that begins none.
char32_t NextCharacter(std::string_view text, std::size_t& position);
using engine::AppendCharacter;

// Lengths that players and the backend see count UTF-16 units: 2 for characters beyond U+FFFF.
std::size_t Utf16Length(std::string_view text);

bool IsWhiteSpace(char32_t character);
std::string_view TrimWhiteSpace(std::string_view text);

// In small letters, to compare texts without regard to case: Latin, Greek and Cyrillic.
std::string FoldCase(std::string_view text);

}  // namespace QM
