/*
 * Tests the unit kinds and sides of a targeting priority as bit flags, and describes both fields
 * to the engine's type system.
 */
#include "game/units/targeting/base_targeting_priority.h"

namespace {

template <class Flags>
bool HasAny(Flags flags, Flags wanted) {
    // One common bit is enough: Enemy and Friendly together are 3, and 3 & 2 is 2, so they match
    // Friendly.
    return (static_cast<int>(flags) & static_cast<int>(wanted)) != 0;
}

}  // namespace

const engine::EnumTable& EnumTableOf(BaseTargetingPriority::TargetFactionsEnum) {
    static constexpr engine::EnumMember members[] = {{"None", 0}, {"Enemy", 1}, {"Friendly", 2}};
    static constexpr engine::EnumTable table{"TargetFactionsEnum", members, true};
    return table;
}

void BaseTargetingPriority::Describe(engine::TypeBuilder<BaseTargetingPriority>& type) {
    type.Class<engine::Asset>("BaseTargetingPriority");
    ENGINE_FIELDS(TargetUnitSubTypes, TargetFactions);
}

bool BaseTargetingPriority::Targets(UnitSubTypes any) const {
    return HasAny(TargetUnitSubTypes, any);
}

bool BaseTargetingPriority::Targets(TargetFactionsEnum side) const {
    return HasAny(TargetFactions, side);
}
