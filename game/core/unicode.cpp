/*
 * Reads UTF-8 text character by character and builds counting, trimming and case folding on that
 * walk. NextCharacter decodes at a byte position that the caller holds and moves it on, so the
 * loops here end when the position reaches the end of the text. Bytes that don't decode become
 * U+FFFD one at a time instead of stopping the walk.
 */
#include "game/core/unicode.h"

namespace QM {

namespace {

constexpr char32_t kReplacement = 0xFFFD;

char32_t Folded(char32_t c) {
    if (c < 0x80) return c >= 'A' && c <= 'Z' ? c + 32 : c;
    if (c >= 0xC0 && c <= 0xDE && c != 0xD7) return c + 32;
    // This must come before the even ranges, where c | 1 would turn 0x130 into 0x131, the dotless
    // small i.
    if (c == 0x130) return 'i';
    if (c == 0x178) return 0xFF;
    // In these ranges a capital is followed by its small letter.
    const bool capitalIsEven = (c >= 0x100 && c <= 0x137) || (c >= 0x14A && c <= 0x177) || (c >= 0x460 && c <= 0x481) ||
                               (c >= 0x48A && c <= 0x4BF) || (c >= 0x4D0 && c <= 0x52F) || (c >= 0x1E00 && c <= 0x1E95);
    const bool capitalIsOdd = (c >= 0x139 && c <= 0x148) || (c >= 0x179 && c <= 0x17E);
    if (capitalIsEven) return c | 1;
    // Adds one to an odd capital and leaves an even small letter: 0x139 and 0x13A both give 0x13A.
    if (capitalIsOdd) return c + (c & 1);
    if (c >= 0x391 && c <= 0x3A9) return c + 32;
    if (c >= 0x400 && c <= 0x40F) return c + 80;
    if (c >= 0x410 && c <= 0x42F) return c + 32;
    return c;
}

}  // namespace

// The position must be inside the text. On failure it has moved by one byte only, so the next call
// tries again at the following byte.
char32_t NextCharacter(std::string_view text, std::size_t& position) {
    const auto first = static_cast<unsigned char>(text[position++]);
    if (first < 0x80) return first;
    const std::size_t more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    if (first < 0xC2 || first > 0xF4 || text.size() - position < more) return kReplacement;
    // Keeps the lead byte's payload: 5, 4 or 3 bits for 1, 2 or 3 more bytes. E2 82 AC gives 2,
    // then 0x82, then 0x20AC.
    char32_t character = first & (0x3Fu >> more);
    for (std::size_t i = 0; i < more; ++i) {
        const auto next = static_cast<unsigned char>(text[position + i]);
        if ((next & 0xC0) != 0x80) return kReplacement;
        character = character << 6 | (next & 0x3F);
    }
    // Refuses a character written with more bytes than it needs, such as E0 80 80 for 0.
    constexpr char32_t kSmallest[] = {0, 0x80, 0x800, 0x10000};
    if (character < kSmallest[more] || character > 0x10FFFF) return kReplacement;
    position += more;
    return character;
}

void AppendCharacter(std::string& text, char32_t character) {
    const auto tail = [&](int shift) { text += static_cast<char>(0x80 | (character >> shift & 0x3F)); };
    if (character < 0x80) {
        text += static_cast<char>(character);
    } else if (character < 0x800) {
        text += static_cast<char>(0xC0 | character >> 6);
        tail(0);
    } else if (character < 0x10000) {
        text += static_cast<char>(0xE0 | character >> 12);
        tail(6), tail(0);
    } else {
        text += static_cast<char>(0xF0 | character >> 18);
        tail(12), tail(6), tail(0);
    }
}

std::size_t Utf16Length(std::string_view text) {
    std::size_t units = 0;
    for (std::size_t position = 0; position < text.size();) units += NextCharacter(text, position) > 0xFFFF ? 2 : 1;
    return units;
}

bool IsWhiteSpace(char32_t c) {
    if (c < 0x80) return c == ' ' || (c >= '\t' && c <= '\r');
    return c == 0x85 || c == 0xA0 || c == 0x1680 || (c >= 0x2000 && c <= 0x200A) || c == 0x2028 || c == 0x2029 ||
           c == 0x202F || c == 0x205F || c == 0x3000;
}

std::string_view TrimWhiteSpace(std::string_view text) {
    // With nothing but white space, begin stays behind end and the result is empty.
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
