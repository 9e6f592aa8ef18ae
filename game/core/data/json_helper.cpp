/*
 * Re-indents JSON text in one pass over its characters, tracking only the nesting depth and
 * whether it is inside a string.
 */
#include "game/core/data/json.h"

namespace QM::JsonHelper {

std::string FormatJson(std::string_view text) {
    std::string result;
    int depth = 0;
    const auto newLine = [&] {
        result += '\n';
        for (int i = 0; i < depth; ++i) result += INDENT_STRING;
    };
    bool inString = false;
    bool escaped = false;  // an odd number of backslashes stands before this character
    for (std::size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        if (c == '"' && !escaped) inString = !inString;
        // An escaped backslash escapes nothing itself, so a quote after two backslashes ends the
        // string.
        escaped = c == '\\' && !escaped;
        if (c == '{' && FirstCharBeforeIndex(text, i) == ':') newLine();
        if (inString) {
            result += c;
            continue;
        }
        if (c == ' ') continue;
        if (c == '}' || c == ']') {
            // Lowered before the line break, so the bracket lines up with the line that opened it.
            --depth;
            newLine();
        }
        result += c;
        if (c == '{' || c == '[') ++depth;
        if (c == '{' || c == '[' || c == ',') newLine();
    }
    return result;
}

char FirstCharBeforeIndex(std::string_view text, std::size_t index) {
    // At index 0, index - 1 would wrap around and search the whole text.
    const std::size_t found = index == 0 ? text.npos : text.find_last_not_of(' ', index - 1);
    return found == text.npos ? '\0' : text[found];
}

}  // namespace QM::JsonHelper
