#pragma once

#include <cstddef>
#include <functional>
#include <string>
#include <string_view>

namespace services {

inline constexpr std::size_t c_largestPage = 1024 * 1024;  // bytes

// What the body of an HTML page consists of, in its order. Elements are named in lower case.
struct HtmlPart {
    enum class Kind { Open, Close, Text };
    Kind kind = Kind::Text;
    std::string_view text;  // the words, or the name of the element that opens or closes
    std::string link;       // where an opening <a> leads
};

// Nothing is fetched for it. False, without a visit, for a page that is too large or has no body.
bool ReadHtml(std::string_view html, const std::function<void(const HtmlPart&)>& visit);

}  // namespace services
