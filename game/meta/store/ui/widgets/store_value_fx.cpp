/*
 * Registers the record of a value level's colour, and the dictionary that holds these records,
 * with the type system.
 */
#include "game/meta/store/ui/widgets/store_value_fx.h"

void StoreValueVisualData::Describe(engine::TypeBuilder<StoreValueVisualData>& type) {
    type.Record("StoreValueVisualData");
    ENGINE_FIELDS(ValueFXLevel, TintColor);
}

void StoreValueFX::Describe(engine::TypeBuilder<StoreValueFX>& type) {
    type.Class<EnumBackedSingletonDataDictionary>("StoreValueFX");
}
