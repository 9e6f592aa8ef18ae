#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <map>
#include <set>

#include "engine/canvas/text_label.h"
#include "engine/time/clock.h"
#include "game/frontend/pages/carousel_screen.h"
#include "game/frontend/shell/ui_scene.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_controller.h"
#include "game/meta/chests/ui/home/periodic_gacha_panel.h"
#include "game/meta/events/model/data/timed_events_data_store.h"
#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/meta/quests/model/gifts/daily_login_rewards_provider.h"
#include "game/meta/store/model/store_messages.h"
#include "game/meta/store/ui/page/jagged_list_game_server.h"
#include "game/player/model/player_manager.h"
#include "game/social/model/guilds/guilds_provider.h"
#include "game/social/model/players/social_data_store.h"
#include "services/backend/traffic.h"
#include "tests/game/client/application/real_client.h"

// By hand, from another date, and with a line for each day:
//
//     CORVANE_MONTH_SEED=17 CORVANE_MONTH_DAYS=30 test_client --gtest_filter='*Month*'

namespace {

using std::chrono::days;

// Somebody who plays a few minutes a day, as a season ends and the next begins. Battles are won or lost at once.
class Month : public testing::Test, public RealClient {
protected:
    Month() {
        const char* const seed = std::getenv("CORVANE_MONTH_SEED");
        Seed(seed ? static_cast<std::uint32_t>(std::atoi(seed)) : 5);  // says on which day it begins
        beforeFirstFrame = [this] {
            engine::Clock::SetLocalOffset(std::chrono::minutes(0));
            // A battle that is won at once brings one point in place of three.
            Levers().ChangeData("properties", [](services::Json& data) {
                data["VictoryChestSettings"]["victoryPointRequirement"] = 3;
            });
            NoteAnswers();
        };
    }

    static PlayerData& Me() { return PlayerManager::Player(); }
    static const char* DaysWanted() { return std::getenv("CORVANE_MONTH_DAYS"); }

    // --- What the server says

    void NoteAnswers() {
        services::Traffic& traffic = services::Traffic::Instance();
        traffic.requestSent.Add([this](std::int64_t number, const services::BackendRequest& request,
                                       const std::source_location&) { m_asked[number] = request.key; });
        traffic.requestAnswered.Add([this](std::int64_t number, const services::BackendAnswer& answer) {
            const std::string key = m_asked[number];
            if (answer.HasErrors()) {
                m_refusals.push_back(key + ": " + answer.ErrorJson());
            } else if (key.find("Claim") != key.npos) {
                ++m_claims[key];
            }
        });
    }

    // --- A day

    void BeginAsSomebodyInTheLastRealm(int daysUntilSeasonEnds) {
        Start();
        GoHome();
        PlayerManager::Instance()->DEV_AwardXP(60);
        PlayerManager::Instance()->DEV_AwardRankPoints(2580 - Me().RankPoints());
        Await("the last realm", [] { return Me().ActualTier() == 6 && Me().Level() >= 3; });
        GoHome();
        GuildsProvider::Instance()->RequestJoin("foxes");
        Await("the guild", [] { return SocialDataStore::Instance()->LocalPlayerIsInGuild(); });
        constexpr days c_season{28};
        const Season* const season = SeasonsProvider::Instance()->GetActiveSeason();
        m_firstDay = std::chrono::floor<days>(season->EndDate().value()) - days(daysUntilSeasonEnds);
        if (m_firstDay <= engine::Clock::UtcNow()) m_firstDay += c_season;
    }
    // The evening of that day.
    void SleepUntil(std::chrono::sys_days day, bool endsTheProcess) {
        const auto evening = day + std::chrono::hours(18);
        if (!endsTheProcess) engine::Loop::ApplicationPaused(true);
        engine::Clock::SetUtcNow(evening);
        if (endsTheProcess) {
            Restart();
        } else {
            engine::Loop::ApplicationPaused(false);
            Wait(3);
        }
    }
    void LiveThrough(int day) {
        m_claims.clear();
        ComeHome();
        ExpectTrueCounters("in the morning");
        TakeTheGift();
        Fight(day % 4 != 2);
        ExpectTrueCounters("after the battles");
        ClimbTheLadder();
        SeeTheTournament();
        UpgradeACard();
        PlayAnEvent();
        VisitTheGuild();
        TakeVictoryRewards();  // the battle's points have arrived by now
        ClaimQuests();
        TakeComets();
        VisitTheStore();
        if (Counter("QuestsNavButton") > 0) ClaimQuests();  // a comet that was opened
        Wait(2);
        ExpectTrueCounters("in the evening");
        ExpectNothingLeft();
        Step("evening");
        EXPECT_GT(m_claims.size(), 1u) << "there is nothing to claim but the gift of the day";
        EXPECT_THAT(m_refusals, testing::IsEmpty());
        m_refusals.clear();
        if (DaysWanted()) TellOfDay(day);
    }
    void TellOfDay(int day) const {
        std::printf("day %d: season %d, %d points, level %d, %lld gold, %lld gems;", day,
                    SeasonsProvider::Instance()->ActiveSeasonId(), Me().RankPoints(), Me().Level(),
                    static_cast<long long>(Me().GetCurrencyCount(CurrencyType::softCurrency)),
                    static_cast<long long>(Me().GetCurrencyCount(CurrencyType::hardCurrency)));
        for (const auto& [key, times] : m_claims) std::printf(" %s %d", key.c_str(), times);
        std::printf("\n");
        std::fflush(stdout);
    }

    std::chrono::sys_days m_firstDay;

private:
    // --- What waits

    // Whatever of these comes into reach, until nothing more does.
    static int TapAll(std::initializer_list<const char*> buttons, double patience = 1.2) {
        constexpr const char* c_onTheWay[] = {"Reveal/Skip", "TapArea", "Summary/Done", "DLG_RewardSuccess/Button",
                                              "DLG_TierDetail/Button"};
        int taps = 0;
        for (double idle = 0; idle < patience; idle += 0.2) {
            const bool isOnTheWay = std::ranges::any_of(c_onTheWay, TapIfInReach);
            const bool isTapped = !isOnTheWay && std::ranges::any_of(buttons, TapIfInReach);
            if (isOnTheWay || isTapped) idle = 0;
            taps += isTapped;
            if (taps > 60) throw FoundFault("there is no end to " + std::string(*buttons.begin()));
            Wait(0.2);
        }
        return taps;
    }
    struct FoundFault : engine::Error {
        using Error::Error;
    };

    // Past what home offers at its first quiet moment.
    void ComeHome() {
        GoHome();
        Wait(2.5);
        GoHome();
    }
    // Answers whether it came into reach.
    static bool ScrollTo(const std::string& path) {
        for (int drags = 0; drags < 8 && Find(path) && !FindInReach(path); ++drags) {
            const engine::Vec2 middle = {640, 400};
            const float way = std::clamp(middle.y - MiddleOf(*Find(path)).y, -200.0f, 200.0f);
            Drag(middle, middle + engine::Vec2{0, way});
            Wait(1);
        }
        return FindInReach(path) != nullptr;
    }

    void TakeTheGift() {
        if (!DailyLoginRewardsProvider::Instance()->IsRewardAvailable()) ADD_FAILURE() << "no gift today";
        Tap("Gift/OpenGift/Gift");
        TapAll({"Today/Take", "Again/Take"});
        ComeHome();
    }
    void Fight(bool wins) {
        EnterBattle();
        GameManager::Instance()->GetMatchController()->EndMatch(wins, "3");
        Await(GameStates::GameResults);
        ComeHome();
    }
    static int FreeComets() { return engine::Scenes::FindFirst<PeriodicGachaPanel>()->PendingBoxCount(); }
    void TakeComets() {
        while (FreeComets() > 0) {
            Tap("FreeComet/Comet");
            TapAll({});
            GoHome();
        }
        for (int slot = 0; slot < 4; ++slot) {
            const MatchWinGachaBox* const comet = Me().Inventory()->GetCometForMatchWinSlot(slot);
            if (!comet || !comet->IsUnlockCompleted()) continue;
            Tap("Slot[" + std::to_string(slot) + "]");
            TapAll({});
            GoHome();
        }
        for (int slot = 0; slot < 4 && !Me().Inventory()->AnyMatchWinGachaUnlocking(); ++slot) {
            if (!Me().Inventory()->GetCometForMatchWinSlot(slot)) continue;
            Tap("Slot[" + std::to_string(slot) + "]");
            Tap("Details/Start");
            Await("the countdown", [] { return Me().Inventory()->AnyMatchWinGachaUnlocking(); });
        }
    }
    void ClimbTheLadder() {
        for (int visits = 0; Find("Realms/Waiting") && visits < 6; ++visits) {
            Tap("HomeScreen/Ladder");
            Wait(1.5);
            do {
                TapAll({"DLG_SeasonsFirstTimeEntry/Button"});
            } while (std::ranges::any_of(FindAll("TierProgressionScreen/Claim"), TapWhatHolds));
            GoHome();
        }
    }
    static bool TapWhatHolds(const engine::SceneObject* mark) {
        const engine::SceneObject& reward = *mark->Parent();
        const bool isInReach = IsInReach(reward);
        if (isInReach) Drag(MiddleOf(reward), MiddleOf(reward));
        return isInReach;
    }
    void TakeVictoryRewards() {
        while (TapIfInReach("Victory/Ready")) {
            TapAll({"Free/Claim"});  // those of the pass are shown, but don't answer
            GoHome();
        }
    }
    void SeeTheTournament() {
        if (!TapIfInReach("Tournament/Over")) return;
        TapAll({"Result/Continue"});
        GoHome();
    }
    void ClaimQuests() {
        const int promised = Counter("QuestsNavButton");
        Tap("QuestsNavButton");
        Wait(1);
        int waiting = 0;
        for (const auto& [tab, button] : {std::pair("DailyTab", "DailyList/Claim"),
                                          {"JourneyTab", "JourneyList/Claim"},
                                          {"AchievementsTab", "Achievements/Claim"}}) {
            Tap(std::string("QuestsScreen/") + tab);
            Wait(1);
            waiting += static_cast<int>(FindAll(button).size());
        }
        EXPECT_EQ(waiting, promised) << "quests";
        for (const char* tab : {"DailyTab", "JourneyTab", "AchievementsTab"}) {
            Tap(std::string("QuestsScreen/") + tab);
            do {
                TapAll({"DailyList/Claim", "JourneyList/Claim", "Achievements/Claim", "Comet/Claim"}, 3);
            } while (ScrollTo("QuestsScreen/Claim"));
            if (ScreenName() != "QuestsScreen") GoHome(), Tap("QuestsNavButton");
        }
        GoHome();
    }
    // Both pages tell what members have given.
    static void OpenPage(const std::string& tab, const std::string& part) {
        Tap(tab);
        Wait(1.5);
        Await(part, [&] {
            if (DialogName() == "DLG_CardRequestCompletedNotice") Press(engine::Key::Escape);
            return FindInReach(part) != nullptr;
        });
    }
    void UpgradeACard() {
        OpenPage("DeckNavButton", "DeckScreen/Sort");
        for (const std::string& id : Me().GetOwnedUnits(nullptr, CardSortMode::Tier)) {
            if (!Me().GetUnitOrDefault(id).LevelUpgradeAvailable() || !ScrollTo("DeckScreen/Card-" + id) ||
                !TapIfInReach("DeckScreen/Card-" + id))
                continue;
            Tap("Offer/Upgrade");
            Tap("DLG_UpgradeUnit/Upgrade");
            Await("the upgrade's end", [] {
                TapIfInReach("DLG_UpgradeUnit/Collect");
                return DialogName().empty();
            });
            break;
        }
        GoHome();
    }
    void VisitTheStore() {
        Tap("StoreNavButton");
        Wait(2);
        Messaging::Dispatch(Messages::OnFTUE_ScrollStoreToRow, StoreScrollPayload{"comets"});
        Wait(2);
        TapAll({"StoreScreen/Claim"});
        GoHome();
    }
    static bool OpenAnEvent() {
        for (const TimedEventInstancePtr& event : std::vector(TimedEventsDataStore::Instance()->RunningEvents())) {
            const std::string panel = "EventsScreen/Event_" + event->EventInstanceID;
            if (ScrollTo(panel) && TapIfInReach(panel)) return true;
        }
        return false;
    }
    void PlayAnEvent() {
        Tap("EventsNavButton");
        Await("an event", OpenAnEvent);  // after a night, the list is some seconds late
        Wait(2);
        TapAll({"EventDetailsScreen/Enter"});
        if (!TapIfInReach("EventDetailsScreen/Battle")) return GoHome();
        Await(
            "the battle", [] { return GameManager::Instance()->IsInGameplayState(); }, 120);
        GameManager::Instance()->GetMatchController()->EndMatch(true, "3");
        Await(GameStates::GameResults);
        Await("the event", [] {
            GoOn();
            return ScreenName() == "EventDetailsScreen";
        });
        TapAll({"EventDetailsScreen/OpenComet", "EventDetailsScreen/StartAgain"}, 4);
        GoHome();
    }
    void VisitTheGuild() {
        OpenPage("SocialNavButton", "Tabs/CometTab");
        if (TapIfInReach("Asking/Ask")) {
            Wait(1);
            TapIfInReach("DLG_CardRequestUnitPicker/Card-uFootman");
            Wait(1);
        }
        Tap("Tabs/CometTab");
        Wait(1);
        TapAll({"Claimable/Claim"});
        GoHome();
    }

    // --- What the tabs say

    static int Counter(const std::string& tab) {
        const engine::SceneObject* const badge = Find(tab + "/Badge");
        const auto* const number = badge ? badge->GetComponentBelow<engine::TextLabel>() : nullptr;
        return number ? std::atoi(number->Text().c_str()) : badge ? -1 : 0;  // -1: a sign in place of a number
    }
    static void ExpectTrueCounters(const std::string& when) {
        for (const std::string_view page : FrontEndUIScene::s_scrollingScreenNames) {
            const std::string tab = std::string(page.substr(0, page.find("Screen"))) + "NavButton";
            const auto shown = CorvaneCarouselScreen::GetScreen(page)->GetNotificationDisplay();
            const int count = shown ? std::min(shown->count, UINotificationCounter::c_maxValue) : 0;
            EXPECT_EQ(Counter(tab), count > 0 && shown->optionalSprite ? -1 : count) << tab << " " << when;
        }
    }
    static int OffersInTheStore() {
        const engine::Ref<JaggedListSection> offers =
            engine::Scenes::FindFirst<JaggedList_GameServer>()->FindSection("yourOffers");
        return offers ? static_cast<int>(offers->ShownTiles().size()) : 0;
    }
    static void ExpectNothingLeft() {
        EXPECT_EQ(Counter("QuestsNavButton"), 0);
        EXPECT_EQ(Counter("SocialNavButton"), 0);
        EXPECT_EQ(Counter("StoreNavButton"), OffersInTheStore() + FreeComets());
        for (const char* const call : {"Gift/Calling", "Realms/Waiting", "Tournament/Over", "Slots/Unlocked"})
            EXPECT_FALSE(Find(call)) << call;
        EXPECT_FALSE(FindInReach("Victory/Ready"));
    }

    std::map<std::int64_t, std::string> m_asked;  // by the request's number
    std::map<std::string, int> m_claims;          // that were paid today
    std::vector<std::string> m_refusals;
};

TEST_F(Month, BringsSomethingEveryDay) {
    const int length = DaysWanted() ? std::atoi(DaysWanted()) : 10;
    BeginAsSomebodyInTheLastRealm(length / 2);
    const std::set missed{length / 4, length / 2 + 2};
    for (int day = 0; day < length; ++day) {
        SCOPED_TRACE("day " + std::to_string(day));
        if (missed.contains(day)) continue;
        SleepUntil(m_firstDay + days(day), day % 2 == 0);
        LiveThrough(day);
    }
}

}  // namespace
