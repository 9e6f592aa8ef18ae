#include "game/units/spawning/battle_host.h"
