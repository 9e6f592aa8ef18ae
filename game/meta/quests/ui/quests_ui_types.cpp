#include "game/meta/quests/ui/quests_ui_types.h"

#include "game/meta/quests/ui/page/quests_screen.h"
#include "game/meta/quests/ui/progress/goal_panel_base.h"

void RegisterQuestsUITypes() {
    engine::TypeRegistry::Add<QuestsScreen, GoalPanelBase>();
}
