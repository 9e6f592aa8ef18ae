#include "game/ar/session/ar_session_types.h"

void RegisterARSessionTypes() {}
