/*
 * Searches texts with or without regard to case and strips a given start or end.
 */
#include "game/core/text/string_extension_methods.h"

#include "game/core/text/unicode.h"

namespace QM::StringExtensionMethods {

bool Contains(std::string_view value, std::string_view content, StringComparison comparison) {
    if (comparison == StringComparison::Ordinal) return value.find(content) != value.npos;
    return FoldCase(value).find(FoldCase(content)) != std::string::npos;
}

// The result is a view into value, whose characters have to outlive it.
std::string_view RemoveStart(std::string_view value, std::string_view toRemove) {
    return value.starts_with(toRemove) ? value.substr(toRemove.size()) : value;
}

// Removes one occurrence at most: "aaa" without "a" is "aa".
std::string_view RemoveEnd(std::string_view value, std::string_view toRemove) {
    return value.ends_with(toRemove) ? value.substr(0, value.size() - toRemove.size()) : value;
}

}  // namespace QM::StringExtensionMethods
