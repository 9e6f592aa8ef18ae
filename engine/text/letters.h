#pragma once

#include <string>
#include <string_view>

namespace engine {

// Of any script, as Unicode says: the process's locale is never asked.
bool IsLetterOrDigit(char32_t character);
std::string WithoutCase(std::string_view utf8);  // alike for texts that differ in capitals only
bool IsDigit(char32_t character);
bool IsControlCharacter(char32_t character);  // a line break, or what steers a terminal

// Blanks, control characters, joiners and the like: a font needs no picture for them. All but the blanks take no room.
bool ShowsNothing(char32_t character);
bool TakesNoRoom(char32_t character);

}  // namespace engine
