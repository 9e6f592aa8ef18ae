/*
 * Turns a data value or map into JSON by walking it depth first and appending to a single string.
 * Write chooses the WriteKind overload for what the variant holds at the moment, and maps, records
 * and lists come back to Write for what they contain. Strings end up as plain ASCII, because every
 * other character is escaped. When beautifying, the nesting level kept in m_indent sets the spaces
 * after each line break; otherwise nothing is put between the tokens.
 */
#include <array>
#include <charconv>
#include <cmath>

#include "game/core/data/data_object.h"
#include "game/core/data/json.h"
#include "game/core/text/text_format.h"
#include "game/core/text/unicode.h"

namespace QM::Json {

namespace {

class Serializer {
public:
    explicit Serializer(bool beautify) : m_beautify(beautify) {}

    // Moves the text out, so this comes last and once.
    std::string Take() { return std::move(m_builder); }

    void Write(const DataValue& value) {
        std::visit([this](const auto& held) { WriteKind(held); }, static_cast<const DataVariant&>(value));
    }

    void WriteKind(const DataMap& map) {
        m_builder += '{';
        // When beautified, even an empty map gets both breaks: the closing brace stands two lines
        // below the opening one.
        Indent(1);
        bool first = true;
        for (const auto& [key, value] : map) {
            if (!first) {
                m_builder += ',';
                NewLine();
            }
            first = false;
            WriteKind(key);
            m_builder += ':';
            // A nested map opens on a line of its own, level with its key, while a list stays
            // behind the colon.
            if (m_beautify && HoldsMap(value)) NewLine();
            Write(value);
        }
        Indent(-1);
        m_builder += '}';
    }

private:
    void WriteKind(std::monostate) { m_builder += "null"; }
    void WriteKind(bool flag) { m_builder += flag ? "true" : "false"; }
    void WriteKind(std::int32_t number) { WriteKind(std::int64_t{number}); }
    void WriteKind(std::int64_t number) {
        // The lowest 64-bit number takes 20 characters with its sign, so to_chars can't run out of
        // room and its error needs no check.
        std::array<char, 24> digits;
        m_builder.append(digits.begin(), std::to_chars(digits.begin(), digits.end(), number).ptr);
    }
    void WriteKind(float number) { WriteDecimal(number, 10); }
    void WriteKind(double number) { WriteDecimal(number, 19); }
    void WriteKind(Fixed number) { WriteKind(ToText(number)); }
    void WriteKind(const DataMapPtr& map) { WriteKind(*map); }
    void WriteKind(const QMDataObjectPtr& object) { WriteKind(static_cast<const DataMap&>(*object)); }
    void WriteKind(const DataRecordPtr& record) { WriteKind(record->Entries()); }

    void WriteKind(const DataListPtr& list) {
        m_builder += '[';
        // Only the level rises here. Each element begins with its own line break, so Indent would
        // add a blank line before the first.
        if (m_beautify) ++m_indent;
        bool first = true;
        for (const DataValue& value : *list) {
            if (!first) m_builder += ',';
            first = false;
            NewLine();
            Write(value);
        }
        Indent(-1);
        m_builder += ']';
    }

    void WriteKind(const std::string& text) {
        m_builder += '"';
        for (std::size_t position = 0; position < text.size();) {
            const char c = text[position];
            // Bytes above 0x7F fail this test whether char is signed or not, so they take the
            // other branch.
            if (c >= ' ' && c <= '~' && c != '"' && c != '\\') {
                m_builder += c;
                ++position;
            } else {
                // One character may span several bytes. NextCharacter has to move position past
                // them, or the loop would not end.
                WriteEscaped(NextCharacter(text, position));
            }
        }
        m_builder += '"';
    }

    void WriteEscaped(char32_t character) {
        switch (character) {
            case '"':
                m_builder += "\\\"";
                return;
            case '\\':
                m_builder += "\\\\";
                return;
            case '\b':
                m_builder += "\\b";
                return;
            case '\f':
                m_builder += "\\f";
                return;
            case '\n':
                m_builder += "\\n";
                return;
            case '\r':
                m_builder += "\\r";
                return;
            case '\t':
                m_builder += "\\t";
                return;
            default:
                break;
        }
        // Beyond 16 bits JSON needs a surrogate pair, high half first. 0x1F600 less 0x10000 is
        // 0xF600: its upper bits 0x3D give d83d and its lower ten bits 0x200 give de00.
        if (character > 0xFFFF) {
            WriteUnit(0xD800 + ((character - 0x10000) >> 10));
            character = 0xDC00 + ((character - 0x10000) & 0x3FF);
        }
        WriteUnit(character);
    }

    void WriteUnit(char32_t unit) {
        m_builder += "\\u";
        // Always four digits, highest first: 0x1F becomes 001f.
        for (int shift = 12; shift >= 0; shift -= 4) m_builder += "0123456789abcdef"[unit >> shift & 0xF];
    }

    template <class Float>
    void WriteDecimal(Float number, int maxDecimals) {
        // JSON has no word for these, and a reader would drop the whole object.
        if (!std::isfinite(number)) return WriteKind(std::monostate());
        // With at least one decimal a whole number still reads as a fraction, 3 as 3.0. The
        // invariant culture keeps the player's language out of the format.
        AppendDecimal(m_builder, number, {.minDecimals = 1, .maxDecimals = maxDecimals}, Culture::Invariant());
    }

    static bool HoldsMap(const DataValue& value) {
        return std::holds_alternative<DataRecordPtr>(value) || value.Map() != nullptr;
    }

    void Indent(int change) {
        if (!m_beautify) return;
        // The level changes before the break, so a closing bracket lines up with the line that
        // opened it. Adding -1 to the unsigned level wraps round to one less, which holds only
        // while each rise has one matching fall.
        m_indent += change;
        NewLine();
    }

    void NewLine() {
        if (m_beautify) m_builder.append("\n").append(2 * m_indent, ' ');
    }

    std::string m_builder;
    bool m_beautify;
    std::size_t m_indent = 0;
};

}  // namespace

std::string Serialize(const DataValue& value, bool prettyPrint) {
    Serializer serializer(prettyPrint);
    serializer.Write(value);
    return serializer.Take();
}

std::string Serialize(const DataMap& map, bool prettyPrint) {
    Serializer serializer(prettyPrint);
    serializer.WriteKind(map);
    return serializer.Take();
}

}  // namespace QM::Json
