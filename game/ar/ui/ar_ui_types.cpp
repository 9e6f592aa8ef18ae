#include "game/ar/ui/ar_ui_types.h"

void RegisterARUITypes() {}
