/*
 * Parses, holds and writes JSON. Parse lets a recursive Reader consume the text from the front and
 * fill the values in place; a false at any depth makes the whole result none. Numbers are kept as
 * their text and converted only when asked for, so a parsed number is written back digit for
 * digit. Objects are vectors of members, which keeps their order and makes each lookup a linear
 * search. Getters of the wrong kind and lookups that find nothing give defaults instead of
 * failing, so that they can be chained.
 */
#include "services/json.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace services {
namespace {

// The bytes of the character that the text begins with; 0 when they are none in UTF-8.
size_t CharacterLength(std::string_view text) {
    const auto byte = [&](size_t i) { return static_cast<unsigned char>(text[i]); };
    // The text must not be empty, since its first byte is read at once; the callers test for that.
    if (byte(0) < 0x80) return 1;
    const size_t length = byte(0) >= 0xF0 ? 4 : byte(0) >= 0xE0 ? 3 : 2;
    // Bytes from 0x80 to 0xC1 either continue a character or would begin a needlessly long form;
    // those above 0xF4 would pass 0x10FFFF.
    if (byte(0) < 0xC2 || byte(0) > 0xF4 || text.size() < length) return 0;
    // Keeps the lead byte's own bits, five, four or three of them. For C3 A9 that is 3, and the
    // loop makes 3 << 6 | 0x29 = 0xE9.
    uint32_t code = byte(0) & (0x7F >> length);
    for (size_t i = 1; i < length; ++i) {
        if ((byte(i) & 0xC0) != 0x80) return 0;
        code = code << 6 | (byte(i) & 0x3F);
    }
    // The smallest code that needs each length; a smaller one is an overlong form, as E0 80 80
    // would be for 0.
    constexpr uint32_t Least[] = {0, 0, 0x80, 0x800, 0x10000};
    const bool surrogate = code >= 0xD800 && code <= 0xDFFF;
    return code < Least[length] || code > 0x10FFFF || surrogate ? 0 : length;
}

// 0x20AC has two following bytes: 0xE0 | 2 gives E2, then come 82 and AC, six bits each.
void AppendCharacter(std::string& text, uint32_t code) {
    const int following = code < 0x80 ? 0 : code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
    constexpr uint32_t Lead[] = {0, 0xC0, 0xE0, 0xF0};
    text += static_cast<char>(Lead[following] | code >> 6 * following);
    for (int i = following - 1; i >= 0; --i) text += static_cast<char>(0x80 | (code >> 6 * i & 0x3F));
}

// The two texts run in parallel: a letter after the backslash stands for the character at the same
// place. The slash is only ever read this way, as AppendQuoted copies it before it gets to the
// lookup.
constexpr std::string_view EscapeLetters = "\"\\bfnrt/";
constexpr std::string_view EscapedCharacters = "\"\\\b\f\n\r\t/";

void AppendQuoted(std::string& out, std::string_view text) {
    out += '"';
    while (!text.empty()) {
        const size_t length = CharacterLength(text);
        const auto first = static_cast<unsigned char>(text[0]);
        if (length == 0) {
            // A byte that isn't UTF-8 is replaced by U+FFFD, so that the output stays valid; the
            // max below then skips that one byte, or the loop would not end.
            AppendCharacter(out, 0xFFFD);
        } else if (first >= 0x20 && first != '"' && first != '\\') {
            out.append(text, 0, length);
        } else if (const size_t escape = EscapedCharacters.find(text[0]); escape != text.npos) {
            out += {'\\', EscapeLetters[escape]};
        } else {
            out += {'\\', 'u', '0', '0', static_cast<char>('0' + first / 16), "0123456789abcdef"[first % 16]};
        }
        text.remove_prefix(std::max<size_t>(length, 1));
    }
    out += '"';
}

template <class Number>
std::optional<Number> WholeTextAs(std::string_view text) {
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // Stopping early counts as failure too: "1.5" read as a whole number ends at the dot and gives
    // none.
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}

const Json NoValue;

}  // namespace

class Json::Reader {
public:
    explicit Reader(std::string_view text) : m_rest(text) {}

    // Expects a fresh value, since "null" leaves it as it is. depthLeft is the number of
    // containers that may still be opened, which bounds the recursion: with 1, [1] passes and
    // [[1]] fails.
    bool Value(Json& value, int depthLeft) {
        SkipSpace();
        if (Take("{")) return depthLeft > 0 && Members(value.m_value.emplace<std::vector<Member>>(), depthLeft - 1);
        if (Take("[")) return depthLeft > 0 && Items(value.m_value.emplace<std::vector<Json>>(), depthLeft - 1);
        if (Take("\"")) return Text(value.m_value.emplace<std::string>());
        if (Take("null")) return true;
        const bool isTrue = Take("true");
        if (!isTrue && !Take("false")) return NumberText(value.m_value.emplace<Number>().text);
        value.m_value = isTrue;
        return true;
    }

    bool AtEnd() {
        SkipSpace();
        return m_rest.empty();
    }

private:
    bool Take(std::string_view word) {
        if (!m_rest.starts_with(word)) return false;
        m_rest.remove_prefix(word.size());
        return true;
    }
    size_t TakeAll(std::string_view characters) {
        // When all the rest matches, the search gives npos, which min turns into the remaining
        // size.
        const size_t count = std::min(m_rest.find_first_not_of(characters), m_rest.size());
        m_rest.remove_prefix(count);
        return count;
    }
    void SkipSpace() { TakeAll(" \t\r\n"); }
    bool Next(std::string_view word) {
        SkipSpace();
        return Take(word);
    }
    bool Digits() { return TakeAll("0123456789") > 0; }

    bool Items(std::vector<Json>& items, int depthLeft) {
        // An empty array is recognised only here. After a comma a value has to follow, so [1,] is
        // refused.
        if (Next("]")) return true;
        do {
            if (!Value(items.emplace_back(), depthLeft)) return false;
        } while (Next(","));
        return Next("]");
    }

    bool Members(std::vector<Member>& members, int depthLeft) {
        if (Next("}")) return true;
        do {
            auto& [key, value] = members.emplace_back();
            if (!Next("\"") || !Text(key) || !Next(":") || !Value(value, depthLeft)) return false;
        } while (Next(","));
        std::vector<std::string_view> keys;
        for (const Member& member : members) keys.push_back(member.first);
        std::ranges::sort(keys);
        return Next("}") && std::ranges::adjacent_find(keys) == keys.end();
    }

    bool NumberText(std::string& text) {
        const std::string_view start = m_rest;
        Take("-");
        // After a leading 0 no digit is taken: of 01 the 1 is left over, and the caller refuses it
        // for want of a comma, bracket or end.
        if (!Take("0") && !Digits()) return false;
        if (Take(".") && !Digits()) return false;
        if (Take("e") || Take("E")) {
            if (!Take("+")) Take("-");
            if (!Digits()) return false;
        }
        // What was consumed is the start without the rest.
        text = start.substr(0, start.size() - m_rest.size());
        return true;
    }

    // The opening quote is already taken. Running out of text before the closing one is a failure.
    bool Text(std::string& text) {
        while (!m_rest.empty()) {
            if (m_rest[0] == '"') return Take("\"");
            if (m_rest[0] == '\\') {
                m_rest.remove_prefix(1);
                if (!Escape(text)) return false;
                continue;
            }
            const size_t length = CharacterLength(m_rest);
            if (length == 0 || static_cast<unsigned char>(m_rest[0]) < 0x20) return false;
            text.append(m_rest, 0, length);
            m_rest.remove_prefix(length);
        }
        return false;
    }

    bool Escape(std::string& text) {
        if (!Take("u")) {
            const size_t escape = m_rest.empty() ? m_rest.npos : EscapeLetters.find(m_rest[0]);
            if (escape == m_rest.npos) return false;
            text += EscapedCharacters[escape];
            m_rest.remove_prefix(1);
            return true;
        }
        uint32_t code = 0;
        // The second half of a surrogate pair can't come first; a first half needs its second
        // right behind it.
        if (!FourHexDigits(code) || (code >= 0xDC00 && code <= 0xDFFF)) return false;
        if (code >= 0xD800 && code <= 0xDBFF) {
            uint32_t low = 0;
            if (!Take("\\u") || !FourHexDigits(low) || low < 0xDC00 || low > 0xDFFF) return false;
            code = 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00);
        }
        AppendCharacter(text, code);
        return true;
    }

    bool FourHexDigits(uint32_t& code) {
        if (m_rest.size() < 4) return false;
        // from_chars stops at the first character that is no hex digit, so only an end after
        // exactly four will do.
        if (std::from_chars(m_rest.data(), m_rest.data() + 4, code, 16).ptr != m_rest.data() + 4) return false;
        m_rest.remove_prefix(4);
        return true;
    }

    // Only a view: the parsed text has to outlive the reader.
    std::string_view m_rest;
};

Json::Json(double number) {
    // JSON has no infinity or NaN; such a number stays null.
    if (!std::isfinite(number)) return;
    char digits[32];
    m_value = Number{std::string(digits, std::to_chars(digits, digits + sizeof digits, number).ptr)};
}

Json Json::Object(std::initializer_list<Member> members) {
    Json object;
    object.m_value = std::vector<Member>(members);
    return object;
}

Json Json::Array(std::initializer_list<Json> items) {
    Json array;
    array.m_value = std::vector<Json>(items);
    return array;
}

std::optional<Json> Json::Parse(std::string_view text, int maxDepth) {
    Reader reader(text);
    Json value;
    // Only space may follow the value, so "1 2" is refused.
    if (!reader.Value(value, maxDepth) || !reader.AtEnd()) return std::nullopt;
    return value;
}

std::string Json::ToText() const {
    std::string text;
    AppendTo(text);
    return text;
}

void Json::AppendTo(std::string& text) const {
    if (IsNull()) {
        text += "null";
    } else if (IsBool()) {
        text += AsBool() ? "true" : "false";
    } else if (IsNumber()) {
        text += std::get<Number>(m_value).text;
    } else if (IsString()) {
        AppendQuoted(text, AsString());
    } else {
        text += IsArray() ? '[' : '{';
        // Only one of the two loops has anything to do, as the getter for the other kind gives an
        // empty list.
        for (const Json& item : Items()) {
            item.AppendTo(text);
            text += ',';
        }
        for (const auto& [key, value] : Members()) {
            AppendQuoted(text, key);
            text += ':';
            value.AppendTo(text);
            text += ',';
        }
        // Takes back the last comma. In an empty container it would take the opening bracket
        // instead, hence the condition.
        if (Size() > 0) text.pop_back();
        text += IsArray() ? ']' : '}';
    }
}

bool Json::IsInt() const {
    // Goes by the spelling: 1.0 and 1e3 are numbers but not ints, nor is one beyond 64 bits.
    return IsNumber() && WholeTextAs<int64_t>(std::get<Number>(m_value).text);
}

bool Json::AsBool(bool otherwise) const {
    return IsBool() ? std::get<bool>(m_value) : otherwise;
}

int64_t Json::AsInt(int64_t otherwise) const {
    return IsNumber() ? WholeTextAs<int64_t>(std::get<Number>(m_value).text).value_or(otherwise) : otherwise;
}

double Json::AsDouble(double otherwise) const {
    return IsNumber() ? WholeTextAs<double>(std::get<Number>(m_value).text).value_or(otherwise) : otherwise;
}

const std::string& Json::AsString() const {
    static const std::string none;
    return IsString() ? std::get<std::string>(m_value) : none;
}

const std::vector<Json>& Json::Items() const {
    static const std::vector<Json> none;
    return IsArray() ? std::get<std::vector<Json>>(m_value) : none;
}

const std::vector<Json::Member>& Json::Members() const {
    static const std::vector<Member> none;
    return IsObject() ? std::get<std::vector<Member>>(m_value) : none;
}

const Json* Json::Find(std::string_view key) const {
    for (const auto& [name, value] : Members()) {
        if (name == key) return &value;
    }
    return nullptr;
}

const Json& Json::Get(std::string_view key) const {
    const Json* found = Find(key);
    return found ? *found : NoValue;
}

const Json& Json::At(size_t index) const {
    return index < Items().size() ? Items()[index] : NoValue;
}

// Makes what is missing: another kind of value is replaced by an empty object, and an unknown key
// is added as null. Adding a further key may move the members, so don't keep the reference across
// that.
Json& Json::operator[](std::string_view key) {
    if (!IsObject()) m_value.emplace<std::vector<Member>>();
    auto& members = std::get<std::vector<Member>>(m_value);
    const auto found = std::ranges::find(members, key, &Member::first);
    return found != members.end() ? found->second : members.emplace_back(key, Json()).second;
}

Json& Json::Add(Json item) {
    if (!IsArray()) m_value.emplace<std::vector<Json>>();
    return std::get<std::vector<Json>>(m_value).emplace_back(std::move(item));
}

void Json::Erase(std::string_view key) {
    if (!IsObject()) return;
    std::erase_if(std::get<std::vector<Member>>(m_value), [&](const Member& member) { return member.first == key; });
}

bool Json::operator==(const Json& other) const {
    if (m_value.index() != other.m_value.index() || Size() != other.Size()) return false;
    // Numbers are equal only when written alike: 1 and 1.0 differ.
    if (IsNumber()) return std::get<Number>(m_value).text == std::get<Number>(other.m_value).text;
    const auto isInOther = [&](const Member& member) {
        const Json* twin = other.Find(member.first);
        return twin && *twin == member.second;
    };
    // The kinds are the same here, so getters of other kinds give their defaults on both sides and
    // only the fitting one decides. Members may come in any order; the equal sizes checked above
    // rule out extra ones in the other object.
    return AsBool() == other.AsBool() && AsString() == other.AsString() && Items() == other.Items() &&
           std::ranges::all_of(Members(), isInOther);
}

bool IsUtf8(std::string_view text) {
    while (!text.empty()) {
        const size_t length = CharacterLength(text);
        if (length == 0) return false;
        text.remove_prefix(length);
    }
    return true;
}

}  // namespace services
