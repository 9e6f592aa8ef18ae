#pragma once

#include <string_view>

namespace engine {

// Whether one name stands before another in a list, as readers of that language ("de-DE") expect it. Without a language
// by the order that most share.
bool StandsBefore(std::string_view name, std::string_view other, std::string_view language);

}  // namespace engine
