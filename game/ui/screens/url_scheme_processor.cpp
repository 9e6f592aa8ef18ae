/*
 * Turns a link into a call of ScreenManager::Show: the path names the screen, and the query
 * becomes a map of strings as its payload. The fragment is cut off first, then the query, and only
 * the rest is parsed as an address. Values are decoded after the query is split, so an escaped
 * separator doesn't split them.
 */
#include "game/ui/screens/url_scheme_processor.h"

#include <algorithm>
#include <charconv>
#include <optional>
#include <vector>

#include "game/core/text/unicode.h"
#include "game/ui/screens/screen_manager.h"
#include "services/web_address.h"

namespace QM {
namespace {

// Empty pieces are left out: "a&&b" gives a and b. The views point into the text, which must
// outlive them.
std::vector<std::string_view> FilledPieces(std::string_view text, char separator) {
    std::vector<std::string_view> pieces;
    while (!text.empty()) {
        const std::size_t end = std::min(text.find(separator), text.size());
        if (end > 0) pieces.push_back(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return pieces;
}

std::string_view WithoutLeading(std::string_view text, std::string_view characters) {
    // If the text holds nothing else, the search gives npos, for which substr would throw; the
    // minimum makes it the end, and the result is empty.
    return text.substr(std::min(text.find_first_not_of(characters), text.size()));
}

// Takes the prefix and that many hexadecimal digits off the text, if it begins with them.
std::optional<unsigned> TakeEscape(std::string_view& text, std::string_view prefix, std::size_t digits) {
    if (!text.starts_with(prefix) || text.size() < prefix.size() + digits) return std::nullopt;
    const char* const first = text.data() + prefix.size();
    unsigned number = 0;
    // The conversion stops at the first character that is no digit, so "%4G" ends one short and is
    // no escape. The text is then left as it was.
    if (std::from_chars(first, first + digits, number, 16).ptr != first + digits) return std::nullopt;
    text.remove_prefix(prefix.size() + digits);
    return number;
}

std::string UrlDecoded(std::string_view text) {
    std::string plain;
    while (!text.empty()) {
        if (const std::optional<unsigned> character = TakeEscape(text, "%u", 4)) {
            AppendCharacter(plain, *character);
        } else if (const std::optional<unsigned> byte = TakeEscape(text, "%", 2)) {
            plain += static_cast<char>(*byte);
        } else {
            // A broken escape such as "%zz" ends up here and stays as written.
            plain += text.front() == '+' ? ' ' : text.front();
            text.remove_prefix(1);
        }
    }
    return plain;
}

}  // namespace

void URLSchemeProcessor::ProcessURL(std::string_view url, ScreenManager& screenManager,
                                    StackInteraction stackInteraction) {
    url = url.substr(0, url.find('#'));
    const std::string_view place = url.substr(0, url.find('?'));
    const std::optional<services::WebAddress> address = services::WebAddress::Parse(place);
    if (!address || address->scheme.empty() || address->host != "goto") return;

    const std::size_t path = std::min(place.find('/', address->scheme.size() + 3), place.size());
    const std::string_view screenName = WithoutLeading(place.substr(path), "/\\");
    // Without a query the payload is an empty Query, so its IsEmpty() is still false.
    screenManager.Show(screenName.substr(0, screenName.find_last_not_of("/\\") + 1),
                       ParseQueryString(url.substr(place.size())), stackInteraction);
}

URLSchemeProcessor::Query URLSchemeProcessor::ParseQueryString(std::string_view query) {
    Query values;
    for (const std::string_view pair : FilledPieces(WithoutLeading(query, "?"), '&')) {
        const std::vector<std::string_view> parts = FilledPieces(pair, '=');
        if (parts.empty()) continue;
        // Both "a" and "a=b=c" give an empty value, as they don't have exactly two parts; an '='
        // within a value must come as %3D. Keys are trimmed but not decoded, and a repeated key
        // keeps its last value.
        const std::string value = parts.size() == 2 ? UrlDecoded(parts[1]) : std::string();
        values[std::string(TrimWhiteSpace(parts[0]))] = TrimWhiteSpace(value);
    }
    return values;
}

}  // namespace QM
