#include "game/meta/quests/ui/quests_ui_types.h"

void RegisterQuestsUITypes() {}
