#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

#include "engine/base/math.h"
#include "engine/fixed/fixed.h"
#include "engine/objects/object.h"
#include "engine/types/enum_table.h"
#include "engine/types/gradient.h"

namespace engine {

// An enumeration's value together with its table, so that a receiver can ask for the name.
struct EnumValue {
    const EnumTable* table = nullptr;
    std::int64_t number = 0;
    std::string_view Name() const;
    bool operator==(const EnumValue&) const = default;
};

// A value of any simple kind, for what is read, written and called by name: bindings, clips, behaviour trees and
// operations named in content. Kinds are kept apart as in the code: int and int64 are two.
using Value = std::variant<std::monostate, bool, std::int32_t, std::int64_t, float, double, Fixed, std::string, Vec2,
                           Vec3, Vec4, Quat, Color, EnumValue, Ref<Object>, Gradient>;

// The value as a T: numbers convert to each other (never from text), an enumeration from its number or name, a
// reference when the target is of that class. Nothing when the kinds don't fit.
template <class T>
std::optional<T> ValueAs(const Value& value);

template <class T>
Value ToValue(const T& plain);

std::optional<double> NumberIn(const Value& value);  // any number, bool as 0 or 1

}  // namespace engine

#include "engine/types/value_conversions.h"
