#pragma once

#include "engine/types/enum_table.h"

// What holds a unit still, and so how it looks.
enum class FreezeStyle { None, Ice, Fear, Stun };
const engine::EnumTable& EnumTableOf(FreezeStyle);
