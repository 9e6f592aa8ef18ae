#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/data/data_value.h"

namespace QM {

// A loosely typed record, as the backend sends it: a map read through getters that take a default for an absent key.
// A stored null is not absent: it reads as 0 or an empty text. Where a getter raises an error, the stored kind doesn't
// fit; which kinds fit differs from getter to getter, and callers count on it.
class QMDataObject : public DataMap {
public:
    QMDataObject() = default;
    explicit QMDataObject(const DataMap& pairs);
    QMDataObject(std::string key, DataValue value);
    // Empty when the text holds no object; broken text raises an error.
    explicit QMDataObject(std::string_view json);

    // The text this object was made from or last written as. It doesn't follow later changes.
    bool HasRawJson() const { return !m_rawJson.empty(); }
    const std::string& CachedRawJson();
    void SetCachedRawJson(std::string json) { m_rawJson = std::move(json); }

    void SetValue(std::string_view key, DataValue value) { (*this)[key] = std::move(value); }
    // An int is stored as 64 bits wide, like those that JSON gives.
    template <std::same_as<std::int32_t> Int>
    void SetValue(std::string_view key, Int value) {
        (*this)[key] = std::int64_t{value};
    }
    void RemoveKey(std::string_view key) { Remove(key); }

    std::string GetString(std::string_view key, std::string_view absent = {}) const;
    std::int32_t GetInt(std::string_view key, std::int32_t absent = 0) const;   // halves to the even neighbour
    std::int64_t GetLong(std::string_view key, std::int64_t absent = 0) const;  // toward zero
    float GetFloat(std::string_view key, float absent = 0) const;
    double GetDouble(std::string_view key, double absent = 0) const;         // not from a Fixed
    Fixed GetFixed(std::string_view key, Fixed absent = Fixed::Zero) const;  // not from text
    bool GetBool(std::string_view key, bool absent = false) const;

    // Enumerations are stored by their member's exact name; anything else reads as `absent`.
    template <engine::TabledEnum E>
    E GetEnum(std::string_view key, E absent) const;

    // The value if it is exactly a T (one of the kinds of DataValue).
    template <class T>
    T GetValue(std::string_view key, T absent = {}) const;

    // A copy, each element converted to T: std::string, std::int32_t or another simple kind. Nothing when absent.
    template <class T>
    std::optional<std::vector<T>> GetList(std::string_view key) const;

    // Null unless a map is stored. GetDict hands out the stored map itself. GetQMDataObject makes a plain map a data
    // object first and stores that, so that changes to it are seen here.
    DataMapPtr GetDict(std::string_view key) const;
    QMDataObjectPtr GetQMDataObject(std::string_view key);

    // New objects each time. Nothing unless a list of maps is stored.
    std::optional<std::vector<QMDataObjectPtr>> GetQMDataObjectList(std::string_view key) const;

private:
    const DataList& ListAt(std::string_view key, const DataValue& value) const;

    std::string m_rawJson;
};

// A JSON list of objects. Anything else raises an error.
class QMDataObjectArray {
public:
    explicit QMDataObjectArray(std::string_view json);

    const std::vector<QMDataObjectPtr>& DataArray() const { return m_dataArray; }
    auto begin() const { return m_dataArray.begin(); }
    auto end() const { return m_dataArray.end(); }

private:
    std::vector<QMDataObjectPtr> m_dataArray;
};

// A data value as a simulated number. Data that must read the same on every machine allows no decimals.
Fixed CreateFromObject(const DataValue& value, bool requireSafeDecimalCasting);

// Sets an attribute of a backend event to 1 or 0.
template <class EventRequest>
void SetEventAttribute(EventRequest& request, std::string_view key, bool flag) {
    request.SetEventAttribute(key, flag ? 1 : 0);
}

}  // namespace QM

#include "game/core/data/data_object_impl.h"
