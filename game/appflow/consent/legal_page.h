#pragma once

#include <optional>
#include <string>
#include <string_view>

// The body of an HTML page as the text of a label, with its line breaks as they stand: what is bold there is bold, and
// no other tag takes effect. None for a page that is too large, or has no body.
std::optional<std::string> LegalPageText(std::string_view html);
