#include "engine/text/utf8.h"

namespace engine {
namespace {

constexpr char32_t c_unreadable = 0xFFFD;

// Bytes of the character that starts with this one; 0: none does.
int LengthFrom(unsigned char first) {
    if (first < 0x80) return 1;
    if (first < 0xC2) return 0;
    if (first < 0xE0) return 2;
    if (first < 0xF0) return 3;
    return first < 0xF5 ? 4 : 0;
}

bool IsCharacter(char32_t character, int length) {
    constexpr char32_t smallest[] = {0, 0, 0x80, 0x800, 0x10000};
    const bool isSurrogate = character >= 0xD800 && character < 0xE000;
    return character >= smallest[length] && character <= 0x10FFFF && !isSurrogate;
}

}  // namespace

char32_t NextCharacter(std::string_view text, std::size_t& position) {
    const auto first = static_cast<unsigned char>(text[position++]);
    const int length = LengthFrom(first);
    if (length == 1) return first;
    if (length == 0 || position + length - 1 > text.size()) return c_unreadable;
    char32_t character = first & (0x7F >> length);
    for (int i = 0; i < length - 1; ++i) {
        const auto next = static_cast<unsigned char>(text[position + i]);
        if ((next & 0xC0) != 0x80) return c_unreadable;
        character = (character << 6) | (next & 0x3F);
    }
    if (!IsCharacter(character, length)) return c_unreadable;
    position += length - 1;
    return character;
}

std::u32string CharactersOf(std::string_view text) {
    std::u32string characters;
    for (std::size_t at = 0; at < text.size();) characters += NextCharacter(text, at);
    return characters;
}

void AppendCharacter(std::string& text, char32_t character) {
    const auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
    if (character < 0x80) return add(character);
    if (character < 0x800) {
        add(0xC0 | character >> 6);
    } else {
        if (character < 0x10000) {
            add(0xE0 | character >> 12);
        } else {
            add(0xF0 | character >> 18);
            add(0x80 | (character >> 12 & 0x3F));
        }
        add(0x80 | (character >> 6 & 0x3F));
    }
    add(0x80 | (character & 0x3F));
}

}  // namespace engine
