#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/types/field_kind.h"
#include "game/core/data/data_value.h"

// Where a stat's base value lies: a dotted path ("behaviourAttack.damagePerHit"), or several with " * ", " / ", " + "
// or " - " between them, worked out strictly from left to right. Taken apart once, because the simulation asks every
// frame.
class StatPath {
public:
    StatPath() = default;
    explicit StatPath(std::string text);

    const std::string& Text() const { return m_text; }
    const std::vector<std::string>& Keys() const { return m_keys; }  // the whole text, split at its dots

    // Nothing when a value is missing, an operator is none of the four, or a divisor is 0. What is no exact number in
    // the data counts as 0.
    std::optional<Fixed> Calculate(const QM::DataMap& data) const;

private:
    enum class Use : std::uint8_t { First, Ignored, Multiply, Divide, Add, Subtract, Refused };
    struct Operand {
        std::vector<std::string> keys;
        Use use = Use::First;
    };
    static Use UseAfter(std::string_view token);

    std::string m_text;
    std::vector<std::string> m_keys;
    std::vector<Operand> m_operands;
};

template <>
struct engine::FieldKind<StatPath> : engine::PlainField<StatPath> {
    static void Load(const ContentNode& node, StatPath& value, Loading& loading);
};
