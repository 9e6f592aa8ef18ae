#include "game/ar/model/ar_model_types.h"

void RegisterARModelTypes() {}
