#pragma once

#include <string>
#include <string_view>

namespace engine {

// What strangers write, as it may stand in lists, logs and terminals: blanks take the place of control characters.
std::string OneLine(std::string_view text);

// Keeps its lines, but indents all after the first: none looks like the next message.
std::string OneMessage(std::string_view text);

}  // namespace engine
