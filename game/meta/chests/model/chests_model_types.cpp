#include "game/meta/chests/model/chests_model_types.h"

void RegisterChestsModelTypes() {}
