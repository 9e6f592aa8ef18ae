#include "game/tutorial/model/tutorial_model_types.h"

void RegisterTutorialModelTypes() {}
