#include "game/platform/model/platform_model_types.h"

void RegisterPlatformModelTypes() {}
