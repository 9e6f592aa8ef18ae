#pragma once

#include "engine/types/enum_table.h"

// A higher one may do more. The backend sends the number.
enum class GuildRole { NoGuild = -1, Member, Officer, CoLeader, Leader };
inline const engine::EnumTable& EnumTableOf(GuildRole) {
    static constexpr engine::EnumMember members[] = {
        {"NoGuild", -1}, {"Member", 0}, {"Officer", 1}, {"CoLeader", 2}, {"Leader", 3}};
    static constexpr engine::EnumTable table{"GuildRole", members};
    return table;
}
