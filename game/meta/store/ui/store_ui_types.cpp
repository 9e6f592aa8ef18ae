#include "game/meta/store/ui/store_ui_types.h"

void RegisterStoreUITypes() {}
