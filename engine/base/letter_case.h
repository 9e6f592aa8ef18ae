/*
 * Changes and compares ASCII letters byte by byte; other bytes, such as those of UTF-8 sequences,
 * pass unchanged, and so does the length.
 */
#pragma once

#include <algorithm>
#include <compare>
#include <string>
#include <string_view>

// For ids: only A to Z have a case here, and the process's locale is never asked.
namespace engine {

constexpr char LowerCase(char letter) {
    return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter;
}
constexpr char UpperCase(char letter) {
    return letter >= 'a' && letter <= 'z' ? static_cast<char>(letter - 'a' + 'A') : letter;
}

inline std::string LowerCase(std::string_view text) {
    std::string changed(text);
    for (char& letter : changed) letter = LowerCase(letter);
    return changed;
}
inline std::string UpperCase(std::string_view text) {
    std::string changed(text);
    for (char& letter : changed) letter = UpperCase(letter);
    return changed;
}

// Weak, because "Ab" and "aB" count as equivalent without being the same. A text sorts before a
// longer one that begins with it.
inline std::weak_ordering CompareIgnoringCase(std::string_view a, std::string_view b) {
    return std::lexicographical_compare_three_way(a.begin(), a.end(), b.begin(), b.end(), [](char x, char y) {
        // As unsigned, bytes from 0x80 sort after ASCII whether or not the platform's char is
        // signed.
        return static_cast<unsigned char>(LowerCase(x)) <=> static_cast<unsigned char>(LowerCase(y));
    });
}

}  // namespace engine
