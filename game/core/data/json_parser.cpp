/*
 * Turns JSON text into a tree of data values by recursive descent, without building a list of
 * tokens first. Deserialize sets up a Parser; NextToken tells what comes next, and ReadValue picks
 * the matching reader, which calls ReadValue again for members and elements. The readers share the
 * position m_next and the buffer m_unescaped, so the order of calls matters: a string must be
 * copied or used before the next one is read. Some faults raise an error, others just leave the
 * value null.
 */
#include <charconv>

#include "engine/base/error.h"
#include "game/core/data/json.h"
#include "game/core/text/text_format.h"
#include "game/core/text/unicode.h"

namespace QM::Json {

namespace {

constexpr int kDeepestNesting = 512;

enum class Token {
    None,
    CurlyOpen,
    CurlyClose,
    SquaredOpen,
    SquaredClose,
    Colon,
    Comma,
    String,
    Number,
    True,
    False,
    Null,
};

// Minus, plus and point are no breaks, so "-1.5e+3" is read as one word.
bool IsWordBreak(char c) {
    constexpr std::string_view WORD_BREAK = "{}[],:\"";
    return WORD_BREAK.find(c) != WORD_BREAK.npos;
}

// One pass over the text. A token is taken from it only as far as it says nothing more: the value behind "{", "[", a
// quote, a digit and ":" begins with that character.
class Parser {
public:
    Parser(std::string_view text, bool decimalsAsFixed)
        : m_next(text.data()), m_end(text.data() + text.size()), m_decimalsAsFixed(decimalsAsFixed) {}

    void ReadValue(DataValue& value) { ReadValue(NextToken(), value); }

private:
    // Text that breaks off raises an error, but a blank end is only the end of the text.
    Token NextToken() {
        // "[1," raises an error here, but "[1, " with a blank at its end gives None, and the list
        // reads as null.
        if (m_next == m_end) throw engine::Error("the JSON text ends too early");
        while (std::size_t size = WhiteSpaceHere()) m_next += size;
        if (m_next == m_end) return Token::None;
        switch (*m_next) {
            case '{':
                return Token::CurlyOpen;
            case '[':
                return Token::SquaredOpen;
            case '"':
                return Token::String;
            case ':':
                return Token::Colon;
            case '}':
                // Closing brackets and commas have no reader of their own, so they are stepped
                // over here. An opening bracket is left to ReadNested, a colon to ReadObject and a
                // quote to ReadString.
                ++m_next;
                return Token::CurlyClose;
            case ']':
                ++m_next;
                return Token::SquaredClose;
            case ',':
                ++m_next;
                return Token::Comma;
            case '-':
                return Token::Number;
            default:
                break;
        }
        if (*m_next >= '0' && *m_next <= '9') return Token::Number;
        // The word is used up even if it is unknown. Case counts: "True" gives None.
        const std::string_view word = ReadWord();
        return word == "true"    ? Token::True
               : word == "false" ? Token::False
               : word == "null"  ? Token::Null
                                 : Token::None;
    }

    // The bytes of the white space that comes next, 0 when none does.
    std::size_t WhiteSpaceHere() const {
        if (m_next == m_end) return 0;
        const auto byte = static_cast<unsigned char>(*m_next);
        if (byte < 0x80) return IsWhiteSpace(byte) ? 1 : 0;
        // Goes in as the position to decode at and comes back as the number of bytes the character
        // takes.
        std::size_t size = 0;
        return IsWhiteSpace(NextCharacter({m_next, m_end}, size)) ? size : 0;
    }

    std::string_view ReadWord() {
        const char* begin = m_next;
        while (m_next != m_end && !IsWordBreak(*m_next) && !WhiteSpaceHere()) ++m_next;
        return {begin, m_next};
    }

    void ReadValue(Token token, DataValue& value) {
        switch (token) {
            case Token::CurlyOpen:
                return ReadNested(&Parser::ReadObject, value);
            case Token::SquaredOpen:
                return ReadNested(&Parser::ReadArray, value);
            case Token::String:
                value.emplace<std::string>(ReadString());
                return;
            case Token::Number:
                return ReadNumber(value);
            case Token::True:
                value = true;
                return;
            case Token::False:
                value = false;
                return;
            // None and a stray comma, colon or closing bracket all read as null.
            default:
                value = nullptr;
                return;
        }
    }

    void ReadNested(void (Parser::*read)(DataValue&), DataValue& value) {
        // Bounds the recursion and with it the use of the stack: 512 levels pass, the next one
        // raises.
        if (++m_depth > kDeepestNesting) throw engine::Error("the JSON text is nested too deep");
        ++m_next;
        // Set first because the readers return early on a fault and store their result only at the
        // closing bracket.
        value = nullptr;
        (this->*read)(value);
        --m_depth;
    }

    // Leaves the value null when something else than a member stands in the object.
    void ReadObject(DataValue& value) {
        auto map = std::make_shared<DataMap>();
        for (;;) {
            const Token token = NextToken();
            if (token == Token::None) return;
            if (token == Token::Comma) continue;
            if (token == Token::CurlyClose) break;
            // The key goes into the map before the value is read, as reading may overwrite the
            // buffer behind the key. The reference stays good meanwhile, since nested objects fill
            // maps of their own.
            DataValue& member = (*map)[ReadString()];
            // The members read so far are dropped with the map.
            if (NextToken() != Token::Colon) return;
            ++m_next;
            ReadValue(member);
        }
        value = std::move(map);
    }

    void ReadArray(DataValue& value) {
        auto list = std::make_shared<DataList>();
        for (;;) {
            const Token token = NextToken();
            if (token == Token::None || token == Token::Colon) return;
            if (token == Token::Comma) continue;
            if (token == Token::SquaredClose) break;
            // Nested lists are built separately, so this list doesn't grow while the reference to
            // its new element is in use.
            ReadValue(token, list->emplace_back());
        }
        value = std::move(list);
    }

    // Lasts until the next string is read. The first character counts as the opening quote, whatever it is.
    std::string_view ReadString() {
        if (m_next != m_end) ++m_next;
        const char* begin = m_next;
        while (m_next != m_end && *m_next != '"' && *m_next != '\\') ++m_next;
        // Without a backslash the result is a view into the text itself, and nothing is copied.
        std::string_view text(begin, m_next);
        if (m_next != m_end && *m_next == '\\') text = ReadEscaped(text);
        if (m_next != m_end) ++m_next;
        return text;
    }

    // Once an escape occurs, the result is no longer a stretch of the text. The part before the
    // first backslash is copied and the rest appended to it.
    std::string_view ReadEscaped(std::string_view begun) {
        m_unescaped = begun;
        while (m_next != m_end && *m_next != '"') {
            const char c = *m_next++;
            if (c != '\\') {
                m_unescaped += c;
            } else if (m_next != m_end) {
                ReadEscape();
            }
        }
        return m_unescaped;
    }

    void ReadEscape() {
        std::size_t size = 0;
        // Decodes a whole character, so that an unknown escape of several bytes is skipped
        // completely.
        const char32_t kind = NextCharacter({m_next, m_end}, size);
        m_next += size;
        switch (kind) {
            case '"':
            case '\\':
            case '/':
                m_unescaped += static_cast<char>(kind);
                return;
            case 'b':
                m_unescaped += '\b';
                return;
            case 'f':
                m_unescaped += '\f';
                return;
            case 'n':
                m_unescaped += '\n';
                return;
            case 'r':
                m_unescaped += '\r';
                return;
            case 't':
                m_unescaped += '\t';
                return;
            case 'u':
                return ReadUnit();
            default:
                return;  // neither the backslash nor this character counts
        }
    }

    void ReadUnit() {
        std::uint32_t digits = 0;
        // Reads at most four characters and not past the end. It stops at the first one that is no
        // hex digit, so the distance covered tells whether all four were there.
        const auto read = std::from_chars(m_next, m_next + std::min<std::ptrdiff_t>(4, m_end - m_next), digits, 16);
        if (read.ptr - m_next != 4) throw engine::Error("a \\u in the JSON text lacks its four digits");
        m_next += 4;
        char32_t unit = digits;
        // The second half of a pair completes the first, which was kept as a character of its own.
        constexpr std::size_t kHalfSize = 3;
        if (unit >= 0xDC00 && unit < 0xE000 && m_unescaped.size() >= kHalfSize) {
            std::size_t position = m_unescaped.size() - kHalfSize;
            const char32_t first = NextCharacter(m_unescaped, position);
            if (first >= 0xD800 && first < 0xDC00) {
                m_unescaped.resize(m_unescaped.size() - kHalfSize);
                unit = 0x10000 + ((first - 0xD800) << 10) + (unit - 0xDC00);
            }
        }
        AppendCharacter(m_unescaped, unit);
    }

    void ReadNumber(DataValue& value) {
        const std::string_view word = ReadWord();
        const char* end = word.data() + word.size();
        if (word.find('.') == word.npos) {
            std::int64_t whole = 0;
            const auto read = std::from_chars(word.data(), end, whole);
            // "1e3" stops at the e and 9223372036854775808 overflows, so both go on to ParseNumber
            // and become doubles, even when decimals are wanted as Fixed.
            if (read.ptr == end && read.ec == std::errc()) {
                value = whole;
                return;
            }
        } else if (m_decimalsAsFixed) {
            value = Fixed::ParseFromString(word);
            return;
        }
        const auto number = ParseNumber(word);
        if (!number) throw engine::Error("Could not parse string to Long or Double: '" + std::string(word) + "'.");
        value = *number;
    }

    const char* m_next;
    const char* m_end;
    bool m_decimalsAsFixed;
    // The objects and lists open at this point.
    int m_depth = 0;
    // Holds the last string that had escapes; views from ReadString may point into it.
    std::string m_unescaped;
};

}  // namespace

DataValue Deserialize(std::string_view text, bool decimalsAsFixed) {
    DataValue value;
    // Only a view without data is skipped. An empty text that has a data pointer reaches the
    // parser, which raises an error.
    if (text.data()) Parser(text, decimalsAsFixed).ReadValue(value);
    return value;
}

}  // namespace QM::Json
