/*
 * Takes a player through a battle ladder without a real match. Each round opens the event's
 * screen, taps through whatever stands before the next battle, goes home and has the server settle
 * that battle as won or lost. What to do next is read from the player's entry each time, so
 * nothing has to be remembered between rounds. The rounds end once an entry is active beside one
 * that has succeeded.
 */
#include "tests/game/client/journeys/event_evening.h"

#include <algorithm>

#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/events/model/data/timed_events_provider.h"
#include "game/meta/events/ui/details/event_details_screen.h"
#include "game/player/model/player_manager.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/navigation/locked_carousel_screens.h"

namespace {

// One that sells lives.
TimedEventInstancePtr FindEvent() {
    for (const TimedEventInstancePtr& event : TimedEventsDataStore::Instance()->RunningEvents()) {
        if (!event->BattleLadderProgression->PurchaseLives.empty()) return event;
    }
    return nullptr;
}

// Null without an event, an active entry or a ladder in it. The pointer leads into the entry and
// owns nothing, so look it up again after frames have run.
const BattleLadderEventProgress* WayIn(const TimedEventInstancePtr& event) {
    const PlayerEventRecordPtr entry = event ? event->GetPrimaryActiveEntry() : nullptr;
    return entry && entry->BattleLadderProgression ? &*entry->BattleLadderProgression : nullptr;
}

int CountBattles(const BattleLadderEventProgress* way) {
    return way ? way->CurrentWins() + way->CurrentLosses() : 0;
}

bool IsBackAfterTheTop() {
    const TimedEventInstancePtr event = FindEvent();
    return WayIn(event) && event->CountSuccessfulInactiveEntries() > 0;
}

void GoOnUntilTheNextBattle() {
    // None of these taps waits. The caller's Await repeats them all until the battle button is in
    // reach, in whatever order the screens come.
    for (const char* const button : {"Enter", "BuyLife", "OpenComet", "StartAgain", "BeginAnew"})
        RealClient::TapIfInReach("EventDetailsScreen/" + std::string(button));
    for (const char* const way : {"Reveal/Skip", "TapArea", "Summary/Done"}) RealClient::TapIfInReach(way);
}

}  // namespace

void UnlockEventsPage() {
    std::erase_if(LockedCarouselScreens::Instance()->m_entries,
                  [](const auto& entry) { return entry.ScreenName == "EventsScreen"; });
}

void SpendAnEveningInAnEvent(RealClient& client) {
    constexpr int c_gems = 100;
    if (PlayerManager::Player().GetCurrencyCount(CurrencyType::hardCurrency) < c_gems)
        GachaManager::Dev_AwardCurrency(CurrencyType::hardCurrency, c_gems);
    for (int rounds = 0; !IsBackAfterTheTop(); ++rounds) {
        if (rounds == 100) throw engine::Error("an evening without end: " + RealClient::Whereabouts());
        client.Await("an event", [] { return FindEvent() != nullptr; });
        TimedEventsDataStore::Instance()->SetLastViewedEventInstance(FindEvent()->EventInstanceID);
        ScreenManager::Instance()->Show<EventDetailsScreen>();
        client.Await("the next battle", [] {
            GoOnUntilTheNextBattle();
            return RealClient::FindInReach("EventDetailsScreen/Battle") != nullptr;
        });
        client.GoHome();
        const BattleLadderEventProgress* const way = WayIn(FindEvent());
        if (!way || IsBackAfterTheTop()) continue;
        // The first battle is won, the next ones are lost until the losses equal the lives, and
        // then it wins again. With 3 lives, 1 win and 2 losses give a loss; 1 win and 3 losses
        // give a win.
        const bool isWon = way->CurrentWins() == 0 || way->CurrentLosses() == way->Lives();
        // Kept as a number because the entry may change during the wait: 1 win and 2 losses are 3,
        // and still 3 afterwards calls for a refresh.
        const int battlesBefore = CountBattles(way);
        GSRequestTracker::Send(TimedEvents_DEV_FakeBattleLadderRequest(FindEvent()->EventInstanceID, isWon));
        client.Wait(1);
        // The answer may be lost. After a real match the client asks by itself.
        if (CountBattles(WayIn(FindEvent())) == battlesBefore)
            TimedEventsProvider::Instance()->SoftRefreshTimedEventsData();
    }
}
