#pragma once

#include <string>
#include <string_view>

namespace QM {

// In the capitals of any script. For a text without tags: fill in what has some afterwards. Ids have their own,
// engine::UpperCase.
std::string InCapitals(std::string_view text);

}  // namespace QM
