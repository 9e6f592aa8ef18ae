#pragma once

namespace engine {

// Letters of any script, whatever the process's locale. For ids see letter_case.h.
char32_t CapitalOf(char32_t letter);
char32_t SmallOf(char32_t letter);

}  // namespace engine
