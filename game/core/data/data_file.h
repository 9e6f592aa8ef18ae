#pragma once

#include "engine/content/content.h"
#include "game/core/data/data_value.h"

template <>
struct engine::FieldKind<QM::DataValue> : engine::PlainField<QM::DataValue> {
    static void Load(const ContentNode& node, QM::DataValue& value, Loading& loading);
};

namespace QM {

// Data of any shape, such as the backend sends, as a content file: { "asset": "DataFile", "data": ... }.
class DataFile : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<DataFile>& type) {
        type.Class<engine::Asset>("DataFile");
        ENGINE_FIELDS(data);
    }
    DataValue data;
};

}  // namespace QM
