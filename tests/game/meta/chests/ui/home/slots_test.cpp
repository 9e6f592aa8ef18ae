#include <algorithm>
#include <chrono>
#include <string>
#include <variant>

#include "engine/base/work_done.h"
#include "engine/shown/models/particle_system.h"
#include "game/core/services/season_pass.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/chests/opening/chest_messages.h"
#include "game/meta/chests/ui/home/comet_details_panel.h"
#include "game/meta/chests/ui/home/slot_texts.h"
#include "game/meta/store/model/purchases/purchase_provider.h"
#include "game/meta/store/ui/tiles/free_comet.h"
#include "game/online/requests/server_time.h"
#include "game/player/model/cards/inventory_provider.h"
#include "game/player/model/player_messages.h"
#include "game/player/model/player_requests.h"
#include "game/ui/input/buttons/button.h"
#include "game/widgets/currency/timers/subtraction_effect.h"
#include "tests/game/client/frontend/front_end_client.h"
#include "tests/game/client/frontend/watched_adverts.h"

namespace {

using std::chrono::hours;
using std::chrono::minutes;
using std::chrono::seconds;

// Home's comets and what opens from them, tapped by a finger.
class HomeComets : public FrontEndClient {
protected:
    struct Vip : HandedIn<SeasonPass> {
        bool IsLocalPlayerVipOfCurrentSeason() const override { return true; }
    };

    void SetUp() override { EnterFrontEnd(); }

    // --- Those that the server knows
    static void Win(int comets) {
        for (int slot = 0; slot < comets; ++slot) {
            GachaManager::Dev_AwardNextMatchWinBox();
            Await("a comet", [&] { return Slot(slot) != nullptr; });
        }
        LetThemLand();
    }
    int TimesAsked(const std::string& request) {
        return static_cast<int>(
            std::ranges::count(Levers().RequestsSeen(), request, &server::Levers::SeenRequest::key));
    }

    // --- Those that only the client holds
    static MatchWinGachaBox Stored(const std::string& kind) {
        MatchWinGachaBox chest;
        chest.gachaBoxType = kind;
        return chest;
    }
    static MatchWinGachaBox ReadyIn(const std::string& kind, seconds left) {
        MatchWinGachaBox chest = Stored(kind);
        chest.isUnlocking = true;
        chest.unlockStartTime =
            ServerTime::UnixMillisecondsNow() + 1000 * (left - chest.Definition()->UnlockDurationTimeSpan()).count();
        return chest;
    }
    static void Hold(MatchWinGachaSlots chests) {
        Me().UpdateInventoryWithMatchWinBoxes(chests);
        LetThemLand();
    }

    static void LetThemLand() {
        Messaging::Dispatch(Messages::OnMatchWinGachaBoxesChanged, true);
        Wait(1.5);
    }
    static const MatchWinGachaBox* Slot(int slot) { return Me().Inventory()->GetCometForMatchWinSlot(slot); }
    static std::string PathOf(int slot) { return "Slot[" + std::to_string(slot) + "]"; }
    static bool Shows(int slot, const std::string& part) { return Find(PathOf(slot) + "/" + part) != nullptr; }
    static void AwaitOpening() {
        Await("the opening", [] { return Shown() == "CometScreen"; });
    }
    static bool AreDetailsOpen() { return Find("Details/Heading") != nullptr; }
};

struct FreeHaste : HomeComets {
    void SetUp() override {
        Start();
        Levers().ChangeData("properties",
                            [](services::Json& all) { all["GachaSettings"]["rushCostPerTimeBucket"] = 0; });
        HomeComets::SetUp();
    }
};

TEST_F(HomeComets, AreStartedHurriedAndOpened) {
    Win(2);
    const std::int64_t gems = Me().GetCurrencyCount(CurrencyType::hardCurrency);
    Tap(PathOf(0));
    EXPECT_TRUE(Find("Details/Start") && !Find("Details/OpenNow"));
    Wait(0.5);
    Step("comet_details");
    Tap("Details/Start");
    Await("the start", [] { return Slot(0)->isUnlocking; });
    Wait(1);
    EXPECT_FALSE(AreDetailsOpen());
    EXPECT_TRUE(Shows(0, "Unlocking") && Shows(1, "Stored"));
    EXPECT_EQ(TextAt(PathOf(0) + "/Price"), "12");

    Tap(PathOf(1));
    EXPECT_TRUE(Find("Details/OpenNow") && !Find("Details/Start")) << "another one unlocks";
    Tap("Details/OpenNow");
    AwaitOpening();
    EXPECT_FALSE(Slot(1));
    EXPECT_EQ(Me().GetCurrencyCount(CurrencyType::hardCurrency), gems - 12);
    EXPECT_EQ(TimesAsked("Gacha_RushMatchWinBox"), 1);
    EXPECT_EQ(TimesAsked("Gacha_ClaimBoxContents"), 1);
}

TEST_F(HomeComets, OneAloneCallsWithoutAGap) {
    Win(1);
    Await("its light", [] { return Find("Slot[0]/Calling") != nullptr; });
    for (int frame = 0; frame < 300; ++frame) {
        Frame();
        EXPECT_TRUE(Find("Slot[0]/Calling")) << "after " << frame << " frames";
    }
}

TEST_F(HomeComets, NobodyPaysByAButtonThatSaysStart) {
    Hold({Stored("MatchWinGold"), Stored("MatchWinGold"), {}, {}});
    Tap(PathOf(1));
    EXPECT_TRUE(Find("Details/Start"));
    Me().UpdateInventoryWithMatchWinBoxes(
        MatchWinGachaSlots{ReadyIn("MatchWinGold", hours(1)), Stored("MatchWinGold"), {}, {}});
    Tap("Details/Start");
    EXPECT_TRUE(Find("Details/OpenNow") && !Find("Details/Start")) << "which names the price";
    EXPECT_EQ(TimesAsked("Gacha_RushMatchWinBox"), 0);
}

TEST_F(HomeComets, DetailsLeadToThePassThatQueuesThem) {
    Win(1);
    Tap(PathOf(0));
    Tap("Details/GoToVip");
    Await("the pass", [] { return Shown() == "VictoryRewardProgressionScreen"; });
}

// What no panel of ours writes or does yet.
TEST_F(HomeComets, DetailsKnowTheWholeWaitAndCanBeMoved) {
    MatchWinGachaBox shortened = Stored("MatchWinSilver");
    shortened.advertsWatched = 1;
    Hold({shortened, {}, {}, {}});
    Tap(PathOf(0));
    auto& details = The<CometDetailsPanel>();
    EXPECT_EQ(std::get<std::string>(details.Type().FindMember("CometFullDuration")->read(details)), "3h 0m 0s");
    details.SetPanelPosition({30, 40});
    EXPECT_EQ(details.GetComponent<engine::RectTransform>()->AnchoredPosition(), engine::Vec2(30, 40));
}

TEST_F(HomeComets, OpenByATapOnceTheirTimeHasRunOut) {
    Win(1);
    Tap(PathOf(0));
    Tap("Details/Start");
    Await("the start", [] { return Slot(0)->isUnlocking; });
    GachaManager::Dev_SpeedUpComets();
    Await("the end", [] { return Slot(0)->IsUnlockCompleted(); });
    Wait(0.5);
    EXPECT_TRUE(Shows(0, "Unlocked"));
    Tap(PathOf(0));
    AwaitOpening();
    EXPECT_FALSE(Slot(0) || AreDetailsOpen());
}

TEST_F(HomeComets, DetailsCloseByASecondTapByOneBesideThemAndByGoingBack) {
    Hold({Stored("MatchWinBronze"), Stored("MatchWinGold"), {}, {}});
    Tap(PathOf(0));
    Tap(PathOf(1));
    Wait(0.5);
    ASSERT_TRUE(AreDetailsOpen()) << "the tap on another comet only changes what they show";
    EXPECT_TRUE(Find("Details/Arrow2") && !Find("Details/Arrow1"));
    Tap(PathOf(1));
    Wait(0.5);
    EXPECT_FALSE(AreDetailsOpen());

    const engine::Vec2 beside = MiddleOf(At("Matchmaking")) + engine::Vec2{0, 300};
    for (const float slip : {0.0f, 30.0f}) {  // of the finger
        Tap(PathOf(0));
        Wait(0.5);
        Finger(engine::TouchPhase::Began, beside);
        Finger(engine::TouchPhase::Ended, beside + engine::Vec2{0, slip});
        Wait(0.5);
        EXPECT_FALSE(AreDetailsOpen()) << slip;
    }

    Tap(PathOf(0));
    Wait(0.5);
    PressEscape();
    EXPECT_FALSE(AreDetailsOpen());
    EXPECT_EQ(Dialog(), "") << "the next one asks whether to leave the game";

    Tap(PathOf(0));
    Wait(0.5);
    Tap("DeckNavButton");
    Wait(1.5);
    EXPECT_EQ(Shown(), "DeckScreen");
    Tap("HomeNavButton");
    Wait(1.5);
    EXPECT_FALSE(AreDetailsOpen());
}

TEST_F(HomeComets, ADoubleClickOpensOrClosesTheirDetailsOnce) {
    Hold({Stored("MatchWinBronze"), {}, {}, {}});
    for (const bool opens : {true, false, true}) {
        TapQuickly(MiddleOf(At(PathOf(0))), 2, 0.2);
        Wait(1);
        EXPECT_EQ(AreDetailsOpen(), opens);
    }
}

TEST_F(HomeComets, WhoCannotPayIsShownWhereToGetGems) {
    Hold({Stored("MatchWinGold"), ReadyIn("MatchWinGold", hours(8)), {}, {}});
    Tap(PathOf(0));
    Tap("Details/OpenNow");
    Wait(0.5);
    EXPECT_EQ(Dialog(), "DLG_MiniStore");
    EXPECT_EQ(TimesAsked("Gacha_RushMatchWinBox"), 0);
}

TEST_F(HomeComets, NewOnesStayHiddenUntilTheirMomentAndLandOnce) {
    MatchWinGachaBox fresh = Stored("MatchWinSilver");
    fresh.isNew = fresh.isFromMatchRewards = true;
    Me().Inventory()->matchWinGachaBoxList = {fresh, {}, {}, {}};
    Messaging::Dispatch(Messages::OnMatchWinGachaBoxesChanged, false);
    Wait(0.5);
    EXPECT_TRUE(Shows(0, "Crater"));

    Messaging::Dispatch(Messages::OnMatchWinGachaBoxesChanged, true);
    Wait(0.1);
    const engine::Vec2 battleButton = MiddleOf(At("Matchmaking")), slot = MiddleOf(At(PathOf(0)));
    EXPECT_LT(MiddleOf(At("Flying")).x, (battleButton.x + slot.x) / 2) << "it comes from the battle button";
    EXPECT_TRUE(At(PathOf(0) + "/Dust").GetComponent<engine::ParticleSystem>()->IsPlaying());
    Wait(1.5);
    EXPECT_NEAR(MiddleOf(At("Flying")).x, MiddleOf(At("Seat")).x, 1);
    EXPECT_FALSE(Slot(0)->isNew);
    EXPECT_EQ(TimesAsked("Gacha_MarkNewMatchWinBoxSeen"), 1);
}

TEST_F(HomeComets, TheEndOfACountdownStartsTheQueueOnce) {
    const Vip vip;
    MatchWinGachaBox next = Stored("MatchWinSilver"), last = Stored("MatchWinGold");
    next.isQueued = last.isQueued = true;
    Hold({ReadyIn("MatchWinBronze", seconds(4)), next, last, {}});
    EXPECT_EQ(TextAt(PathOf(1) + "/StoredLabel"), "QUEUED\n3h");
    EXPECT_TRUE(Shows(0, "Unlocking"));
    Wait(4);
    EXPECT_EQ(TimesAsked("Gacha_ProcessQueuedMatchWinBox"), 1);
    EXPECT_FALSE(Slot(0)) << "the server's slots hold";
}

TEST_F(HomeComets, TheNextOneBeginsAlsoWhenTheCountdownEndsBehindAnotherScreen) {
    GachaManager::Dev_AwardCurrency(CurrencyType::hardCurrency, 300);
    Await("gems", [] { return Me().GetCurrencyCount(CurrencyType::hardCurrency) >= 300; });
    PurchaseProvider::Instance()->StartPurchase("vipPass", nullptr);
    Await("the pass", [] { return SeasonPass::IsVip() && Dialog() == "DLG_PurchaseSuccess_VipPass"; });
    PressEscape();
    Win(2);
    Tap(PathOf(0));
    Tap("Details/Start");
    Await("the start", [] { return Slot(0)->isUnlocking; });
    Wait(1);
    Tap(PathOf(1));
    Tap("Details/Enqueue");
    Await("the queue", [] { return Slot(1)->isQueued; });

    Show("VictoryRewardProgressionScreen");
    Levers().MoveClock(std::chrono::milliseconds(Slot(0)->GetTimeRemaining() + minutes(1)).count());
    GSRequestTracker::Send(Player_ValidateLevelRequest());  // any answer tells the time
    Await("the end", [] { return Slot(0)->IsUnlockCompleted(); });
    Wait(1);
    ScreenManager::Instance()->GoBack();
    Await("the next", [] { return Slot(1)->IsActivelyUnlocking(); });
    bool isFetched = false;
    PlayerInventoryProvider::FetchAgain([&] { isFetched = true; });
    Await("what the server holds", [&] { return isFetched; });
    EXPECT_TRUE(Slot(1)->IsActivelyUnlocking());
}

TEST_F(FreeHaste, OpensAComet) {
    Win(1);
    Tap(PathOf(0));
    Tap("Details/Start");
    Await("the start", [] { return Slot(0)->isUnlocking; });
    Wait(1);
    const std::int64_t gems = Me().GetCurrencyCount(CurrencyType::hardCurrency);
    Tap(PathOf(0));
    Tap("Details/OpenNow");
    AwaitOpening();
    EXPECT_EQ(Me().GetCurrencyCount(CurrencyType::hardCurrency), gems);
}

TEST_F(HomeComets, AnAdvertShortensTheWaitAfterTheDetailsHaveClosed) {
    Win(1);
    Tap(PathOf(0));
    Tap("Details/Start");
    Await("the start", [] { return Slot(0)->isUnlocking; });
    Wait(1);
    ASSERT_FALSE(AreDetailsOpen());
    Levers().MoveClock(std::chrono::milliseconds(minutes(30)).count());
    PlayerInventoryProvider::FetchAgain();
    Await("half an hour later", [] { return Slot(0)->GetTimeRemaining() <= minutes(30); });
    Wait(0.5);
    const auto left = Slot(0)->GetTimeRemaining();

    WatchedAdverts::OfferAt("cometTimer");
    Messaging::Dispatch(Messages::OnCometUnlockRegular, 0);
    UIDialogManager::Instance()->NextDialog();  // the offer has no panel yet
    UIDialogManager::Instance()->CompleteCurrentDialog("yes");
    Await("the shorter time", [] { return Slot(0)->advertsWatched == 1; });
    EXPECT_LE(Slot(0)->GetTimeRemaining(), left - minutes(15));
    const std::string takenOff = PathOf(0) + "/TakenOff";
    Await("the figure", [&] { return Find(takenOff + "/Difference") != nullptr; });
    Wait(0.4);
    Step("comet_hurried");
    EXPECT_EQ(TextAt(takenOff + "/Difference"), "-0h 15m") << "as much as the countdown fell";
    Wait(1.5);
    EXPECT_FALSE(Find(takenOff + "/Difference"));
    auto& effect = *At(takenOff).GetComponent<FrontEndTimerSubtractionEffect>();
    effect.PlayTimeDifferenceEffect(1.5f);
    EXPECT_FALSE(Find(takenOff + "/Difference")) << "no share of anything";
    effect.PlayTimeDifferenceEffect(1.0f);
    EXPECT_EQ(TextAt(takenOff + "/Difference"), "-0h 14m") << "all that is left";
    EXPECT_EQ(TimesAsked("Advert_MatchWinBoxHasAsked"), 1);
}

TEST_F(HomeComets, AVipQueuesFromTheDetails) {
    const Vip vip;
    Hold({ReadyIn("MatchWinBronze", hours(1)), Stored("MatchWinSilver"), {}, {}});
    Tap(PathOf(1));
    Wait(0.5);
    EXPECT_TRUE(At("Details/Enqueue").GetComponent<UIButton_Cor>()->Interactable());
    Step("comet_queue");
    Tap("Details/Enqueue");
    Wait(0.5);
    EXPECT_EQ(TimesAsked("Gacha_StartMatchWinBoxUnlock"), 1);
}

TEST_F(HomeComets, AtRestOnlyTheirCountdownsAreWritten) {
    const auto workInThreeSeconds = [] {
        Wait(7);  // the camp has settled
        const engine::WorkDone before = engine::WorkDone::SoFar();
        Wait(3);
        return engine::WorkDone::Since(before);
    };
    constexpr int c_seconds = 4;  // that may begin meanwhile
    Hold({Stored("MatchWinGold"), Stored("MatchWinSilver"), Stored("MatchWinBronze"), Stored("MatchWinBronze")});
    const engine::WorkDone stored = workInThreeSeconds();
    EXPECT_LE(stored.textsSet, c_seconds) << stored << ": the free comet's";
    EXPECT_LE(stored.meshes, c_seconds + 4) << stored << ": and the light that goes from one to the next";
    Hold({ReadyIn("MatchWinGold", hours(7)), Stored("MatchWinSilver"), Stored("MatchWinBronze"), {}});
    const engine::WorkDone unlocking = workInThreeSeconds();
    EXPECT_LE(unlocking.textsSet, 2 * c_seconds) << unlocking;
    EXPECT_LE(unlocking.meshes, 2 * c_seconds) << unlocking;
}

TEST_F(HomeComets, APlateTellsHowLongItTakes) {
    const struct {
        seconds duration;
        int adverts;
        const char* text;
    } cases[] = {{hours(3), 0, "START - 3h"},     {minutes(90), 0, "START - 1h 30m"}, {minutes(20), 0, "START - 20m"},
                 {seconds(45), 0, "START - 45s"}, {seconds(0), 0, "START"},           {hours(24), 0, "START"},
                 {hours(2), 1, "START - 1h 30m"}, {hours(2), 3, "START - 30m"},       {hours(2), 9, "START"}};
    for (const auto& [duration, adverts, text] : cases) {
        GachaDefinition kind;
        kind.gachaBoxType = "MatchWin1";
        kind.unlockDuration = duration.count();
        kind.advertReductionPercent = 0.25f;
        GachaManager::AddOrUpdateGachaDefinition(kind);
        MatchWinGachaBox chest = Stored("MatchWin1");
        chest.advertsWatched = adverts;
        EXPECT_EQ(GetUnlockDurationString(chest), text);
    }
}

TEST_F(HomeComets, TheFreeOneOpensAtOnceAndTheNextIsAwaited) {
    EXPECT_TRUE(Find("FreeComet/First") && !Find("FreeComet/Second"));
    Tap("FreeComet/Comet");
    AwaitOpening();
    EXPECT_EQ(Me().Inventory()->GetPeriodicCometCount(), 0);
    EXPECT_EQ(TimesAsked("Gacha_ClaimBoxContents"), 1);
}

TEST_F(HomeComets, WhoGoesOnTappingTheFreeOneComesThroughItsCards) {
    const engine::Vec2 comet = MiddleOf(AwaitInReach("FreeComet/Comet"));
    TapQuickly(comet, 75, 0.2);
    EXPECT_TRUE(Find("Summary/Done")) << Whereabouts();
}

TEST_F(HomeComets, TheStoresTileOpensAFreeOneOnceItsOwnerSaysSo) {
    engine::SceneObject& shown = CopyOf("frontend/chests/free_tile", &At("HomeScreen"));
    auto& tile = *shown.GetComponent<FreeCometTile>();
    tile.SetWaiting(ServerTime::UTCTimeNow() + minutes(90) + std::chrono::milliseconds(500));
    Wait(0.1);
    EXPECT_EQ(TextAt("free_tile/TimeLeft"), "1:30:00");
    Tap("free_tile");
    EXPECT_EQ(TimesAsked("Gacha_ClaimBoxContents"), 0);
    tile.SetReady();
    Tap("free_tile");
    AwaitOpening();
    EXPECT_EQ(Me().Inventory()->GetPeriodicCometCount(), 0);
}

TEST_F(HomeComets, ACodeIsTypedInTheOptions) {
    Tap("CurrencyOverlay/Options");
    Wait(1);
    Tap("EnterCode");
    Wait(0.5);
    Step("promo_code");
    Tap("PromoCode/Code");
    Type("NOSUCHCODE");
    Tap("PromoCode/Confirm");
    Await("the answer", [] { return TextAt("PromoCode/Feedback") == "Nobody knows this code."; });
    Tap("PromoCode/Code");
    Tap("PromoCode/Cancel");
    Wait(0.5);
    EXPECT_EQ(TimesAsked("Gacha_ClaimBoxContents"), 1) << "who cancels spends no code";
    EXPECT_FALSE(Find("PromoCode/Code"));
    EXPECT_EQ(Shown(), "OptionsMenuScreen");
}

}  // namespace
