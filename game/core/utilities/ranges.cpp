/*
 * Describes both range structs to the engine's type builder as records, each with its start and
 * end as fields.
 */
#include "game/core/utilities/ranges.h"

#include "engine/types/type_builder.h"

namespace QM {

void IntRange::Describe(engine::TypeBuilder<IntRange>& type) {
    type.Record("IntRange");
    ENGINE_FIELDS(RangeStart, RangeEnd);
}

void MinMaxRange::Describe(engine::TypeBuilder<MinMaxRange>& type) {
    type.Record("MinMaxRange");
    ENGINE_FIELDS(rangeStart, rangeEnd);
}

}  // namespace QM
