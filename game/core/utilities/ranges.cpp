#include "game/core/utilities/ranges.h"

#include "engine/types/type_builder.h"

namespace QM {

void IntRange::Describe(engine::TypeBuilder<IntRange>& type) {
    type.Record("IntRange");
    type.Field("RangeStart", &IntRange::RangeStart);
    type.Field("RangeEnd", &IntRange::RangeEnd);
}

void MinMaxRange::Describe(engine::TypeBuilder<MinMaxRange>& type) {
    type.Record("MinMaxRange");
    type.Field("rangeStart", &MinMaxRange::rangeStart);
    type.Field("rangeEnd", &MinMaxRange::rangeEnd);
}

}  // namespace QM
