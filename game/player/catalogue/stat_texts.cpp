/*
 * Turns stats into text for the player. Three StatList entry points build a StatWriter for one
 * unit, container and level; it fetches a row's raw value, writes it as text and runs that through
 * the row's display format. Words of a format may name other rows, which leads back into the same
 * writer, so the nested calls share its list of stat types being written and cycles come to an
 * end. The number, expression and speed helpers keep no state.
 */
#include <algorithm>
#include <cmath>

#include "game/core/text/text.h"
#include "game/player/catalogue/stat_list.h"
#include "game/player/catalogue/ticks.h"
#include "game/player/catalogue/unit_container_front_end.h"

namespace {

// Gives at least one piece, empty for an empty text, and an empty piece between two separators in
// a row.
std::vector<std::string> SplitAt(char separator, std::string_view text) {
    std::vector<std::string> pieces(1);
    for (const char letter : text) letter == separator ? void(pieces.emplace_back()) : pieces.back().push_back(letter);
    return pieces;
}

void ReplaceAll(std::string& text, std::string_view what, const std::string& by) {
    // The search goes on behind the inserted text, so a value that itself holds the mark is not
    // replaced again and the loop ends. The mark must not be empty.
    for (std::size_t at = text.find(what); at != text.npos; at = text.find(what, at + by.size())) {
        text.replace(at, what.size(), by);
    }
}

std::string WithoutTrailingZeros(std::string text) {
    // Without a separator the zeros belong to the whole number: "12.50" becomes "12.5" and "3.00"
    // becomes "3", but "100" stays.
    if (text.find_first_of(".,") == text.npos) return text;
    while (text.ends_with('0')) text.pop_back();
    if (text.ends_with('.')) text.pop_back();
    if (text.ends_with(',')) text.pop_back();
    return text;
}

// Writes the rows of one unit at one level.
class StatWriter {
public:
    StatWriter(const UnitDefinition* unit, const UnitContainerFrontEnd* container, int level)
        : m_unit(unit), m_container(container), m_level(level) {}

    QM::DataValue Value(const UnitStat_MetaData& row, bool forceShowDecimals, bool applyFormatting) {
        const QM::DataValue value = RawValue(row.StatData, applyFormatting);
        // A null is handed back before any formatting, so callers can still tell a stat without
        // data from an empty text.
        if (!applyFormatting || value.IsNull()) return value;
        const StatList* const list = StatList::Instance();
        const UnitStatData& stat = row.StatData;
        const bool isSpeed = stat.StatType == UnitStatType::MovementSpeed &&
                             stat.UpgradeMode == StatUpgradeMode::None &&
                             stat.StatDataSource == StatDataSource::UnitDefinitions;
        // Percentage rows need decimals here because Formatted reads the text back: 0.25 rounded
        // to a whole number would end as 0 instead of 25.
        std::string text =
            StatList::FormatValueObject(value, forceShowDecimals || row.FormatAsPercentage ||
                                                   (list && list->ShowDecimalPlaceForType(stat.StatType)));
        // The word is chosen from the text, after rounding, so the choice of decimals counts: 2.6
        // is medium with them, but is read back as 3, which is fast, without them.
        if (const std::optional<double> speed = isSpeed ? QM::ParseNumber(text) : std::nullopt) {
            text = StatList::MovementSpeedFormatting(static_cast<float>(*speed));
        }
        return Formatted(std::move(text), row);
    }

    std::string Formatted(std::string value, const UnitStat_MetaData& row) {
        // A text that is no number skips the percentage and goes on to the display format
        // unchanged.
        if (const std::optional<double> share = row.FormatAsPercentage ? QM::ParseNumber(value) : std::nullopt) {
            value =
                QM::Text::GetFormatted("STR_PERCENTAGE", std::int64_t{std::llrint(static_cast<float>(*share) * 100)});
        }
        // A format that reaches its own row again gets the plain value.
        if (row.DisplayFormat.empty() || std::ranges::count(m_beingWritten, row.StatData.StatType) > 0) return value;
        // The type stays listed while nested words are written, so a cycle through several rows
        // ends too. Each push needs its pop, or a later word for the same stat would lose its
        // format.
        m_beingWritten.push_back(row.StatData.StatType);
        std::string text;
        for (const std::string& key : SplitAt(' ', row.DisplayFormat)) {
            const QM::DataValue found = Find(key, true);
            if (!found.IsNull()) text += (text.empty() ? "" : " ") + QM::ToText(found);
        }
        m_beingWritten.pop_back();
        if (value.empty()) return text;
        // Filled in after the words are joined, so the marks also work inside localized texts.
        // With the value "12" and a duration of 3, "[value] / @Duration" becomes "12 / 3". A
        // format with neither mark leaves the value out.
        ReplaceAll(text, "[value]", value);
        ReplaceAll(text, "{0}", value);
        return text;
    }

    QM::DataValue Find(const std::string& key, bool applyFormatting) {
        if (key.starts_with("STR_")) return QM::Text::Get(key);
        if (key.starts_with('#')) return Call(key);
        if (!key.starts_with('@')) return key;
        const std::optional<UnitStatType> type = engine::EnumFromName<UnitStatType>(key.substr(1));
        const StatsContainer* const rows = m_container ? m_container->DisplayedStatData() : nullptr;
        // Asks for rows with data of their own, not references, which is why MetaData can be
        // dereferenced below. An unknown name, no container or no such row gives null.
        const UnitStatsHolder* const row = type && rows ? rows->GetStatForDefinitionByStatType(*type, false) : nullptr;
        return row ? Value(*row->MetaData(), true, applyFormatting) : QM::DataValue();
    }

private:
    QM::DataValue RawValue(const UnitStatData& stat, bool fallsBackOnBase) const {
        const AnimationValues* const animations = m_container ? m_container->AnimationMetaData() : nullptr;
        if (stat.UpgradeMode != StatUpgradeMode::None) {
            std::optional<Fixed> value;
            if (stat.StatDataSource == StatDataSource::UnitDefinitions) {
                value = StatList::GetCurrentValue(stat, m_unit, m_level);
            } else if (stat.StatDataSource == StatDataSource::AnimationMetaData) {
                value = StatList::GetCurrentValue(stat, animations, m_level);
            }
            if (value) return *value;
            // A stat that should grow but has no number can still be shown by its base value from
            // the unit's definition. Requests for the raw value get null instead.
            return fallsBackOnBase ? StatList::GetBaseValueByPath(m_unit, stat.DefinitionMapping) : QM::DataValue();
        }
        switch (stat.StatDataSource) {
            case StatDataSource::UnitDefinitions:
                return StatList::GetBaseValueByPath(m_unit, stat.DefinitionMapping);
            case StatDataSource::AnimationMetaData:
                return StatList::GetBaseValueByPath(animations, stat.DefinitionMapping);
            case StatDataSource::TargetingComponent:
                // Targeting data comes from the container; without one, control leaves the switch
                // and the result is null.
                if (m_container) return StatList::GetBaseValueByPath(m_container->TargetingData(), stat.Index);
        }
        return {};
    }

    // "#Name(first,second)"
    QM::DataValue Call(std::string_view key) {
        // In "#Multiply(a,b)" the bracket is at 9, so the name has 8 letters and the arguments are
        // the 3 characters "a,b". Arguments are split at every comma and formats at every space,
        // so calls can't be nested and a call within a format holds no spaces.
        const std::size_t open = key.find('(');
        if (open == key.npos || !key.ends_with(')')) return {};
        const auto function = engine::EnumFromName<StatFormatValidFunctions>(key.substr(1, open - 1));
        std::vector<Fixed> numbers;
        for (const std::string& argument : SplitAt(',', key.substr(open + 1, key.size() - open - 2))) {
            // Fetched without formatting, so that an "@" argument brings its stat's value and not
            // a rounded text, a percentage or a word for speed.
            numbers.push_back(QM::CreateFromObject(Find(argument, false), false));
        }
        if (function == StatFormatValidFunctions::GetTotalTickValue && numbers.size() == 3) {
            return Ticks::CalculateTotalValue(numbers[0], numbers[1], numbers[2]).ToString();
        }
        // An unknown name ends here too, because an empty optional differs from Multiply.
        if (function != StatFormatValidFunctions::Multiply || numbers.size() < 2) return {};
        Fixed product = Fixed::One;
        for (const Fixed factor : numbers) product = product * factor;
        // Rounded down only after the last factor: 2.5 and 3 give 7.
        return std::to_string(Fixed::Floor(product));
    }

    const UnitDefinition* m_unit;
    const UnitContainerFrontEnd* m_container;
    int m_level;
    std::vector<UnitStatType> m_beingWritten;
};

}  // namespace

// Call finds its functions by these names, so a format must spell them exactly as here.
const engine::EnumTable& EnumTableOf(StatFormatValidFunctions) {
    static constexpr engine::EnumMember members[] = {{"GetTotalTickValue", 10002}, {"Multiply", 10201}};
    static constexpr engine::EnumTable table{"StatFormatValidFunctions", members};
    return table;
}

QM::DataValue StatList::GetValueFromStatMetaData(const UnitStat_MetaData& meta, const UnitDefinition* unit,
                                                 const UnitContainerFrontEnd* container, int level,
                                                 bool forceShowDecimals, bool applyFormatting) {
    return StatWriter(unit, container, level).Value(meta, forceShowDecimals, applyFormatting);
}

QM::DataValue StatList::FindValue(const UnitDefinition* unit, const UnitContainerFrontEnd* container, int level,
                                  const std::string& formatKey, bool applyFormatting) {
    return StatWriter(unit, container, level).Find(formatKey, applyFormatting);
}

// Starts behind the rounding step: resultValue must already be the text to show, and only the
// percentage and the display format are applied to it.
std::string StatList::ApplyStatFormatting(std::string resultValue, const UnitStat_MetaData& meta,
                                          const UnitDefinition* unit, const UnitContainerFrontEnd* container,
                                          int level) {
    return StatWriter(unit, container, level).Formatted(std::move(resultValue), meta);
}

std::string StatList::FormatValueObject(const QM::DataValue& value, bool showDecimal) {
    // Marks a value that is neither a float nor a Fixed. Such values, and a real -1, are written
    // by ToText without rounding.
    float number = -1;
    if (const auto* const single = std::get_if<float>(&value)) number = *single;
    if (const auto* const fixed = std::get_if<Fixed>(&value)) {
        number = showDecimal ? fixed->FloatValue() : static_cast<float>(Fixed::RoundToInt(*fixed));
    }
    if (number == -1) return WithoutTrailingZeros(QM::ToText(value));
    // With decimals, 0.125 becomes 12.5 steps, rounds to 12 and is written as 0.12; without them,
    // 2.5 becomes 2.
    const double steps = showDecimal ? 100 : 1;
    const QM::DataValue rounded[] = {std::nearbyint(number * steps) / steps};  // halves to the even neighbour
    return WithoutTrailingZeros(QM::FormatText(QM::Culture::Invariant(), "{0:F2}", rounded));
}

std::string StatList::EvaluateExpression(std::string_view calculation, std::string_view decimalFormatting) {
    const std::vector<std::string> tokens = SplitAt(' ', calculation);
    float result = 0;
    // Each number takes the sign in the token just before it, and the first counts as added to 0:
    // "2 + 3 * 4" gives 20. Tokens that are no numbers are passed over here, so a sign at the end
    // has no effect.
    for (std::size_t i = 0; i < tokens.size(); ++i) {
        const std::optional<double> parsed = QM::ParseNumber(tokens[i]);
        if (!parsed) continue;
        const auto operand = static_cast<float>(*parsed);
        const std::string_view sign = i == 0 ? std::string_view("+") : tokens[i - 1];
        if (sign != "*" && sign != "/" && sign != "+" && sign != "-") return {};
        if (sign == "/" && operand == 0) return {};
        result = sign == "*"   ? result * operand
                 : sign == "/" ? result / operand
                               : result + (sign == "+" ? operand : -operand);
    }
    // A result too large for a float has become infinite and gives an empty text.
    if (!std::isfinite(result)) return {};
    return WithoutTrailingZeros(QM::Format("{0:" + std::string(decimalFormatting) + "}", result));
}

std::string StatList::MovementSpeedFormatting(float movementSpeed) {
    // The first threshold reached wins, so the rows must run from the highest to the lowest: 3.2
    // misses 3.5 and is fast. A speed below 0 reaches none and gives an empty text.
    constexpr std::pair<float, std::string_view> c_words[] = {{3.5f, "STR_UNIT_TYPE_VERY_FAST"},
                                                              {3, "STR_UNIT_TYPE_FAST"},
                                                              {2.5f, "STR_UNIT_TYPE_MEDIUM"},
                                                              {2, "STR_UNIT_TYPE_SLOW"},
                                                              {0, "STR_UNIT_TYPE_VERY_SLOW"}};
    const auto found = std::ranges::find_if(c_words, [=](const auto& row) { return movementSpeed >= row.first; });
    return found == std::end(c_words) ? std::string() : QM::Text::Get(found->second);
}
