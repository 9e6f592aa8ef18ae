#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

inline constexpr std::size_t c_largestLegalPage = 1024 * 1024;  // bytes

// The body of an HTML page as the text of a label: what is bold there is bold, and no other tag takes effect. Nothing
// is fetched for it. None for a page that is too large, or has no body.
std::optional<std::string> LegalPageText(std::string_view html);
