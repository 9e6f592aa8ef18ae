/*
 * Turns a text with tags into a list of characters that each carry their own style, and can also
 * keep tags from being read. The reader goes through the text once: an opening tag saves the
 * current style in a list and changes it, a closing tag takes one property back from there, and
 * each character gets a copy of the style at its place. A tag that is not understood is read again
 * as plain characters. Escaping puts a joiner behind each "<", which the reader drops again.
 */
#include "engine/text/markup.h"

#include <algorithm>
#include <charconv>

#include "engine/base/color_text.h"
#include "engine/content/palette.h"
#include "engine/text/utf8.h"

namespace engine {
namespace {

// After a "<" it says that no tag begins here. It is never seen, and no change of case or length makes a tag of it.
constexpr char32_t c_joiner = 0x2060;

struct WrittenLength {
    float number;
    std::string_view unit;
};

// The number ends where from_chars stops: "50%" gives 50 and "%", "1.5em" gives 1.5 and "em", "30"
// has an empty unit. A blank or a plus in front makes it fail.
std::optional<WrittenLength> ReadLength(std::string_view text) {
    WrittenLength length{};
    const auto [rest, error] = std::from_chars(text.data(), text.data() + text.size(), length.number);
    if (error != std::errc()) return std::nullopt;
    length.unit = text.substr(static_cast<std::size_t>(rest - text.data()));
    return length;
}

// Digits after a "#", or a name from the palette
std::optional<Color> ReadColor(std::string_view text) {
    const std::optional<Color32> color = text.starts_with('#') ? ColorFromText(text) : Palette::Find(text);
    return color ? std::optional(ToColor(*color)) : std::nullopt;
}

std::string_view Unquoted(std::string_view value) {
    const bool quoted = value.size() >= 2 && value.front() == '"' && value.back() == '"';
    return quoted ? value.substr(1, value.size() - 2) : value;
}

class MarkupReader {
public:
    MarkupReader(std::string_view text, float fontSize) : m_text(text), m_fontSize(fontSize) {}

    MarkedText Read() {
        for (std::size_t at = 0; at < m_text.size();) {
            // ReadTag moves `at` only when it understood the tag. Otherwise the "<" is still there
            // to be read as a character.
            if (m_text[at] == '<' && ReadTag(at)) continue;
            const char32_t character = NextCharacter(m_text, at);
            if (character == '<') SkipJoiner(at);
            Add(character);
        }
        return std::move(m_result);
    }

private:
    enum class Kind { Color, Size, Raise, Spacing, Bold };
    // The whole style is kept, but Close takes only the property of this kind from it.
    struct Open {
        Kind kind;
        TextCharacter before;
    };

    // The style is copied, so tags that follow do not change characters already added.
    void Add(char32_t character) {
        m_result.characters.push_back(m_current);
        m_result.characters.back().character = character;
    }

    void SkipJoiner(std::size_t& at) const {
        std::size_t next = at;
        if (at < m_text.size() && NextCharacter(m_text, next) == c_joiner) at = next;
    }

    bool ReadTag(std::size_t& at) {
        // A second "<" or a line break before the ">" means that this one begins no tag: in "a < b
        // <b>c" the first "<" stays text.
        const std::size_t end = m_text.find_first_of("<>\n", at + 1);
        if (end == std::string_view::npos || m_text[end] != '>') return false;
        const std::string_view tag = m_text.substr(at + 1, end - at - 1);
        const bool understood = tag.starts_with('/') ? Close(tag.substr(1)) : Begin(tag);
        if (understood) at = end + 1;
        return understood;
    }

    bool Begin(std::string_view tag) {
        if (tag == "b") return Begin(Kind::Bold, [](TextCharacter& c) { c.bold = true; });
        if (tag.starts_with('#')) return BeginColor(tag);
        const std::size_t equals = tag.find('=');
        if (equals == std::string_view::npos) return false;
        const std::string_view name = tag.substr(0, equals), value = tag.substr(equals + 1);
        if (name == "sprite") return AddPicture(value);
        if (name == "color") return BeginColor(Unquoted(value));
        const std::optional<WrittenLength> length = ReadLength(Unquoted(value));
        if (!length) return false;
        if (name == "size") return BeginSize(*length);
        // With "em" it grows with the size in force here: "0.5em" at scale 2 is 1. Otherwise it is
        // in canvas units: 15 at font size 30 is 0.5.
        const float amount = length->unit == "em" ? length->number * m_current.scale : length->number / m_fontSize;
        if (name == "voffset") return Begin(Kind::Raise, [=](TextCharacter& c) { c.raise = amount; });
        if (name == "cspace") return Begin(Kind::Spacing, [=](TextCharacter& c) { c.spacing = amount; });
        return false;
    }

    template <class Change>
    bool Begin(Kind kind, const Change& change) {
        // Saved before the change, as Close needs the style from outside the tag.
        m_open.push_back({kind, m_current});
        change(m_current);
        return true;
    }

    bool BeginColor(std::string_view text) {
        const std::optional<Color> color = ReadColor(text);
        return color && Begin(Kind::Color, [&](TextCharacter& c) { c.color = color; });
    }

    bool BeginSize(const WrittenLength& length) {
        // "150%" gives 1.5, "2em" gives 2, and "30" at font size 20 gives 1.5. A size within
        // another replaces it and is not multiplied by it.
        const float scale = length.unit == "%"    ? length.number / 100
                            : length.unit == "em" ? length.number
                                                  : length.number / m_fontSize;
        // Zero and negative sizes begin nothing, so such a tag stays visible as text.
        return scale > 0 && Begin(Kind::Size, [=](TextCharacter& c) { c.scale = scale; });
    }

    // "atlas" name="name"
    bool AddPicture(std::string_view value) {
        constexpr std::string_view between = " name=";
        const std::size_t name = value.find(between);
        if (name == std::string_view::npos) return false;
        m_result.pictures.push_back(
            {std::string(Unquoted(value.substr(0, name))), std::string(Unquoted(value.substr(name + between.size())))});
        // Unicode's object replacement character holds the picture's place, so that it has a style
        // and a position in the list like any letter.
        Add(0xFFFC);
        m_result.characters.back().picture = static_cast<int>(m_result.pictures.size()) - 1;
        return true;
    }

    // Each tag gives back only what it changed, so that they may overlap.
    bool Close(std::string_view name) {
        // "<#...>" and "<color=...>" are of one kind, so "</color>" ends both.
        static constexpr std::pair<std::string_view, Kind> kinds[] = {{"color", Kind::Color},
                                                                      {"size", Kind::Size},
                                                                      {"voffset", Kind::Raise},
                                                                      {"cspace", Kind::Spacing},
                                                                      {"b", Kind::Bold}};
        const auto kind = std::ranges::find(kinds, name, &std::pair<std::string_view, Kind>::first);
        if (kind == std::end(kinds)) return false;
        // From the back, so that the innermost open tag of this kind is closed. In
        // "<b><color=red>x</b>y</color>" the y is no longer bold, but still red.
        const auto open = std::find_if(m_open.rbegin(), m_open.rend(),
                                       [&](const Open& candidate) { return candidate.kind == kind->second; });
        // A closing tag with nothing to close is swallowed, not shown.
        if (open == m_open.rend()) return true;
        const TextCharacter& before = open->before;
        switch (open->kind) {
            case Kind::Color:
                m_current.color = before.color;
                break;
            case Kind::Size:
                m_current.scale = before.scale;
                break;
            case Kind::Raise:
                m_current.raise = before.raise;
                break;
            case Kind::Spacing:
                m_current.spacing = before.spacing;
                break;
            case Kind::Bold:
                m_current.bold = before.bold;
                break;
        }
        // The base of the next reverse position is the very element that `open` names. `before`
        // refers into this list, so erasing comes last.
        m_open.erase(std::next(open).base());
        return true;
    }

    std::string_view m_text;
    float m_fontSize;
    TextCharacter m_current;
    std::vector<Open> m_open;
    MarkedText m_result;
};

}  // namespace

MarkedText ReadMarkup(std::string_view text, float fontSize) {
    return MarkupReader(text, fontSize).Read();
}

// Every character keeps the default style, and tags as well as joiners remain as characters.
MarkedText WithoutMarkup(std::string_view text) {
    MarkedText result;
    for (std::size_t at = 0; at < text.size();) {
        TextCharacter& character = result.characters.emplace_back();
        character.character = NextCharacter(text, at);
    }
    return result;
}

// Going byte by byte is enough, since in UTF-8 a "<" is never part of a longer character. Where a
// joiner already follows the "<", a second one is added and ReadMarkup drops just one, so the text
// comes back unchanged.
std::string EscapeMarkup(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        escaped += c;
        if (c == '<') AppendCharacter(escaped, c_joiner);
    }
    return escaped;
}

}  // namespace engine
