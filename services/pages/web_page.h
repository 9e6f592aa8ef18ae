#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace services {

// A part of a simple web page, one below the other. Its text is that of a label: what is bold there is bold, and no
// other tag of the page takes effect.
struct PageBlock {
    enum class Kind { Heading, Text, Item, Link };
    Kind kind = Kind::Text;
    std::string text;
    std::string mark;     // before an item of a list: a dot or a number
    std::string address;  // where a link leads
    bool isSameSite = false;
};

// Headings, paragraphs, lists and links; a link in the middle of a sentence follows it once more by itself. None for a
// page that is too large or has no body.
std::optional<std::vector<PageBlock>> ReadWebPage(std::string_view html, const std::string& pageAddress);

}  // namespace services
