#include "game/platform/ui/platform_ui_types.h"

void RegisterPlatformUITypes() {}
