#pragma once

#include <concepts>
#include <iterator>
#include <map>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>

#include "game/core/utilities/enum_utils.h"

namespace QM {

template <class A, class B>
struct Pair {
    A First{};
    B Second{};
};

// Small operations on collections.
class CommonExtensionMethods {
public:
    // Any one element, each as likely. Not for the simulation, whose draws both sides must share. Raises an error for
    // an empty collection.
    template <class Collection>
    static const auto& Random(const Collection& input) {
        return *std::next(std::begin(input), static_cast<std::ptrdiff_t>(RandomIndex(std::size(input))));
    }

    // The constants that are of exactly the type V, by name. Their class lists them:
    //     static constexpr std::tuple StaticFields{std::pair{"Units", Units}, std::pair{"Arenas", Arenas}};
    template <class V, class Constants>
    static std::map<std::string, V, std::less<>> GetStaticFieldValues() {
        std::map<std::string, V, std::less<>> values;
        const auto add = [&](const auto& field) {
            if constexpr (std::is_same_v<std::decay_t<decltype(field.second)>, V>) values[field.first] = field.second;
        };
        std::apply([&](const auto&... fields) { (add(fields), ...); }, Constants::StaticFields);
        return values;
    }

    // The default value for a text that names no member.
    template <engine::TabledEnum T>
    static T StringToEnumValue(std::string_view enumString) {
        return EnumUtils<T>::ParseOrNull(enumString).value_or(T{});
    }

    // "[1, 2, 3]"
    template <class Collection>
    static std::string Stringify(const Collection& values) {
        std::string text = "[";
        const char* separator = "";
        for (const auto& value : values) {
            text += std::exchange(separator, ", ");
            text += TextOf(value);
        }
        return text + "]";
    }

private:
    static std::size_t RandomIndex(std::size_t count);

    static std::string TextOf(std::string_view value) { return std::string(value); }
    static std::string TextOf(double value);
    static std::string TextOf(float value);
    template <std::integral T>
    static std::string TextOf(T value) {
        if constexpr (std::is_same_v<T, bool>) return value ? "True" : "False";
        return std::to_string(value);
    }
    template <engine::TabledEnum T>
    static std::string TextOf(T value) {
        return std::string(engine::EnumName(value));
    }
};

}  // namespace QM
