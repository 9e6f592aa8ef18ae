/*
 * Offers small helpers for texts: formatting that reports failure as a result, searching, and
 * trimming a known start or end.
 */
#pragma once

#include <string>
#include <string_view>

#include "engine/base/error.h"
#include "game/core/text/text_format.h"

namespace QM {

enum class StringComparison { Ordinal, OrdinalIgnoreCase };

}  // namespace QM

namespace QM::StringExtensionMethods {

// As Format, but a broken format gives false and an empty text.
template <class... Parameters>
bool TryFormat(std::string_view str, std::string& result, const Parameters&... parameters) {
    try {
        result = Format(str, parameters...);
        return true;
    } catch (const engine::Error&) {
        // Format fails before the assignment, so result would still hold the caller's earlier
        // text. Other kinds of exception pass through.
        result.clear();
        return false;
    }
}

bool Contains(std::string_view value, std::string_view content, StringComparison comparison);
std::string_view RemoveStart(std::string_view value, std::string_view toRemove);
std::string_view RemoveEnd(std::string_view value, std::string_view toRemove);

}  // namespace QM::StringExtensionMethods
