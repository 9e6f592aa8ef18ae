#pragma once

#include "engine/types/enum_table.h"

// Why a match is left.
enum class QuitType {
    None,
    Quit,
    Won,
    Lost,
    Tied,
    ReplayEnded,
    Disconnected,
    Desynced,
    SessionKilled,
    ReloadApplication,
    Processing,  // it is being left
};
const engine::EnumTable& EnumTableOf(QuitType);
