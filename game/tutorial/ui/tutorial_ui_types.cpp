#include "game/tutorial/ui/tutorial_ui_types.h"

#include "engine/types/type_info.h"
#include "game/tutorial/ui/lessons/event_dispatcher.h"
#include "game/tutorial/ui/looks/button_highlight_manager.h"

void RegisterTutorialUITypes() {
    engine::TypeRegistry::Add<FTUE_EventDispatcher, FTUE_ButtonHighlightManager>();
}
