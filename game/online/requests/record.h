#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/error.h"
#include "engine/types/enum_table.h"
#include "game/core/data/data_object.h"
#include "game/core/pools/slot_map.h"
#include "services/json.h"

// JSON of the backend, mapped onto records. A record names its fields once:
//
//     struct Gift {
//         void Fields(RecordFields& field) { field("day", day)("cards", cards); }
//         int day = 1;
//         std::vector<std::string> cards;
//     };
//     const Gift gift = ReadRecord<Gift>(json);
//
// A field is a flag, a number, a text, an enumeration (by name or number), a record, a list, a map by text or by
// enumeration, an optional or shared value, a data object, or `services::Json`, which is kept as it came. An absent
// member or null keeps the default and an unknown one is skipped. Any other wrong kind raises a RecordError.
// What players see in the server's order (costs, contents, currencies) is an OrderedMap: a std::map sorts.
// A type that reads itself has `void FromJson(const services::Json&)` in place of `Fields`.

template <class Key, class T>
using OrderedMap =
    QM::SlotMap<Key, T,
                std::conditional_t<std::same_as<Key, std::string>, std::hash<std::string_view>, std::hash<Key>>>;

class RecordError : public engine::Error {
public:
    using Error::Error;
};

class RecordFields {
public:
    template <class T>
    RecordFields& operator()(std::string_view name, T& field) {
        RecordFields(m_value.Get(name), this, name).Into(field);
        return *this;
    }
    const services::Json& Whole() const { return m_value; }

private:
    template <class T>
    friend void ReadInto(const services::Json& json, T& value);

    RecordFields(const services::Json& value, const RecordFields* outer, std::string_view name)
        : m_value(value), m_outer(outer), m_name(name) {}

    template <class T>
    void Into(T& value) {
        if (!m_value.IsNull()) Read(value);
    }

    void Read(bool& flag) const;
    void Read(std::int32_t& number) const;
    void Read(std::int64_t& number) const;
    void Read(float& number) const;
    void Read(double& number) const;
    void Read(std::string& text) const;
    void Read(services::Json& json) const { json = m_value; }
    void Read(QM::QMDataObjectPtr& data);

    template <engine::TabledEnum E>
    void Read(E& value) const {
        Expect(m_value.IsString() || m_value.IsInt(), "a name");
        const std::optional<E> named =
            m_value.IsInt() ? static_cast<E>(m_value.AsInt()) : engine::EnumFromName<E>(m_value.AsString());
        Expect(named.has_value(), "a known name");
        value = *named;
    }
    template <class T>
    void Read(std::optional<T>& value) {
        value = T();  // Clang can't emplace one whose type stands in the class that has the field
        Read(*value);
    }
    template <class T>
    void Read(std::shared_ptr<T>& value) {
        value = std::make_shared<T>();
        Read(*value);
    }
    template <class T>
    void Read(std::vector<T>& list) {
        Expect(m_value.IsArray(), "a list");
        list.clear();
        for (const services::Json& item : m_value.Items()) {
            T read{};
            RecordFields(item, this, "[]").Into(read);
            list.push_back(std::move(read));
        }
    }
    template <class Key, class T, class Less>
    void Read(std::map<Key, T, Less>& map) {
        map.clear();
        ReadMembers<Key>(map);
    }
    template <class Key, class T, class Hash>
    void Read(QM::SlotMap<Key, T, Hash>& map) {
        map.Clear();
        ReadMembers<Key>(map);
    }
    template <class Record>
    requires requires(Record record, RecordFields fields) { record.Fields(fields); }
    void Read(Record& record) {
        Expect(m_value.IsObject(), "an object");
        record.Fields(*this);
    }
    template <class T>
    requires requires(T value, services::Json json) { value.FromJson(json); }
    void Read(T& value) const { value.FromJson(m_value); }

    // Of a map by enumeration, members that name none are skipped.
    template <class Key, class Map>
    void ReadMembers(Map& map) {
        Expect(m_value.IsObject(), "an object");
        for (const auto& [name, member] : m_value.Members()) {
            if constexpr (engine::TabledEnum<Key>) {
                if (const auto key = engine::EnumFromName<Key>(name)) RecordFields(member, this, name).Into(map[*key]);
            } else {
                RecordFields(member, this, name).Into(map[name]);
            }
        }
    }
    void Expect(bool fits, std::string_view what) const;

    const services::Json& m_value;
    const RecordFields* m_outer;
    std::string_view m_name;
};

template <class T>
void ReadInto(const services::Json& json, T& value) {
    RecordFields(json, nullptr, {}).Into(value);
}

template <class T>
T ReadRecord(const services::Json& json) {
    T value{};
    ReadInto(json, value);
    return value;
}

// For callers to whom what can't be read is a failed answer. The log tells why.
void LogUnreadable(const engine::Error& error);
template <class T>
std::optional<T> TryReadRecord(const services::Json& json) {
    try {
        return ReadRecord<T>(json);
    } catch (const engine::Error& error) {
        LogUnreadable(error);
        return std::nullopt;
    }
}

services::Json ParseJson(std::string_view text);  // broken text raises a RecordError
services::Json ToJson(const QM::DataMap& data);
QM::QMDataObjectPtr ToDataObject(const services::Json& json);  // none for anything but an object
