/*
 * Walks UTF-8 texts character by character to measure, trim and fold them. The loops read through
 * NextCharacter, which moves the position it is given, so they have no step of their own. Folding
 * maps one character to one, which suits comparing texts rather than showing them.
 */
#include "game/core/text/unicode.h"

namespace QM {

namespace {

char32_t Folded(char32_t c) {
    if (c < 0x80) return c >= 'A' && c <= 'Z' ? c + 32 : c;
    // U+00D7, amid the capitals, is the multiplication sign.
    if (c >= 0xC0 && c <= 0xDE && c != 0xD7) return c + 32;
    if (c == 0x130) return 'i';
    if (c == 0x178) return 0xFF;
    // In these ranges a capital is followed by its small letter.
    const bool capitalIsEven = (c >= 0x100 && c <= 0x137) || (c >= 0x14A && c <= 0x177) || (c >= 0x460 && c <= 0x481) ||
                               (c >= 0x48A && c <= 0x4BF) || (c >= 0x4D0 && c <= 0x52F) || (c >= 0x1E00 && c <= 0x1E95);
    const bool capitalIsOdd = (c >= 0x139 && c <= 0x148) || (c >= 0x179 && c <= 0x17E);
    if (capitalIsEven) return c | 1;
    // An odd capital moves up by one and an even small letter stays: U+0139 and U+013A both give
    // U+013A.
    if (capitalIsOdd) return c + (c & 1);
    if (c >= 0x391 && c <= 0x3A9) return c + 32;
    if (c >= 0x400 && c <= 0x40F) return c + 80;
    if (c >= 0x410 && c <= 0x42F) return c + 32;
    return c;
}

}  // namespace

char32_t NextCharacter(std::string_view text, std::size_t& position) {
    const auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[position + i]); };
    // The only bytes that begin so stand for a half, from U+D800 on.
    const bool isHalf =
        text.size() - position >= 3 && byte(0) == 0xED && byte(1) >= 0xA0 && byte(1) < 0xC0 && (byte(2) & 0xC0) == 0x80;
    if (!isHalf) return engine::NextCharacter(text, position);
    // The bytes ED A0 80 give 0xD000 + 0x800 + 0, which is U+D800.
    const char32_t half = 0xD000 + ((byte(1) & 0x3Fu) << 6) + (byte(2) & 0x3Fu);
    position += 3;
    return half;
}

std::size_t Utf16Length(std::string_view text) {
    std::size_t units = 0;
    // A half counts 1, so a pair stored as two halves counts 2, the same as the one character it
    // stands for.
    for (std::size_t position = 0; position < text.size();) units += NextCharacter(text, position) > 0xFFFF ? 2 : 1;
    return units;
}

bool IsWhiteSpace(char32_t c) {
    if (c < 0x80) return c == ' ' || (c >= '\t' && c <= '\r');
    return c == 0x85 || c == 0xA0 || c == 0x1680 || (c >= 0x2000 && c <= 0x200A) || c == 0x2028 || c == 0x2029 ||
           c == 0x202F || c == 0x205F || c == 0x3000;
}

std::string_view TrimWhiteSpace(std::string_view text) {
    // The bounds start crossed, so an empty text or one of white space alone leaves them so and
    // gives an empty view.
    std::size_t begin = text.size(), end = 0;
    for (std::size_t position = 0; position < text.size();) {
        const std::size_t start = position;
        if (IsWhiteSpace(NextCharacter(text, position))) continue;
        begin = std::min(begin, start);
        end = position;
    }
    return begin < end ? text.substr(begin, end - begin) : std::string_view();
}

std::string FoldCase(std::string_view text) {
    std::string folded;
    folded.reserve(text.size());
    for (std::size_t position = 0; position < text.size();) {
        AppendCharacter(folded, Folded(NextCharacter(text, position)));
    }
    return folded;
}

}  // namespace QM
