#pragma once

#include <algorithm>
#include <functional>
#include <string>

#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/events/model/data/timed_events_provider.h"
#include "game/meta/events/ui/billboards/events_billboard.h"
#include "game/meta/events/ui/details/event_details_screen.h"
#include "game/ui/screens/screen_manager.h"
#include "tests/game/client/application/real_client.h"
#include "tests/game/client/journeys/event_evening.h"

// Leads a player to the events, and through the details of one with goods, of which one always runs, and looks at each
// of its states as somebody does who comes back from battles.
class EventVisit {
public:
    using Look = std::function<void(const std::string& name)>;

    EventVisit(RealClient& client, Look look) : m_client(client), m_look(std::move(look)) {
        const auto& running = TimedEventsDataStore::Instance()->RunningEvents();
        const auto found = std::ranges::find_if(running, &TimedEventInstance::HasAnyLinkedVirtualGoods);
        if (found == running.end()) throw engine::Error("no event with goods runs");
        m_event = *found;
        UnlockEventsPage();
        GachaManager::Dev_AwardCurrency(CurrencyType::hardCurrency, 200);
    }

    void SeeAll() {
        const int lives = m_event->BattleLadderProgression->Lives;
        m_client.GoHome();
        Advertise();
        m_look("home_with_an_event");
        m_client.Tap("EventsNavButton");
        m_client.Wait(5);  // the toast that led here goes
        m_look("events");
        ComeBackWith(0, 0, "event");
        m_client.Tap("EventDetailsScreen/Rules");
        m_look("event_rules");
        m_client.Tap("DLG_EventRules/Button");
        Enter();
        ComeBackWith(1, 1, "event_in_play");
        Leave();
        ComeBackWith(0, lives - 1, "event_out_of_lives");
        m_client.Tap("EventDetailsScreen/GiveUp");
        m_look("event_give_up");
        m_client.Tap("DLG_General/Second");
        AwaitEnd();
        Enter();
        ComeBackWith(0, lives, "event_lost");
        m_client.Tap("EventDetailsScreen/BeginAnew");
        AwaitEnd();
        Enter();
        ComeBackWith(m_event->BattleLadderProgression->MaxWins, 0, "event_won");
        m_client.Tap("EventDetailsScreen/OpenComet");
        m_client.GoHome();
    }

private:
    // Prime time may run, which goes before it.
    static void Advertise() {
        for (HomeBillboard* const board : engine::Scenes::FindAll<HomeBillboard>()) board->SlideOut(true);
        HomeBillboard& events = *engine::Scenes::FindFirst<HomeBillboard_Events>();
        events.TryDisplayContent();
        events.SlideIn();
    }
    void ComeBackWith(int wins, int losses, const std::string& name) {
        for (int i = 0; i < wins + losses; ++i) {
            GSRequestTracker::Send(TimedEvents_DEV_FakeBattleLadderRequest(m_event->EventInstanceID, i < wins));
            m_client.Wait(0.3);
        }
        ScreenManager::Instance()->Show<EventDetailsScreen>(m_event);
        m_client.Wait(5);  // each rung is claimed before the eyes of the player
        m_look(name);
    }
    void Enter() {
        m_client.Tap("EventDetailsScreen/Enter");
        m_client.Await("the entry", [&] { return m_event->GetHasActiveEntry(); });
        Leave();
    }
    void AwaitEnd() {
        m_client.Await("the end", [&] { return !m_event->GetHasActiveEntry(); });
    }
    void Leave() {
        ScreenManager::Instance()->GoBack();
        m_client.Wait(1);
    }

    RealClient& m_client;
    Look m_look;
    TimedEventInstancePtr m_event;
};
