#include "game/meta/events/ui/events_ui_types.h"

#include "engine/types/type_info.h"
#include "game/meta/events/ui/list/future_event.h"

void RegisterEventsUITypes() {
    engine::TypeRegistry::Add<FutureEventView, FutureEventController, UIFutureTimedEvent>();
    engine::TypeRegistry::Add<GenericEventUITint, GenericEventRendererTint, GenericEventUIGradient>();
    engine::TypeRegistry::Add<GenericEventUIImage, SpecialEffectsDisplay>();
}
