#include "game/meta/progression/ui/progression_ui_types.h"

void RegisterProgressionUITypes() {}
