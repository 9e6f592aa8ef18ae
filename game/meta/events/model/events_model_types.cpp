#include "game/meta/events/model/events_model_types.h"

void RegisterEventsModelTypes() {}
