#include "game/meta/events/ui/events_ui_types.h"

void RegisterEventsUITypes() {}
