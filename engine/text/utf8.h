#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace engine {

// The character at a position, which moves on past it. Bytes that are no UTF-8 read as U+FFFD, one at a time.
char32_t NextCharacter(std::string_view text, std::size_t& position);
std::u32string CharactersOf(std::string_view text);
void AppendCharacter(std::string& text, char32_t character);

}  // namespace engine
