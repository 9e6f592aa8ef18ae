/*
 * Defines the copying, moving and destruction of values and their view as a map.
 */
#include "game/core/data/data_value.h"

#include "game/core/data/data_object.h"

namespace QM {

DataValue::DataValue(const DataValue& other) = default;
DataValue::DataValue(DataValue&& other) noexcept = default;
DataValue& DataValue::operator=(const DataValue& other) = default;
DataValue& DataValue::operator=(DataValue&& other) noexcept = default;
DataValue::~DataValue() = default;

DataMapPtr DataValue::Map() const {
    if (const auto* map = std::get_if<DataMapPtr>(this)) return *map;
    // Needs the full class from data_object.h to convert to its base; the result shares the stored
    // object.
    if (const auto* object = std::get_if<QMDataObjectPtr>(this)) return *object;
    return nullptr;
}

}  // namespace QM
