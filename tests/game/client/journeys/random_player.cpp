#include "tests/game/client/journeys/random_player.h"

#include <algorithm>

#include "engine/canvas/pointer_event.h"
#include "engine/device/render_settings.h"
#include "engine/time/clock.h"
#include "game/battleview/hand/action_button.h"
#include "game/meta/events/model/data/event_requests.h"
#include "game/meta/events/model/data/timed_events_data_store.h"
#include "game/meta/store/model/store_messages.h"
#include "game/online/requests/request_tracker.h"
#include "game/platform/model/notifications/notification.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/navigation/locked_carousel_screens.h"
#include "services/backend/traffic.h"

namespace {

void TapAt(engine::Vec2 place, int finger = 0) {
    RealClient::Finger(engine::TouchPhase::Began, place, finger);
    RealClient::Finger(engine::TouchPhase::Ended, place, finger);
}

std::string PathOf(const engine::SceneObject& thing) {
    return (thing.Parent() ? thing.Parent()->Name() + "/" : "") + thing.Name();
}

}  // namespace

RandomPlayer::RandomPlayer(int seed, Stage beginning) : stage(beginning), m_random(static_cast<std::uint32_t>(seed)) {
    Seed(static_cast<std::uint32_t>(seed));
    beforeFirstFrame = [this] {
        WatchTheLine();
        if (stage != Stage::Learner) LockedCarouselScreens::Instance()->m_entries.clear();  // no page waits for a level
        Levers().ChangeData("properties", [](services::Json& data) {
            data["GuildConfigInfo"]["minCreationLevel"] = 1;
            data["CardDonationSettings"]["minGuildMembershipTimeBeforeDonatingInHours"] = 0;
        });
        Levers().ChangeData("new_player", [](services::Json& start) {
            start["currencies"] = services::Json::Object({{"softCurrency", 20'000}, {"hardCurrency", 5'000}});
        });
    };
}

void RandomPlayer::PlayFor(std::chrono::minutes length) {
    const auto end = engine::Clock::UtcNow() + length;
    while (engine::Clock::UtcNow() < end) {
        if (Below(8) == 0) m_toSpoil.insert(*std::next(m_sent.begin(), Below(static_cast<int>(m_sent.size()))));
        DoSomething();
        Wait(Below(4) == 0 ? 0 : Below(600) / 1000.0);
        RestartIfQuit();
        // They take real time, which must not use up the monkey's.
        Await("the downloads", [] { return AssetBundles::AssetBundleManager::DownloadingBundles().empty(); });
    }
    m_toSpoil.clear();
}

void RandomPlayer::ShopFor(int rounds) {
    for (; rounds > 0; --rounds) {
        GoHome();
        GoShopping();
        TapSomething();
    }
}

void RandomPlayer::DoSomething() {
    const int dice = Below(100);
    if (dice < 8 && IsAtHome()) {
        Tell("waits for a battle");  // any other deed would call the search off
        TapIfInReach("HomeScreen/Battle");
        Wait(Below(15));
    } else if (dice < 14 && FindInReach("StoreNavButton")) {
        GoShopping();
    } else if (dice < 18 && FindInReach("EventsNavButton")) {
        VisitAnEvent();
    } else if (dice < 22 && FindInReach("SocialNavButton")) {
        VisitTheGuilds();
    } else if (dice < 55) {
        TapSomething();
    } else if (dice < 67) {
        const engine::Vec2 place = Anywhere();
        Tell("taps anywhere");
        TapAt(place);
    } else if (dice < 88) {
        DragSomething();
    } else if (dice < 91) {
        TypeSomething();
    } else if (dice < 95) {
        Tell("presses Escape");
        Press(engine::Key::Escape);
    } else if (dice < 97) {
        FollowALink();
    } else {
        const int width = 320 + Below(2300);
        const int height = std::min(240 + Below(1300), width * 3 / 4);  // no window's picture is narrower
        Tell("resizes to " + std::to_string(width) + " x " + std::to_string(height));
        engine::RenderSettings::Current().WindowResized(width, height);
        Frame();
    }
}

// Taps at random seldom buy anything.
void RandomPlayer::GoShopping() {
    constexpr const char* c_sections[] = {"featured", "dailyDeals", "comets", "hardCurrency", "softCurrency"};
    TapIfInReach("StoreNavButton");
    Messaging::Dispatch(Messages::OnFTUE_ScrollStoreToRow, StoreScrollPayload{c_sections[Below(5)]});
    Wait(2);
    std::vector<engine::SceneObject*> buttons = FindAll("StoreScreen/Buy");
    std::ranges::copy(FindAll("StoreScreen/ButtonPlace"), std::back_inserter(buttons));
    std::erase_if(buttons, [](const engine::SceneObject* button) { return !IsInReach(*button); });
    if (buttons.empty()) return;
    const engine::SceneObject& button = *buttons[static_cast<std::size_t>(Below(static_cast<int>(buttons.size())))];
    Tell("buys " + PathOf(button));
    TapAt(MiddleOf(button));
    Wait(1);
    for (const char* details : {"DLG_StoreItemDetails_Comet/Buy", "DLG_StoreItemDetails_Pack/Buy"}) {
        TapIfInReach(details);
    }
}

// Nor do they come far in an event.
void RandomPlayer::VisitAnEvent() {
    constexpr const char* c_buttons[] = {"Enter",     "Battle",     "BuyLife",  "GiveUp",
                                         "OpenComet", "StartAgain", "BeginAnew"};
    Tell("visits an event");
    TapIfInReach("EventsNavButton");
    Wait(1);
    for (const TimedEventInstancePtr& event : TimedEventsDataStore::Instance()->RunningEvents()) {
        if (Below(2) == 0) continue;
        const bool isWon = Below(3) > 0;
        // Its answer tells the result only once, and must not get stuck behind a late one.
        if (event->GetHasActiveEntry() && m_underWay.empty())
            GSRequestTracker::Send(TimedEvents_DEV_FakeBattleLadderRequest(event->EventInstanceID, isWon));
        TapIfInReach("EventsScreen/Event_" + event->EventInstanceID);
        break;
    }
    Wait(1);
    for (const char* const button : c_buttons) {
        if (Below(3) > 0) TapIfInReach("EventDetailsScreen/" + std::string(button));
    }
}

// Nor would they ever fill in a form.
void RandomPlayer::VisitTheGuilds() {
    constexpr const char* c_ways[] = {"Guildless/Found",     "Guilds/Guild",       "Tabs/ProfileTab",
                                      "Members/List/Member", "Actions/Edit",       "Actions/Leave",
                                      "Actions/Disband",     "DLG_JoinGuild/Join", "DLG_General/Second"};
    Tell("visits the guilds");
    TapIfInReach("SocialNavButton");
    Wait(1);
    for (const char* const way : c_ways) {
        if (Below(3) > 0) TapIfInReach(way);
    }
    constexpr const char* c_talk[] = {"ChatTab", "Ask", "Hurry", "Give", "Filter", "Feed/Head", "OwnFeed"};
    for (const char* const thing : c_talk) {
        if (Below(3) > 0) TapIfInReach("SocialScreen/" + std::string(thing));
    }
    if (TapIfInReach("SocialScreen/Line")) TypeSomething();
    Wait(0.5);
    for (const char* const field : {"Name", "Info", "Points"}) {
        if (TapIfInReach("DLG_ConfigureGuild/" + std::string(field) + "/Field")) TypeSomething();
    }
    for (const char* const end : {"DLG_ConfigureGuild/Found", "DLG_ConfigureGuild/Save"}) TapIfInReach(end);
}

// As when another start of the game hands it over.
void RandomPlayer::FollowALink() {
    if (!ScreenManager::IsInstanceCreated()) return;
    const auto& screens = ScreenManager::Instance()->Manifest()->GetAllMappings();
    const std::string& screen =
        screens[static_cast<std::size_t>(Below(static_cast<int>(screens.size())))].SceneAsset().ScreenTypeName();
    Tell("follows a link to " + screen);
    QM::Notification::Instance()->Open("corvane://goto/" + screen);
}

void RandomPlayer::WatchTheLine() {
    m_underWay.clear();
    services::Traffic& traffic = services::Traffic::Instance();
    traffic.requestSent.Add([this](std::int64_t number, const services::BackendRequest& request, const auto&) {
        m_underWay[number] = request.key;
        m_sent.insert(request.key);
        if (m_toSpoil.erase(request.key) > 0) Spoil(request.key);
    });
    traffic.requestAnswered.Add([this](std::int64_t number, const services::BackendAnswer& answer) {
        const auto answered = m_underWay.extract(number);
        if (answered && !answer.HasErrors()) m_spoilt.erase(answered.mapped());
    });
}

// Its answer is lost, or comes after its time-out, and with it all behind it. The next one to the same request is
// good: no client gets through nine losses in a row.
void RandomPlayer::Spoil(const std::string& key) {
    constexpr std::int64_t c_late = 12'000;  // milliseconds
    if (key.starts_with("DEV_") || key.starts_with("Dev_") || !m_spoilt.insert(key).second) return;
    const bool isLost = Below(2) == 0;
    Tell((isLost ? "never gets the answer to " : "waits long for the answer to ") + key);
    isLost ? Levers().LoseNextAnswer(key) : Levers().DelayNext(key, c_late);
}

void RandomPlayer::TapSomething() {
    const engine::Vec2 place = SomethingInReach("taps");
    TapAt(place);
}

// Half of the time it is held first, which lifts a card.
void RandomPlayer::DragSomething() {
    const engine::Vec2 from = Below(3) == 0 ? Anywhere() : SomethingInReach("drags");
    const engine::Vec2 to = Anywhere();
    Finger(engine::TouchPhase::Began, from);
    if (Below(2) == 0) Wait(0.4);
    for (int step = 1; step <= 6; ++step) {
        Finger(engine::TouchPhase::Moved, from + (to - from) * (static_cast<float>(step) / 6));
        if (Below(60) == 0) Press(engine::Key::Escape);
        if (Below(40) == 0 && !engine::Loop::QuitRequested()) TapAt(SomethingInReach("meanwhile taps"), 1);
    }
    Finger(engine::TouchPhase::Ended, to);
}

void RandomPlayer::TypeSomething() {
    constexpr const char* c_words[] = {"Bob", " ", "<b>", "{0}", "%s\"\\", "Жук", "猿", "WWWWWWWWWWWWWWWWWWWW"};
    const std::string word = c_words[Below(std::size(c_words))];
    Tell("types " + word);
    engine::InputSource::Type(word);
    Press(Below(2) == 0 ? engine::Key::Enter : engine::Key::Backspace);
}

void RandomPlayer::RestartIfQuit() {
    if (!engine::Loop::QuitRequested()) return;
    Tell("starts it again");
    Restart();
    Frame();
}

// The middle of something that answers a finger and that nothing covers; without one, any place.
engine::Vec2 RandomPlayer::SomethingInReach(const std::string& deed) {
    std::vector<engine::SceneObject*> things;
    for (engine::Component* component : engine::Scenes::FindAll<engine::Component>()) {
        const bool answers = dynamic_cast<engine::PointerDownHandler*>(component) ||
                             dynamic_cast<engine::PointerClickHandler*>(component) ||
                             dynamic_cast<engine::DragHandler*>(component) || dynamic_cast<HUDActionButton*>(component);
        if (answers && engine::RectTransform::Of(component->sceneObject())) {
            things.push_back(&component->sceneObject());
        }
    }
    std::vector<const engine::SceneObject*> choice;
    while (choice.size() < 3 && !things.empty() && UICamera::GetMainUICamera()) {
        std::swap(things[static_cast<std::size_t>(Below(static_cast<int>(things.size())))], things.back());
        if (IsInReach(*things.back())) choice.push_back(things.back());
        things.pop_back();
    }
    if (choice.empty()) return Anywhere();

    // It is curious, which leads it deeper than the bars that are always there.
    const engine::SceneObject& thing =
        *std::ranges::min(choice, {}, [&](const engine::SceneObject* one) { return m_touches[PathOf(*one)]; });
    ++m_touches[PathOf(thing)];
    Tell(deed + " " + PathOf(thing));
    return MiddleOf(thing);
}

engine::Vec2 RandomPlayer::Anywhere() {
    const engine::Device& device = engine::Device::Current();
    return {static_cast<float>(Below(device.screenWidth)), static_cast<float>(Below(device.screenHeight))};
}
