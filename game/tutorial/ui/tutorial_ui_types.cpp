#include "game/tutorial/ui/tutorial_ui_types.h"

void RegisterTutorialUITypes() {}
