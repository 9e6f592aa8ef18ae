#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/fixed/fixed.h"
#include "engine/types/enum_table.h"
#include "game/core/pools/slot_map.h"

namespace QM {

class DataRecord;
class DataValue;
class QMDataObject;

// Lists and maps inside values are shared: who holds one sees every change.
using DataList = std::vector<DataValue>;
using DataMap = SlotMap<std::string, DataValue, std::hash<std::string_view>>;

using DataListPtr = std::shared_ptr<DataList>;
using DataMapPtr = std::shared_ptr<DataMap>;
using DataRecordPtr = std::shared_ptr<const DataRecord>;
using QMDataObjectPtr = std::shared_ptr<QMDataObject>;

using DataVariant = std::variant<std::monostate, bool, std::int32_t, std::int64_t, float, double, Fixed, std::string,
                                 DataListPtr, DataMapPtr, QMDataObjectPtr, DataRecordPtr>;

// A loosely typed value, as JSON or a caller gave it: null, or one of the kinds above, which are kept apart as in the
// code (an int is no int64). Read it with std::get_if and std::visit.
class DataValue : public DataVariant {
public:
    DataValue() = default;
    // Compiled once, in data_value.cpp: nearly every file copies values.
    DataValue(const DataValue& other);
    DataValue(DataValue&& other) noexcept;
    DataValue& operator=(const DataValue& other);
    DataValue& operator=(DataValue&& other) noexcept;
    ~DataValue();

    using DataVariant::DataVariant;
    DataValue(std::nullptr_t) {}
    DataValue(char character) : DataVariant(std::string(1, character)) {}
    template <class T>
    DataValue(std::shared_ptr<T> shared) : DataVariant(shared ? DataVariant(std::move(shared)) : DataVariant()) {}
    // Counts and sizes: none of them needs the 64th bit.
    template <std::unsigned_integral T>
    requires(sizeof(T) == sizeof(std::int64_t)) DataValue(T count) : DataVariant(static_cast<std::int64_t>(count)) {}
    // Enumerations are stored by their member's name.
    template <engine::TabledEnum E>
    DataValue(E value) : DataVariant(std::string(engine::EnumName(value))) {
        if (engine::EnumName(value).empty()) emplace<std::string>(std::to_string(static_cast<std::int64_t>(value)));
    }

    bool IsNull() const { return index() == 0; }

    // The value as a map, if it is a map or a data object; otherwise null.
    DataMapPtr Map() const;
};

// A record of the backend's own client library, as a data object may hold it.
class DataRecord {
public:
    virtual ~DataRecord() = default;
    virtual const DataMap& Entries() const = 0;
};

}  // namespace QM
