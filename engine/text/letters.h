#pragma once

namespace engine {

// Of any script, as Unicode says: the process's locale is never asked.
bool IsLetterOrDigit(char32_t character);

}  // namespace engine
