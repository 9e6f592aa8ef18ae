/*
 * Hands one event to the components under a scene object that show it or act on it, hidden ones
 * included. Views and controllers come first, then the ladder displays, the looks, the deck and
 * the goods. The ladder displays share a single progress object, which is the player's own or a
 * blank one. The event must not be null, since it is dereferenced without a check.
 */
#include "game/meta/events/ui/details/event_parts.h"

#include "game/meta/events/ui/details/active_event_controller.h"
#include "game/meta/events/ui/details/event_deck_display.h"
#include "game/meta/events/ui/details/event_reward_panel.h"
#include "game/meta/events/ui/ladder/mode_toggler.h"
#include "game/meta/events/ui/list/timed_event_view.h"
#include "game/meta/events/ui/themes/dress_in_theme.h"

namespace {

template <class Part>
void ForEachBelow(engine::SceneObject& root, const auto& action) {
    for (Part* const part : root.GetComponentsBelow<Part>(engine::Inactive::Include)) action(*part);
}

}  // namespace

void ShowEventBelow(engine::SceneObject& root, const TimedEventInstancePtr& event) {
    DressInTheme(root, event);
    const auto setEvent = [&](auto& part) {
        part.SetActiveEvent(event);
        DataBinding::MarkChanged(part);  // the event may have ended
    };
    ForEachBelow<TimedEventView>(root, setEvent);
    ForEachBelow<BattleLadderView>(root, setEvent);
    ForEachBelow<ActiveEventController>(root, setEvent);
    ForEachBelow<ActiveEventStateToggler>(root, setEvent);

    // What is offered now, the looks tell below.
    ForEachBelow<BattleLadderDisplay>(root, [](auto& ladder) { ladder.SetExtraLivesBeingOffered(false); });
    const BattleLadderEventProgressPtr way = BattleLadderView::ProgressionOf(event);
    ForEachBelow<BaseBattleLadderProgressDisplay>(root, [&](auto& display) {
        // The event goes in first, because SetCurrentProgress redraws at once.
        display.SetEventUI(event);
        display.SetCurrentProgress(way);
    });
    ForEachBelow<BattleLadderModeStateToggler>(root, [&](auto& looks) { looks.SetDisplayedInstance(event); });
    ForEachBelow<EventFrontEndDeckDisplay>(root, [&](auto& deck) {
        const auto& preset = event->PresetDeck;
        // Without a preset deck the display gets null and index -1.
        deck.SetFixedDeckData(preset ? &preset->presetDeck : nullptr, preset ? preset->featuredUnitIndex : -1);
    });
    // The store sells them only while it runs.
    const bool isOver = event->CurrentRunningState() == TimedEventInstance::RunningState::Ended;
    std::size_t next = 0;
    // Panels take goods by position, so the counter moves on even when a panel gets none. With
    // three panels and two goods the third is given null; once the event has ended, so are all
    // three.
    ForEachBelow<EventRewardCometPanel>(root, [&](EventRewardCometPanel& panel) {
        const std::vector<StoreItemPtr>* const goods = isOver ? nullptr : event->LinkedVirtualGoods();
        panel.SetVirtualGood(goods && next < goods->size() ? (*goods)[next] : nullptr);
        ++next;
    });
}
