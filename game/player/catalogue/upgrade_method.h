/*
 * Defines the ways in which a card can be upgraded, with their names as data, and a message that
 * carries one of them.
 */
#pragma once

#include "engine/types/enum_table.h"
#include "game/core/messages/messaging.h"

enum class UpgradeMethod { Unset, Level };

inline const engine::EnumTable& EnumTableOf(UpgradeMethod) {
    static constexpr engine::EnumMember members[] = {{"Unset", 0}, {"Level", 1}};
    static constexpr engine::EnumTable table{"UpgradeMethod", members};
    return table;
}

namespace Messages {
inline constexpr QM::Message<UpgradeMethod> OnPlayUpgradeAnimation{"OnPlayUpgradeAnimation"};
}  // namespace Messages
