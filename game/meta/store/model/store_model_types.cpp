#include "game/meta/store/model/store_model_types.h"

void RegisterStoreModelTypes() {}
