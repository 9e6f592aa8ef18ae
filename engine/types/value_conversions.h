/*
 * Converts between C++ types and the alternatives of a Value, choosing the way at compile time
 * from the kind of T. ToValue packs a field or result, and ValueAs unpacks an argument or gives
 * nothing when it doesn't fit. Both widen or narrow: small integers, enumerations and typed
 * references share a few common forms inside the Value, and ValueAs checks them against T on the
 * way out.
 */
#pragma once

// Part of value.h: which types a Value can hold, and the way in and out.

#include <concepts>
#include <utility>

namespace engine {

// The number in a value as a whole one, fractions cut off; nothing for other kinds and for what 64 bits can't hold.
std::optional<std::int64_t> WholeNumberIn(const Value& value);

template <class T>
inline constexpr bool isRef = false;
template <class T>
inline constexpr bool isRef<Ref<T>> = true;

// Kinds that a Value keeps as they are.
template <class T>
concept KeptInValue =
    std::same_as<T, bool> || std::same_as<T, float> || std::same_as<T, double> || std::same_as<T, Fixed> ||
    std::same_as<T, std::string> || std::same_as<T, Vec2> || std::same_as<T, Vec3> || std::same_as<T, Vec4> ||
    std::same_as<T, Quat> || std::same_as<T, Color> || std::same_as<T, EnumValue> || std::same_as<T, Gradient>;

template <class T>
concept FitsValue = std::same_as<T, Value> || KeptInValue<T> || std::integral<T> || TabledEnum<T> || isRef<T> ||
    (std::is_pointer_v<T>&& std::is_class_v<std::remove_pointer_t<T>>);

// The object behind a reference to a class or interface; null when absent.
template <class T>
Object* AsObject(T* target) {
    // A class known to derive from Object converts without a run-time check. An interface has no
    // such link, so the object behind it must be asked, and the result is null if it is no Object.
    if constexpr (std::is_convertible_v<T*, Object*>) {
        return target;
    } else {
        return dynamic_cast<Object*>(target);
    }
}

template <class T>
std::optional<T> ValueAs(const Value& value) {
    static_assert(FitsValue<T>, "a Value can't hold this type");
    if constexpr (std::same_as<T, Value>) {
        return value;
    } else if constexpr (isRef<T>) {
        // An empty value and a reference without an object both fit as a null reference. An object
        // of the wrong class doesn't fit, so callers can tell "none" from "wrong".
        if (std::holds_alternative<std::monostate>(value)) return T();
        const auto* reference = std::get_if<Ref<Object>>(&value);
        if (!reference) return std::nullopt;
        Object* const object = reference->Get();
        if (!object) return T();
        auto* const target = dynamic_cast<decltype(T().Get())>(object);
        if (!target) return std::nullopt;
        return T(target);
    } else if constexpr (std::is_pointer_v<T>) {
        const auto reference = ValueAs<Ref<std::remove_pointer_t<T>>>(value);
        if (!reference) return std::nullopt;
        return reference->Get();
    } else if constexpr (TabledEnum<T>) {
        if (const auto* name = std::get_if<std::string>(&value)) return EnumFromName<T>(*name);
        const auto number = WholeNumberIn(value);
        if (!number) return std::nullopt;
        // The number isn't looked up in the table, so one without a name passes as well.
        return static_cast<T>(*number);
    } else if constexpr (std::same_as<T, bool>) {
        const auto number = NumberIn(value);
        if (!number) return std::nullopt;
        return *number != 0;
    } else if constexpr (std::integral<T>) {
        const auto number = WholeNumberIn(value);
        // Casting there and back shows whether T can hold the number: 300 as an 8-bit unsigned
        // becomes 44 and is refused. Fractions were cut before, so 3.9 arrives as 3 and fits.
        if (!number || static_cast<std::int64_t>(static_cast<T>(*number)) != *number) return std::nullopt;
        return static_cast<T>(*number);
    } else {
        // The exact kind comes first, so a double or Fixed comes back unchanged without a detour
        // through NumberIn.
        if (const auto* kept = std::get_if<T>(&value)) return *kept;
        if constexpr (std::floating_point<T>) {
            if (const auto number = NumberIn(value)) return static_cast<T>(*number);
        } else if constexpr (std::same_as<T, Fixed>) {
            if (const auto number = NumberIn(value)) return Fixed::CreateFromDouble(*number);
        }
        return std::nullopt;
    }
}

template <class T>
Value ToValue(const T& plain) {
    if constexpr (std::same_as<T, Value> || KeptInValue<T>) {
        return plain;
    } else if constexpr (std::integral<T>) {
        // An unsigned 32-bit number goes into 64 bits, as 4000000000 would not fit the signed
        // 32-bit kind.
        if constexpr (sizeof(T) < 4 || std::same_as<T, std::int32_t>) return static_cast<std::int32_t>(plain);
        return static_cast<std::int64_t>(plain);
    } else if constexpr (TabledEnum<T>) {
        return EnumValue{&EnumTableOf(plain), static_cast<std::int64_t>(plain)};
    } else if constexpr (std::convertible_to<const T&, std::string_view>) {
        // Comes before the pointer case, so that a const char* is taken as text. The Value gets
        // its own copy and doesn't depend on the source's lifetime.
        return std::string(std::string_view(plain));
    } else if constexpr (isRef<T>) {
        return Ref<Object>(AsObject(plain.Get()));
    } else {
        static_assert(FitsValue<T>, "a Value can't hold this type");
        return Ref<Object>(AsObject(plain));
    }
}

}  // namespace engine
