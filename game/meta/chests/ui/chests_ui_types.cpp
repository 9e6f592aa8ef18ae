#include "game/meta/chests/ui/chests_ui_types.h"

void RegisterChestsUITypes() {}
