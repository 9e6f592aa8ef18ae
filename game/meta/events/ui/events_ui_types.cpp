/*
 * Registers the types of the events UI with the engine's type registry and adds one content check.
 * It is a flat list without conditions or state of its own, grouped roughly by the part of the UI
 * the types serve.
 */
#include "game/meta/events/ui/events_ui_types.h"

#include "engine/content/content_checks.h"
#include "engine/types/type_info.h"
#include "game/meta/events/ui/billboards/events_billboard.h"
#include "game/meta/events/ui/details/active_event_controller.h"
#include "game/meta/events/ui/details/event_deck_display.h"
#include "game/meta/events/ui/details/event_details_screen.h"
#include "game/meta/events/ui/details/event_reward_panel.h"
#include "game/meta/events/ui/ladder/mode_toggler.h"
#include "game/meta/events/ui/list/event_rules_dialog.h"
#include "game/meta/events/ui/list/event_toasts.h"
#include "game/meta/events/ui/list/events_check.h"
#include "game/meta/events/ui/list/events_screen.h"
#include "game/meta/events/ui/list/future_event.h"

void RegisterEventsUITypes() {
    engine::TypeRegistry::Add<EventsScreen, TimedEventsListDisplay, TimedEventView, UIDialog_EventRules>();
    engine::TypeRegistry::Add<EventsNotificationToast, EventsRewardLadderNotificationToast>();
    engine::TypeRegistry::Add<FutureEventView, FutureEventController, UIFutureTimedEvent>();
    engine::TypeRegistry::Add<GenericEventUITint, GenericEventRendererTint, GenericEventUIGradient>();
    engine::TypeRegistry::Add<GenericEventUIImage, SpecialEffectsDisplay>();
    engine::TypeRegistry::Add<HomeBillboard_Events>();
    engine::TypeRegistry::Add<EventDetailsScreen, EventFrontEndDeckDisplay, EventRewardCometPanel>();
    engine::TypeRegistry::Add<ActiveEventController, ActiveEventStateToggler>();
    // BaseBattleLadderProgressDisplay has no entry, because it is abstract: RefreshUI is pure
    // virtual there, so no object of exactly that type can be made.
    engine::TypeRegistry::Add<BattleLadderView, BattleLadderDisplay, BattleLadderPip, BattleLadderModeStateToggler>();
    engine::TypeRegistry::Add<BattleLadderStrikeDisplay, BattleLadderStrike>();
    // The check is handed over as a function here and not run by this line.
    engine::ContentChecks::Add(CheckEventLooks);
}
