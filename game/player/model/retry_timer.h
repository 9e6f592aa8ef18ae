#pragma once

#include "game/online/requests/retry_timer.h"  // IWYU pragma: export
