/*
 * Maps the value level of a store item to the colour its tile shines in. The records are keyed by
 * their level, which Index and SetIndex expose to the dictionary, and GetColorForValueLevel is the
 * short way from a level to its tint.
 */
#pragma once

#include "engine/types/type_info.h"
#include "game/core/data/enum_backed_data.h"
#include "game/meta/store/model/catalogue/store_item.h"

struct StoreValueVisualData {
    static void Describe(engine::TypeBuilder<StoreValueVisualData>& type);

    StoreItem::ValueFXLevel Index() const { return ValueFXLevel; }
    void SetIndex(StoreItem::ValueFXLevel level) { ValueFXLevel = level; }

    StoreItem::ValueFXLevel ValueFXLevel = StoreItem::ValueFXLevel::Normal;
    engine::Color TintColor;
};

// "Data/StoreValueFX": in which colour a tile shines, by how much one saves.
class StoreValueFX
    : public QM::EnumBackedSingletonDataDictionary<StoreValueFX, StoreItem::ValueFXLevel, StoreValueVisualData> {
public:
    static void Describe(engine::TypeBuilder<StoreValueFX>& type);

    static engine::Color GetColorForValueLevel(StoreItem::ValueFXLevel level) { return GetDataByType(level).TintColor; }

    // No level is left out, since a colour may be asked for whichever one an item has.
    bool ShouldExclude(StoreItem::ValueFXLevel /*level*/) const override { return false; }
};
