/*
 * Defines the getters that are templates and so must be visible to their callers. They look the
 * key up, fall back when it is missing and take the stored value by its exact kind; GetList goes
 * on to convert elements of another kind.
 */
#pragma once

// Part of data_object.h.

#include "game/core/data/data_object.h"

namespace QM {

namespace data_object {

[[noreturn]] void RaiseWrongKind(std::string_view key);

// The general conversion of null, bools, numbers and texts to a T.
template <class T>
T Convert(std::string_view key, const DataValue& value);

}  // namespace data_object

template <engine::TabledEnum E>
E QMDataObject::GetEnum(std::string_view key, E absent) const {
    const DataValue* value = Find(key);
    const auto* name = value ? std::get_if<std::string>(value) : nullptr;
    // Raises no error: a stored number or an unknown name gives the default.
    return name ? engine::EnumFromName<E>(*name).value_or(absent) : absent;
}

template <class T>
T QMDataObject::GetValue(std::string_view key, T absent) const {
    const DataValue* value = Find(key);
    if (!value) return absent;
    if (value->IsNull()) return {};
    // Goes through Map so that a data object is accepted as a map too.
    if constexpr (std::is_same_v<T, DataMapPtr>) {
        if (DataMapPtr map = value->Map()) return map;
    } else {
        if (const T* held = std::get_if<T>(value)) return *held;
    }
    data_object::RaiseWrongKind(key);
}

template <class T>
std::optional<std::vector<T>> QMDataObject::GetList(std::string_view key) const {
    const DataValue* value = Find(key);
    if (!value) return std::nullopt;
    std::vector<T> list;
    for (const DataValue& element : ListAt(key, *value)) {
        // For 32-bit integers, a JSON list of 1 and "2" holds an int64 and a text, so both go
        // through Convert.
        const T* held = std::get_if<T>(&element);
        list.push_back(held ? *held : data_object::Convert<T>(key, element));
    }
    return list;
}

}  // namespace QM
