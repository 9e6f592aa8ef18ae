/*
 * Gives the engine the names and numbers of FreezeStyle, in the enum's own order.
 */
#include "game/units/health/freeze_style.h"

const engine::EnumTable& EnumTableOf(FreezeStyle) {
    static constexpr engine::EnumMember members[] = {{"None", 0}, {"Ice", 1}, {"Fear", 2}, {"Stun", 3}};
    static constexpr engine::EnumTable table{"FreezeStyle", members};
    return table;
}
