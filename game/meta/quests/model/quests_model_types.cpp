#include "game/meta/quests/model/quests_model_types.h"

void RegisterQuestsModelTypes() {}
