/*
 * Takes the text of a stat's formula apart once, then works out its exact value from a unit's data
 * as often as asked. Loading content builds a path from text; the constructor splits it at spaces
 * and gives each operand the use that the token before it demands. Calculate then walks the nested
 * maps for each operand and folds the numbers into one running result, which is empty as soon as
 * one of them is missing.
 */
#include "game/player/catalogue/stat_path.h"

#include "engine/types/type_info.h"
#include "game/core/data/data_object.h"

namespace {

std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    while (true) {
        const std::size_t end = text.find(separator);
        parts.emplace_back(text.substr(0, end));
        if (end == std::string_view::npos) return parts;
        text.remove_prefix(end + 1);
    }
}

// A sign anywhere makes the token an operator, so a key with a hyphen in it can't be an operand,
// and the operand after such a token becomes Refused.
bool IsOperator(std::string_view token) {
    return token.find_first_of("*/+-") != std::string_view::npos;
}

// Each key but the last must lead to a nested map. A missing key, a value that yields no map and a
// null at the end all give nullptr.
const QM::DataValue* Find(const QM::DataMap& data, const std::vector<std::string>& keys) {
    const QM::DataMap* map = &data;
    const QM::DataValue* value = nullptr;
    for (const std::string& key : keys) {
        if (value) map = value->Map().get();  // held by the value it came from
        value = map ? map->Find(key) : nullptr;
        if (!value) return nullptr;
    }
    return value && !value->IsNull() ? value : nullptr;
}

}  // namespace

void engine::FieldKind<StatPath>::Load(const ContentNode& node, StatPath& value, Loading& loading) {
    std::string text = value.Text();
    FieldKind<std::string>::Load(node, text, loading);
    value = StatPath(std::move(text));
}

StatPath::StatPath(std::string text) : m_text(std::move(text)) {
    if (m_text.empty()) return;
    m_keys = Split(m_text, '.');
    const std::vector<std::string> tokens = Split(m_text, ' ');
    for (std::size_t i = 0; i < tokens.size(); ++i) {
        // "a.b * c" gives a.b as First and c as Multiply. In "a b" the second is Ignored, and an
        // operator at the end has no effect.
        if (!IsOperator(tokens[i]))
            m_operands.push_back({Split(tokens[i], '.'), i == 0 ? Use::First : UseAfter(tokens[i - 1])});
    }
}

StatPath::Use StatPath::UseAfter(std::string_view token) {
    if (!IsOperator(token)) return Use::Ignored;
    if (token == "*") return Use::Multiply;
    if (token == "/") return Use::Divide;
    if (token == "+") return Use::Add;
    if (token == "-") return Use::Subtract;
    return Use::Refused;
}

std::optional<Fixed> StatPath::Calculate(const QM::DataMap& data) const {
    if (m_text.empty()) return std::nullopt;
    Fixed result;
    // With 2, 3 and 4 in the data, "a + b * c" gives 20.
    for (const Operand& operand : m_operands) {
        const QM::DataValue* found = Find(data, operand.keys);
        // Comes before the choice of use, so a missing operand empties the result even if it would
        // be Ignored.
        if (!found) return std::nullopt;
        const Fixed value = QM::CreateFromObject(*found, true);
        switch (operand.use) {
            case Use::First:
                result = value;
                break;
            case Use::Ignored:
                break;
            case Use::Multiply:
                result = result * value;
                break;
            case Use::Divide:
                if (value == Fixed::Zero) return std::nullopt;
                result = result / value;
                break;
            case Use::Add:
                result = result + value;
                break;
            case Use::Subtract:
                result = result - value;
                break;
            case Use::Refused:
                return std::nullopt;
        }
    }
    return result;
}
