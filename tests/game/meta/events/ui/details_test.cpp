/*
 * Plays through the details screen of an event in the running front end, with Levers() changing
 * the server's data, clock and answers. The fixture picks a suitable event in Open and keeps it in
 * m_event, which nearly all other helpers use, so Open comes first, then Enter, then battles. Most
 * battles are faked by requests to the server, and their results are revealed when the screen is
 * looked at again. Many tests break off what goes on, by ending the event, calling it off or
 * failing a request, and then check that input is free and nothing is paid twice.
 */
#include "engine/base/work_done.h"
#include "engine/shown/motion/timeline.h"
#include "game/core/messages/application_messages.h"
#include "game/frontend/cards/card_view.h"
#include "game/frontend/cards/unit_tooltip.h"
#include "game/match/flow/game_manager.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/events/model/data/timed_events_provider.h"
#include "game/meta/events/model/event_messages.h"
#include "game/meta/events/model/ladder/battle_ladder_claims.h"
#include "game/meta/events/ui/details/event_details_screen.h"
#include "game/meta/events/ui/ladder/mode_toggler.h"
#include "game/online/matchmaking/matchmaking_manager.h"
#include "game/platform/model/notifications/notification.h"
#include "tests/game/client/frontend/front_end_client.h"
#include "tests/game/client/journeys/card_player.h"
#include "tests/game/client/journeys/event_evening.h"

namespace {

// The details of an event that sells lives and has a comet at its top.
class EventDetails : public FrontEndClient {
protected:
    // Where a test needs the events' page, this has to come before Open or EnterFrontEnd.
    void UnlockThePage() {
        Start();
        UnlockEventsPage();
    }
    void Open() {
        EnterFrontEnd();
        // The lives bought later are paid with this currency.
        GachaManager::Dev_AwardCurrency(CurrencyType::hardCurrency, 500);
        Await("the events", [] { return TimedEventsDataStore::Instance()->HasGoodData(); });
        // The loop does not stop at the first match, so the last fitting event is the one that is
        // kept.
        for (const TimedEventInstancePtr& event : TimedEventsDataStore::Instance()->RunningEvents()) {
            if (!event->BattleLadderProgression->PurchaseLives.empty() && event->HasFinalGachaInLadder())
                m_event = event;
        }
        ASSERT_TRUE(m_event);
        TimedEventsDataStore::Instance()->SetLastViewedEventInstance(m_event->EventInstanceID);
        Look();
    }
    void Look() {
        ScreenManager::Instance()->Show<EventDetailsScreen>(m_event);
        // The screen can be the current one while its transition still runs, so both are awaited
        // before anything is tapped.
        Await("the details", [] { return IsShown() && !ScreenManager::Instance()->IsActiveTransition(); });
        Wait(0.5);
    }
    void Enter() {
        Tap("EventDetailsScreen/Enter");
        // The tap only asks for an entry. Way and the battles need one that has arrived, so this
        // waits until the event holds it.
        Await("the entry", [&] { return m_event->GetHasActiveEntry(); });
    }
    // Battles of which the player comes back to the screen.
    void Fight(int wins, int losses) {
        // The screen is left before the battles end, so their results come in while it is away and
        // Look finds them all at once. EndBattles alone lets them arrive while the screen is open.
        ScreenManager::Instance()->GoBack();
        Wait(1);
        EndBattles(wins, losses);
        Look();
    }
    void EndBattles(int wins, int losses) {
        // All wins are sent before the losses: one win and two losses give win, loss, loss. An
        // entry thus has its wins before it runs out of lives.
        for (int i = 0; i < wins + losses; ++i) {
            GSRequestTracker::Send(TimedEvents_DEV_FakeBattleLadderRequest(m_event->EventInstanceID, i < wins));
            Wait(0.3);
        }
    }
    // Wins the whole ladder without a loss and opens the chests on the way, until the claim of the
    // final comet is pending.
    void ReachTheTop() {
        Fight(m_event->BattleLadderProgression->MaxWins, 0);
        SeeChests("the comet at the top",
                  [] { return BattleLadderClaimProvider::Instance()->PendingFinalGachaClaim(); });
    }
    void SetKillSwitch(bool on) {
        Levers().ChangeData("events", [on](services::Json& events) { events["killSwitch"] = on; });
    }
    void LetItEnd() {
        const auto left = m_event->CloseTimeUTC - ServerTime::UTCTimeNow();
        // Stops half a second before the end, so that the event runs out while the game is
        // watching. With an hour left the clock moves by 3'599'500 milliseconds.
        Levers().MoveClock(std::chrono::duration_cast<std::chrono::milliseconds>(left).count() - 500);
        GSRequestTracker::Send(Player_ValidateLevelRequest());  // any answer tells the time
        Await("the end", [&] { return m_event->CurrentRunningState() == TimedEventInstance::RunningState::Ended; });
    }
    // Opens whatever comes until then. The way past it leads to each new card.
    static void SeeChests(const std::string& until, const std::function<bool()>& hasCome) {
        // Each round taps whichever of the three is in reach and then asks whether the goal has
        // come, so the number and kind of chests need not be known.
        Await(until, [&] {
            for (const char* const way : {"Reveal/Skip", "TapArea", "Summary/Done"}) TapIfInReach(way);
            return hasCome();
        });
    }
    // What may go on when the server ends an event.
    std::vector<std::pair<const char*, std::function<void()>>> Moments() {
        // Each pair is a name for the trace and an action that only begins something. The actions
        // need the details on show and an active entry, since the search starts from the Battle
        // button.
        return {{"nothing", [] {}},
                {"a search", [] { Tap("EventDetailsScreen/Battle"); }},
                {"an animation", [] { Messaging::Dispatch(Messages::OnTimedEventPlayerLivesDeclined); }},
                {"a claim", [this] {
                     // Has to be set before the battle, as it holds for the next claim only. The 3
                     // seconds leave time for the event to end while the claim is under way.
                     Levers().DelayNext("Events_ClaimReward", 3000);
                     Fight(1, 0);
                 }}};
    }
    // Each ladder's second win brings a comet, and not only its last one.
    void PutACometOnTheSecondRung() {
        // The server's file has to be changed before Open fetches the events.
        Levers().ChangeData("events", [](services::Json& file) {
            services::Json events = services::Json::Array();
            for (services::Json event : file.Get("events").Items()) {
                const services::Json before = event.Get("config").Get("progression").Get("battleLadder").Get("rewards");
                services::Json rewards = services::Json::Array();
                // While the new list is built its size is the index of the rung at hand, so size 1
                // means the second. It gets a copy of the last rung's reward: a, b, c, d becomes
                // a, d, c, d, and the length stays the same.
                for (const services::Json& rung : before.Items())
                    rewards.Add(rewards.Size() == 1 ? before.At(before.Size() - 1) : rung);
                // An event without a ladder is copied as it is, since writing here would give it
                // one.
                if (before.IsArray()) event["config"]["progression"]["battleLadder"]["rewards"] = rewards;
                events.Add(std::move(event));
            }
            file["events"] = events;
        });
    }
    // Rungs count from 0. At least one of them must have a reward, as the search has no other end.
    int FirstRewardedRung() const {
        int rung = 0;
        while (m_event->BattleLadderProgression->RewardsOf(rung).empty()) ++rung;
        return rung;
    }
    // Reads the latest entry whether or not it is still active, so results can be checked after an
    // entry has ended. There must have been one, and after a new Enter the call returns that one's
    // progress.
    const BattleLadderEventProgress& Way() const { return *m_event->GetMostRecentEntry()->BattleLadderProgression; }
    static bool IsShown() { return ScreenName() == "EventDetailsScreen"; }
    static std::int64_t Gems() { return Me().GetCurrencyCount(CurrencyType::hardCurrency); }
    static void ExpectInputToBeFree() {
        // Restrictions may last as long as an animation, so they get time to go. The ladder's own
        // flag is checked only after that, when no transition may be left.
        Await(
            "free input", [] { return !PointerInputModule_QM::IsInputRestricted(); }, 20);
        EXPECT_FALSE(BattleLadderModeStateToggler::ScreenTransitionActive());
    }

    // Set by Open. Once the data has been switched off and on it has to be looked up again by its
    // id.
    TimedEventInstancePtr m_event;
};

}  // namespace

TEST_F(EventDetails, ATapOnThePageOpensThem) {
    UnlockThePage();
    EnterFrontEnd();
    Await("the events", [] { return TimedEventsDataStore::Instance()->HasGoodData(); });
    // Any running event will do here, so the choice that Open makes is not needed.
    const TimedEventInstancePtr event = TimedEventsDataStore::Instance()->RunningEvents().front();
    Tap("EventsNavButton");
    Wait(2);
    Tap("EventsScreen/Event_" + event->EventInstanceID);
    Await("the details", [] { return IsShown(); });
    AwaitInReach("EventDetailsScreen/Enter");
    EXPECT_EQ(The<EventDetailsScreen>().LinkedEvent(), event);
}

TEST_F(EventDetails, ACardOfItsDeckExplainsItself) {
    UnlockThePage();
    Open();
    Tap("EventDetailsScreen/Card1");
    Wait(1);
    EXPECT_TRUE(UnitTooltip::Instance()->IsVisible());
}

TEST_F(EventDetails, EachShowsTheCardsThatItIsFoughtWith) {
    UnlockThePage();
    // In the second and third of the events' four weeks, all that run are alike.
    const std::chrono::sys_days firstMonday = std::chrono::year(2026) / 11 / 2;
    // Whole weeks since that Monday, modulo 4, give 0 to 3. After 17 days it is 2, the third week.
    // Moving on by two weeks turns 1 into 3 and 2 into 0, which are the weeks with different kinds
    // of events.
    const auto week = (engine::Clock::UtcNow() - firstMonday) / std::chrono::weeks(1) % 4;
    if (week == 1 || week == 2) Levers().MoveClock(std::chrono::milliseconds(std::chrono::weeks(2)).count());
    Open();
    const auto hasOwnDeck = [](const TimedEventInstancePtr& event) { return event->PresetDeck.has_value(); };
    std::vector<TimedEventInstancePtr> events = TimedEventsDataStore::Instance()->RunningEvents();
    // Brings the events with a deck of their own to the front, so the first and the last are one
    // of each kind. The assertion below makes sure that both kinds are there.
    std::ranges::stable_partition(events, hasOwnDeck);
    ASSERT_TRUE(hasOwnDeck(events.front()) && !hasOwnDeck(events.back()));
    for (const TimedEventInstancePtr& event : {events.front(), events.back()}) {
        m_event = event;
        Look();
        // Without a preset deck the event is fought with the one that the player has equipped.
        const DeckData& deck = event->PresetDeck ? event->PresetDeck->presetDeck : Me().EquippedDeck();
        // Sets are compared, so the order of the cards on the screen does not matter. The general
        // counts as a card too.
        std::set<std::string> expected{deck.GeneralUnitId()}, shown;
        for (const UnitStatsInfoPtr& unit : deck.Units()) expected.insert(unit->unitId);
        for (const auto* card : At("EventDetailsScreen/Deck").GetComponentsBelow<SimpleFrontEndCardView>())
            shown.insert(card->UnitID());
        EXPECT_EQ(shown, expected);
        // Leaves the details by a link, so that the next event's are opened from another page.
        QM::Notification::Instance()->Open("corvane://goto/EventsScreen");
        Await("the events' page", [] { return Shown() == "EventsScreen"; });
        Wait(1);
    }
}

TEST_F(EventDetails, ABattleLeadsBackAndCounts) {
    Open();
    Enter();
    Tap("EventDetailsScreen/Battle");
    const auto match = [] { return GameManager::Instance(); };
    Await(
        "the battle", [&] { return match()->IsInGameplayState() && match()->IntroFinished(); }, 120);
    // This battle is really played and may end either way, so the expectations below are worked
    // out from its winner.
    CardPlayer player;
    while (State() == GameStates::InGame && match()->IsInGameplayState()) player.TakeATurn();
    // A winner of -1 is neither a win nor a loss. Both flags are false then, and the entry must
    // count 0 of each.
    const int winner = match()->WinnerPeerId();
    const bool won = winner == match()->GetLocalPlayer()->PeerId(), lost = !won && winner != -1;
    Tap("Results/Continue");
    Await("the details", [] { return State() == GameStates::FrontEnd && IsShown(); });
    Wait(3);
    EXPECT_EQ(Way().CurrentWins(), won);
    EXPECT_EQ(Way().CurrentLosses(), lost);
    // The first rung is claimed by a win alone. After a loss it has to stay unclaimed.
    EXPECT_EQ(Way().IsClaimed(0), won);
    EXPECT_FALSE(Way().HasPendingWinReveal(0) || Way().HasPendingStrikeReveal(0)) << "it was shown";
    ExpectInputToBeFree();
}

TEST_F(EventDetails, LivesAreLostBoughtAndGivenUp) {
    Open();
    Enter();
    // One win and then the loss of every life: the entry has something to keep, so it offers a
    // further life instead of only a new beginning.
    Fight(1, Way().Lives());
    // Taken after the entry was made, so the difference is the price of the life alone.
    const std::int64_t gems = Gems();
    const int price = m_event->BattleLadderProgression->GetLifePrice(1)->cost;
    Tap("EventDetailsScreen/BuyLife");
    Await("a life", [&] { return Way().ExtraLifeActive(); });
    EXPECT_EQ(Gems(), gems - price);
    AwaitInReach("EventDetailsScreen/Battle");

    // A single loss is enough now, as it takes the life that was just bought.
    Fight(0, 1);
    Tap("EventDetailsScreen/GiveUp");
    Tap("DLG_General/Second");
    Await("the end", [&] { return !m_event->GetHasActiveEntry(); });
    // Giving up must neither cost nor return anything. This is compared before the next Enter,
    // which may have a price of its own.
    EXPECT_EQ(Gems(), gems - price);
    Enter();
    EXPECT_EQ(Way().CurrentWins(), 0);
    ExpectInputToBeFree();
}

TEST_F(EventDetails, TheTopHasACometThatIsOpenedOnce) {
    Open();
    Enter();
    ReachTheTop();
    // While the final comet waits, the way back must be out of reach, so the player cannot leave
    // it behind.
    EXPECT_FALSE(FindInReach("EventDetailsScreen/Back")) << "only the comet answers";
    Tap("EventDetailsScreen/OpenComet");
    Await("the comet", [] { return Shown() == "CometScreen"; });
    SeeChests("the details", [] { return IsShown(); });
    Tap("EventDetailsScreen/StartAgain");
    Await("the end", [&] { return !m_event->GetHasActiveEntry(); });
    AwaitInReach("EventDetailsScreen/Enter");
    // The entry has ended but can still be read, and it must hold exactly one claimed reward for
    // each win.
    EXPECT_EQ(static_cast<int>(Way().ClaimedRewards().size()), Way().MaxWins());
    ExpectInputToBeFree();
}

TEST_F(EventDetails, QuickTapsOnStartAgainOnlyEndTheEntry) {
    Open();
    Enter();
    // Losing every life without a win leads to the look that offers BeginAnew and no life to buy.
    Fight(0, Way().Lives());
    const std::int64_t gems = Gems();
    // The spot is worked out once and tapped four times, so the later taps hit whatever has taken
    // the button's place. They must not enter the event again or spend gems.
    TapQuickly(MiddleOf(AwaitInReach("EventDetailsScreen/BeginAnew")), 4, 0.3);
    Wait(2);
    EXPECT_FALSE(m_event->GetHasActiveEntry());
    EXPECT_EQ(Gems(), gems);
    AwaitInReach("EventDetailsScreen/Enter");
}

// Whatever goes on when the events are switched off, the player stands on another page, and it answers.
TEST_F(EventDetails, TheKillSwitchLeadsOutAtAnyMoment) {
    Open();
    Enter();
    for (const auto& [name, begin] : Moments()) {
        SCOPED_TRACE(name);
        begin();
        SetKillSwitch(true);
        Await("the way out", [] { return !IsShown(); });
        Wait(5);
        ExpectInputToBeFree();
        // A search that was running must have been cancelled and not just hidden with the screen.
        EXPECT_EQ(MatchmakingManager::Instance()->State(), MatchmakingState::Idle);
        SetKillSwitch(false);
        Await("the events", [] { return TimedEventsDataStore::Instance()->HasGoodData(); });
        // The data was dropped and fetched again, so the event is taken from the store anew before
        // it is opened.
        m_event = TimedEventsDataStore::Instance()->GetEventInstanceFromId(m_event->EventInstanceID);
        Look();
        EXPECT_TRUE(IsShown()) << "nothing is left that would close it again";
    }
}

// It stays on show, as it holds what the player has reached.
TEST_F(EventDetails, OneThatIsCalledOffLeavesNothingGoingOn) {
    Open();
    Enter();
    // Takes the ids of the events to call off, and an empty list lets them run again. It waits
    // until the client knows, so the following checks do not look at the old state.
    const auto callOff = [&](const services::Json& runs) {
        const bool isRunning = runs.Size() == 0;
        Levers().ChangeData("events", [&](services::Json& events) { events["calledOff"] = runs; });
        Await("the news", [&] {
            return isRunning == (m_event->CurrentRunningState() == TimedEventInstance::RunningState::Running);
        });
    };
    for (const auto& [name, begin] : Moments()) {
        SCOPED_TRACE(name);
        begin();
        callOff(services::Json::Array({m_event->EventInstanceID}));
        Wait(5);
        TapIfInReach("DLG_General/First");  // the server refuses the search
        ExpectInputToBeFree();
        EXPECT_EQ(MatchmakingManager::Instance()->State(), MatchmakingState::Idle);
        EXPECT_TRUE(IsShown());
        EXPECT_FALSE(Find("EventDetailsScreen/Battle"));
        callOff(services::Json::Array());
        // The event runs again with its entry intact, so the next moment begins from the same
        // look.
        AwaitInReach("EventDetailsScreen/Battle");
    }
}

// Whatever goes on when its time is up, the player sees how far he came.
TEST_F(EventDetails, OneWhoseTimeIsUpLeavesNothingGoingOn) {
    for (const auto& [name, begin] : Moments()) {
        SCOPED_TRACE(name);
        // The clock is not set back, so the event of the last round stays over. Open then looks
        // for another one that runs.
        Open();
        Enter();
        begin();
        LetItEnd();
        Wait(5);
        Step(std::string("ended during ") + name);
        ExpectInputToBeFree();
        EXPECT_EQ(MatchmakingManager::Instance()->State(), MatchmakingState::Idle);
        EXPECT_TRUE(IsShown());
        EXPECT_TRUE(Find("EventDetailsScreen/IsOver"));
        EXPECT_FALSE(Find("EventDetailsScreen/Battle"));
        GoHome();
    }
}

TEST_F(EventDetails, EveryLookSaysAtOnceThatTheEventIsOver) {
    // Each button stands for one look of the screen, together with the steps from a fresh Open to
    // reach it: no entry, an active one, out of lives without a win, out of lives with one, and
    // the top with its comet opened.
    const struct {
        const char* button;
        std::function<void()> reach;
    } looks[] = {{"Enter", [] {}},
                 {"Battle", [&] { Enter(); }},
                 {"BeginAnew",
                  [&] {
                      Enter();
                      Fight(0, Way().Lives());
                  }},
                 {"BuyLife",
                  [&] {
                      Enter();
                      Fight(1, Way().Lives());
                  }},
                 {"StartAgain", [&] {
                      Enter();
                      ReachTheTop();
                      Tap("EventDetailsScreen/OpenComet");
                      Await("the comet", [] { return Shown() == "CometScreen"; });
                      SeeChests("the details", [] { return IsShown(); });
                  }}};
    for (const auto& look : looks) {
        SCOPED_TRACE(look.button);
        Open();
        look.reach();
        AwaitInReach(std::string("EventDetailsScreen/") + look.button);
        // The offer has to be there before the end, or its absence afterwards would prove nothing.
        EXPECT_TRUE(Find("EventDetailsScreen/Buy"));
        LetItEnd();
        // Kept short on purpose of the check: the look has to change at once and not after some
        // later refresh.
        Wait(0.2);
        Step(std::string("over in place of ") + look.button);
        EXPECT_TRUE(Find("EventDetailsScreen/IsOver"));
        EXPECT_FALSE(Find("EventDetailsScreen/Buy")) << "the store sells its goods no more";
        // All five buttons have to be gone, the one that was just in reach as well as those of the
        // other looks.
        for (const auto& other : looks) EXPECT_FALSE(Find(std::string("EventDetailsScreen/") + other.button));
        EXPECT_FALSE(Find("EventDetailsScreen/HasWon") || Find("EventDetailsScreen/HasLost"));
        GoHome();
    }
}

TEST_F(EventDetails, AFailedFetchHidesNoEntry) {
    Open();
    Enter();
    AwaitInReach("EventDetailsScreen/Battle");
    // The failure is set up first, as it applies to the next fetch, which the following line
    // starts.
    Levers().FailNext("Events_GetEventsData", "busy");
    TimedEventsProvider::Instance()->SoftRefreshTimedEventsData();
    Await("the failure", [] { return !TimedEventsDataStore::Instance()->HasGoodData(); });
    EndBattles(0, 1);
    // If good data had come back by now, the checks below would no longer be about a failed fetch.
    ASSERT_FALSE(TimedEventsDataStore::Instance()->HasGoodData());
    EXPECT_FALSE(Find("EventDetailsScreen/Enter"));
    AwaitInReach("EventDetailsScreen/Battle");
    // Enter is looked for before and after waiting for Battle, so a screen that takes the player
    // for not entered is caught in either state.
    EXPECT_FALSE(Find("EventDetailsScreen/Enter"));
    EXPECT_FALSE(Way().HasPendingStrikeReveal(0)) << "its heart is struck";
}

TEST_F(EventDetails, AResultThatComesLateIsClaimedAndShown) {
    Open();
    Enter();
    AwaitInReach("EventDetailsScreen/Battle");
    const int rung = FirstRewardedRung();
    const std::string pip = "Ladder_pip_" + std::to_string(rung);
    // EndBattles is used without leaving the screen, so the results reach a ladder that is already
    // on show.
    EndBattles(0, 1);
    Await("a struck heart", [&] { return !Way().HasPendingStrikeReveal(0) && Way().CurrentLosses() == 1; });
    // Rungs count from 0, so rung 2 takes three wins.
    EndBattles(rung + 1, 0);
    Await("the reward goes", [&] {
        // The player of the animation may not exist yet when this is first asked, hence the check
        // for null.
        const auto* const reward = At(pip + "/List").GetComponentBelow<engine::TimelinePlayer>();
        return reward && reward->IsPlaying();
    });
    Await("the tick", [&] { return Find(pip + "/Claimed") != nullptr; });
    EXPECT_TRUE(Way().IsClaimed(rung));
    AwaitInReach("EventDetailsScreen/Battle");
}

TEST_F(EventDetails, WhoMayNotGiveUpSeesHowFarHeCame) {
    Open();
    Enter();
    Fight(1, Way().Lives());
    // Held by reference until the end of the test, so the screen has to stay open all the while.
    const auto& next = *At("Ladder_pip_" + std::to_string(FirstRewardedRung())).GetComponent<BattleLadderPip>();
    AwaitInReach("EventDetailsScreen/GiveUp");
    ASSERT_TRUE(next.HasAnyProgress());
    Levers().FailNext("Events_UpdateEntryState", "busy");
    Tap("EventDetailsScreen/GiveUp");
    Tap("DLG_General/Second");
    // The ladder is cleared as soon as the player gives up, before the server has agreed. When the
    // request fails, the progress has to come back, and with it the offer of a life.
    Await("an empty ladder", [&] { return !next.HasAnyProgress(); });
    Await("the entry as it stands", [&] { return next.HasAnyProgress(); });
    AwaitInReach("EventDetailsScreen/BuyLife");
}

TEST_F(EventDetails, ACometOnTheWayUpIsOpenedInAnyLook) {
    Start();
    // Goes between Start, which comes first, and Open, which fetches the changed events.
    PutACometOnTheSecondRung();
    Open();
    for (const bool isOutOfLives : {false, true}) {
        Enter();
        // Two wins reach the second rung. The second round also loses every life, so the comet
        // waits in the look of an entry that is out of lives.
        Fight(2, isOutOfLives ? Way().Lives() : 0);
        AwaitInReach("EventDetailsScreen/OpenComet");
        Step(isOutOfLives ? "a comet out of lives" : "a comet on the way up");
        // The comet goes before everything else, so neither a battle nor a life is offered until
        // it is opened.
        EXPECT_FALSE(Find("EventDetailsScreen/Battle") || Find("EventDetailsScreen/BuyLife"));
        Tap("EventDetailsScreen/OpenComet");
        Await("the comet", [] { return Shown() == "CometScreen"; });
        SeeChests("the details", [] { return IsShown(); });
        AwaitInReach(isOutOfLives ? "EventDetailsScreen/BuyLife" : "EventDetailsScreen/Battle");
        ExpectInputToBeFree();
        if (isOutOfLives) continue;
        // Only the first round has to end its entry, so that the second can enter anew. Losing all
        // lives brings up the button to give up.
        Fight(0, Way().Lives());
        Tap("EventDetailsScreen/GiveUp");
        Tap("DLG_General/Second");
        Await("the end", [&] { return !m_event->GetHasActiveEntry(); });
    }
}

TEST_F(EventDetails, ABattleThatWasSleptThroughCostsALifeAtOnce) {
    Open();
    Enter();
    Tap("EventDetailsScreen/Battle");
    Await(
        "the battle", [] { return GameManager::Instance()->IsInGameplayState(); }, 120);
    // Reports that the application has its focus back after 60 seconds, so nothing has to be
    // waited for.
    Messaging::Dispatch(Messages::OnApplicationFocusChangedWithTime, true, 60.0f);
    Await("the details", [] {
        GoOn();
        return State() == GameStates::FrontEnd && IsShown();
    });
    Await("the loss", [&] { return Way().CurrentLosses() == 1; });
    AwaitInReach("EventDetailsScreen/Battle");
}

TEST_F(EventDetails, OneWhoseTimeIsUpDuringAnOpeningLeavesItsContents) {
    Open();
    Enter();
    ReachTheTop();
    Tap("EventDetailsScreen/OpenComet");
    Await("the comet", [] { return Shown() == "CometScreen"; });
    // The event ends while the comet is open on its own screen, so the details learn of it only on
    // the way back.
    LetItEnd();
    SeeChests("the details", [] { return IsShown(); });
    Wait(1.5);
    Step("ended during an opening");
    ExpectInputToBeFree();
    // The comet must have been used up by the opening, or it would be offered again for an event
    // that is over.
    EXPECT_FALSE(BattleLadderClaimProvider::Instance()->PendingFinalGachaClaim());
    GoHome();
}

TEST_F(EventDetails, OneThatIsCalledOffDuringAnOpeningLeavesItsContents) {
    Open();
    Enter();
    ReachTheTop();
    Tap("EventDetailsScreen/OpenComet");
    Await("the comet", [] { return Shown() == "CometScreen"; });
    Levers().ChangeData("events", [&](services::Json& events) {
        events["calledOff"] = services::Json::Array({m_event->EventInstanceID});
    });
    // Waits for any state but running, since being called off is not the same as reaching the
    // closing time.
    Await("the news", [&] { return m_event->CurrentRunningState() != TimedEventInstance::RunningState::Running; });
    SeeChests("the details", [] { return IsShown(); });
    Wait(1.5);
    ExpectInputToBeFree();
    EXPECT_FALSE(BattleLadderClaimProvider::Instance()->PendingFinalGachaClaim());
    GoHome();
}

TEST_F(EventDetails, TheKillSwitchDuringAnOpeningLeavesItsContents) {
    Open();
    Enter();
    ReachTheTop();
    Tap("EventDetailsScreen/OpenComet");
    Await("the comet", [] { return Shown() == "CometScreen"; });
    SetKillSwitch(true);
    // The details are closed to the player now, so the opening has to lead to some other page.
    SeeChests("another page", [] { return Shown() != "CometScreen" && !IsShown(); });
    ExpectInputToBeFree();
    EXPECT_FALSE(BattleLadderClaimProvider::Instance()->PendingFinalGachaClaim());
    GoHome();
}

// The player presses each button until it has done what it says.
TEST_F(EventDetails, WhatIsLostOnTheWayIsPaidOnce) {
    Open();
    // Taps again in every round and confirms the dialog if one comes up, so a lost request is
    // repeated just as an impatient player would do it.
    const auto pressUntil = [](const std::string& button, const std::function<bool()>& hasCome) {
        Await(button, [&] {
            TapIfInReach("EventDetailsScreen/" + button);
            TapIfInReach("DLG_General/Second");
            return hasCome();
        });
    };
    const std::int64_t gems = Gems();
    for (const bool isOfTheRequest : {true, false}) {
        SCOPED_TRACE(isOfTheRequest ? "requests" : "answers");
        // Each of the four loses one message in each round. The claim has no button, so the game
        // must repeat it by itself, which the check of the first rung shows. A lost answer is the
        // harder case, as the server has already acted when the button is pressed again.
        for (const char* const key :
             {"Events_EnrollPlayer", "Events_ClaimReward", "Events_PurchaseLife", "Events_UpdateEntryState"})
            isOfTheRequest ? Levers().LoseNextRequest(key) : Levers().LoseNextAnswer(key);
        pressUntil("Enter", [&] { return m_event->GetHasActiveEntry(); });
        Fight(1, Way().Lives());
        pressUntil("BuyLife", [&] { return Way().ExtraLifeActive(); });
        EXPECT_TRUE(Way().IsClaimed(0));
        Fight(0, 1);
        pressUntil("GiveUp", [&] { return !m_event->GetHasActiveEntry(); });
        ExpectInputToBeFree();
    }
    const int life = m_event->BattleLadderProgression->GetLifePrice(1)->cost;
    // The first entry is free and the second is not. A cost that is no currency counts as 0.
    const std::int64_t secondEntry = m_event->EntryConfig.EntryCosts.front()->CurrencyAmount().value_or(0);
    // Each round buys one life. If a life cost 10 and the second entry 20, exactly 40 gems would
    // be gone, however often the buttons were pressed.
    EXPECT_EQ(Gems(), gems - 2 * life - secondEntry);
    EXPECT_EQ(m_event->GetPreviousEntryCount(), 2);
}

TEST_F(EventDetails, ARungTellsHowManyWinsItTakes) {
    Open();
    Enter();
    Fight(1, 0);
    // The index of the last rung is also the number of wins still to come, as one is won already:
    // with 5 wins at the top, rung 4 lacks 4.
    const int rung = Way().MaxWins() - 1;
    Tap("Ladder_pip_" + std::to_string(rung) + "/Press");
    PressEscape();  // what it explains first
    const std::string message = "Ladder_pip_" + std::to_string(rung) + "/Message";
    Await("the toast", [&] { return Find(message) != nullptr; });
    EXPECT_EQ(TextAt(message), QM::Text::GetFormatted("STR_EVENTS_TOOLTIP_PIP_WINSLEFT", rung));

    // Opening another screen and returning builds the look again, and no rung may show its message
    // just because of that.
    Show("OptionsMenuScreen");
    ScreenManager::Instance()->GoBack();
    Await("the details", [] { return IsShown() && !ScreenManager::Instance()->IsActiveTransition(); });
    Wait(0.5);
    for (int i = 0; i <= rung; ++i)
        EXPECT_FALSE(Find("Ladder_pip_" + std::to_string(i) + "/Message")) << i << " tells it without a tap";
}

TEST_F(EventDetails, AnEventThatIsOverPaysWhatWasReached) {
    UnlockThePage();
    Open();
    Enter();
    GoHome();
    // The battles end while the player is at home, so their rewards are still unclaimed when the
    // event closes.
    EndBattles(2, 1);
    Tap("EventsNavButton");
    const auto left = m_event->CloseTimeUTC - ServerTime::UTCTimeNow();
    // Goes one second past the end, unlike LetItEnd, so the page has to find an event that is
    // already over.
    Levers().MoveClock(std::chrono::duration_cast<std::chrono::milliseconds>(left).count() + 1000);
    const std::string panel = "EventsScreen/Event_" + m_event->EventInstanceID;
    Await("the end", [&] {
        const engine::SceneObject* const shown = Find(panel);
        // The panel has changed over when it shows the wins and no longer the mark of an entry.
        return shown && shown->FindChild("Wins") && !shown->FindChild("Entered");
    });
    Tap(panel);
    Await("the result", [] { return IsShown(); });
    // Nothing is tapped here: opening the result claims the rewards of both wins and closes the
    // entry.
    Await("the rewards", [&] { return !m_event->GetHasActiveEntry(); });
    EXPECT_TRUE(Way().IsClaimed(0) && Way().IsClaimed(1));
    ExpectInputToBeFree();
    EXPECT_TRUE(FindInReach("EventDetailsScreen/Rules"));
    EXPECT_FALSE(Find("EventDetailsScreen/Battle") || Find("EventDetailsScreen/Enter"));
    EXPECT_TRUE(Find("EventDetailsScreen/IsOver"));
    GoHome();
    EXPECT_FALSE(Find(panel));
}

TEST_F(EventDetails, AtRestWriteTheirCountdownAlone) {
    // Counts the frames out of 90 in which any work was recorded. A busy frame adds 1, however
    // much was done in it.
    const auto busyFrames = [] {
        int busy = 0;
        for (int frame = 0; frame < 90; ++frame) {
            const engine::WorkDone before = engine::WorkDone::SoFar();
            Frame();
            busy += engine::WorkDone::Since(before) != engine::WorkDone{};
        }
        return busy;
    };
    // Leaves room for a countdown that is written once a second, while anything that is redrawn in
    // every frame would come to 90.
    constexpr int c_mostSeconds = 4;
    UnlockThePage();
    Open();
    Enter();
    // What moves when the screen opens has to come to rest before the frames are counted.
    Wait(3);
    EXPECT_LE(busyFrames(), c_mostSeconds) << "the details";
    GoHome();
    Tap("EventsNavButton");
    Wait(6);
    EXPECT_LE(busyFrames(), c_mostSeconds) << "the page";
}
