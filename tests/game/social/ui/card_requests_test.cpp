#include <gmock/gmock.h>

#include "game/online/session/game_server_backend.h"
#include "game/player/model/player_requests.h"
#include "game/social/model/donations/card_donation_helper.h"
#include "game/social/model/donations/donation_dialogs.h"
#include "game/social/model/guilds/guild_dialogs.h"
#include "game/social/ui/donations/rush_dialog.h"
#include "game/ui/input/buttons/button_new.h"
#include "game/ui/skin/label_faults.h"
#include "tests/game/client/frontend/watched_adverts.h"
#include "tests/game/social/ui/guild_life.h"

namespace {

class CardRequests : public GuildLife {
protected:
    void BelongForAnHour() {
        Join("foxes");
        Pass(std::chrono::minutes(61));
        Await("the first hour's end", [] { return CardDonationHelper::MeetsCardDonationRequestRequirements(); });
    }
    static std::shared_ptr<FeedEventCardDonationRequest> AskedOfMe() {
        const FeedPtr feed = Store().GetFeed(FeedType::Guild, "foxes");
        for (const FeedEventPtr& event : feed ? feed->EventList() : std::vector<FeedEventPtr>()) {
            if (auto asked = std::dynamic_pointer_cast<FeedEventCardDonationRequest>(event)) return asked;
        }
        return nullptr;
    }
    // A resident asks for what the player has.
    void MeetSomebodyWhoAsks() {
        EnterAsFounder();
        Levers().ChangeData("properties", [](services::Json& data) {  // enough to hold for, whatever card it is
            services::Json limits = services::Json::Array();
            for (int tier = 0; tier < 8; ++tier) limits.Add(services::Json::Array({20, 20, 20}));
            data["CardDonationSettings"]["requestLimits"] = limits;
        });
        BelongForAnHour();
        Await("a request", [] { return AskedOfMe() != nullptr; });
        GachaManager::Dev_AwardUnits({}, 20);
        Await("enough of them", [] { return Me().GetUnitOrDefault("uFootman").levelProgress >= 20; });
    }
    // Noon.
    void GoTo(std::chrono::weekday day) {
        const auto now = ServerTime::UTCTimeNow();
        const auto today = std::chrono::floor<std::chrono::days>(now);
        const QM::DateTime noon = today + (day - std::chrono::weekday(today)) + std::chrono::hours(12);
        Pass(std::chrono::duration_cast<std::chrono::milliseconds>(noon - now + std::chrono::days(noon > now ? 0 : 7)));
    }
    // For client and server.
    void Pass(std::chrono::milliseconds time) {
        Levers().MoveClock(time.count());
        ServerTime::SetServerTime(ServerTime::UnixMillisecondsNow() + time.count());
    }
    static void AwaitDialog(const std::string& name) {
        Await(name, [&] { return Dialog() == name; });
    }
    void LookAt(const std::string& name) {
        Wait(1.5);
        EXPECT_THAT(LabelFaults(), testing::IsEmpty()) << name;
        if (const char* const pictures = std::getenv("CORVANE_PICTURES")) {
            SavePicture(std::filesystem::path(pictures) / (name + ".png"));
        }
    }
};

// From the choice of a card to the hurried wait for the next.
TEST_F(CardRequests, APlayerAsksForCardsAndHurriesToAskAgain) {
    EnterAsFounder();
    BelongForAnHour();
    CardDonationHelper::TryOpenNewCardDonationRequest();
    LookAt("card_choice");
    Tap("DLG_CardRequestUnitPicker/Card-uFootman");
    Await("the wait", [] { return CardDonationHelper::GetCardRequestBlockData().endTime.has_value(); });
    Wait(1);

    CardDonationHelper::TryOpenNewCardDonationRequest("uFootman");
    LookAt("card_wait");
    EXPECT_FALSE(Find("DLG_CardRequestRushTimer/Advert")) << "there is none to watch";
    const std::int64_t gems = Me().GetCurrencyCount(CurrencyType::hardCurrency);
    Tap("DLG_CardRequestRushTimer/Hurry");
    Await("the next question", [] { return Dialog() == "DLG_CardRequestConfirmation"; });
    EXPECT_EQ(Me().GetCurrencyCount(CurrencyType::hardCurrency), gems - 20);
    LookAt("card_confirmation");
    PressEscape();

    ServerTime::SetClientOffset(48);  // from a Sunday: at the weekend it closes itself
    DialogDefinition_CardRequestWeekendConstraint().EnqueueNow();
    LookAt("card_weekend");
    EXPECT_EQ(Dialog(), "DLG_CardRequestWeekendConstraint");
    PressEscape();
    DialogDefinition_CardRequestCompletedNotice("uFootman", 5, 8, 0, {{"p", "Ada"}, {"q", "Бен"}}).EnqueueNow();
    LookAt("card_request_over");
}

TEST_F(CardRequests, TheNextOneIsNotOfferedAlsoWhenTheAnswersOfTheFirstAreLost) {
    EnterAsFounder();
    BelongForAnHour();
    CardDonationHelper::TryOpenNewCardDonationRequest();
    for (const char* const request : {"CardDonation_OpenNewRequest", ".accountDetails"})
        Levers().LoseNextAnswer(request);
    Tap("DLG_CardRequestUnitPicker/Card-uFootman");
    Await(
        "the wait", [] { return FindInReach("SocialScreen/Hurry") != nullptr; }, 20);
    LookAt("card_wait_after_losses");
}

// Each wait is shortened by one advert, whose end may find the client without a connection.
TEST_F(CardRequests, AnAdvertShortensTheWaitOnce) {
    EnterAsFounder();
    WatchedAdverts::OfferAt(UIDialog_CardRequestRushTimer::c_advertPlacementId);
    BelongForAnHour();
    GSRequestTracker::Send(CardDonation_OpenNewRequestRequest("uFootman"));
    GameServerBackend::Instance()->RefreshPlayerDetails();
    Await("the wait", [] { return CardDonationHelper::GetCardRequestBlockData().endTime.has_value(); });
    const QM::DateTime end = *CardDonationHelper::GetCardRequestBlockData().endTime;
    const std::int64_t gems = Me().GetCurrencyCount(CurrencyType::hardCurrency);
    CardDonationHelper::TryOpenNewCardDonationRequest("uFootman");
    AwaitInReach("DLG_CardRequestRushTimer/Advert");
    Levers().SetOffline(true);
    Wait(1);  // the film covers everything meanwhile
    The<UIDialog_CardRequestRushTimer>().OnRushViaAdvertClicked();
    Wait(1);
    Levers().SetOffline(false);
    Await("a shorter wait", [&] { return CardDonationHelper::GetCardRequestBlockData().endTime < end; });
    Wait(1);
    EXPECT_EQ(Dialog(), "DLG_CardRequestRushTimer") << "the rest may be paid for";
    EXPECT_FALSE(At("DLG_CardRequestRushTimer/Advert").GetComponent<UIButton_Base_New>()->Interactable());
    EXPECT_EQ(Me().GetCurrencyCount(CurrencyType::hardCurrency), gems);
}

// The weekend comes, a wait is over, a request ends: whatever is open follows.
TEST_F(CardRequests, EachDialogFollowsTheClock) {
    constexpr const char* c_picker = "DLG_CardRequestUnitPicker";
    EnterAsFounder();
    BelongForAnHour();
    GoTo(std::chrono::Friday);
    CardDonationHelper::TryOpenNewCardDonationRequest();
    Tap("DLG_CardRequestUnitPicker/WeekendInfo");
    AwaitDialog("DLG_CardRequestWeekendConstraint");
    GoTo(std::chrono::Saturday);
    AwaitDialog(c_picker);
    EXPECT_TRUE(Find("DLG_CardRequestUnitPicker/Weekend"));
    GoTo(std::chrono::Monday);
    Await("the weekday", [] { return Find("DLG_CardRequestUnitPicker/Weekday") != nullptr; });
    Tap("DLG_CardRequestUnitPicker/Card-uFootman");
    Await("the wait", [] { return CardDonationHelper::GetCardRequestBlockData().endTime.has_value(); });
    AwaitInReach("SocialScreen/Hurry");

    CardDonationHelper::TryOpenNewCardDonationRequest("uFootman");
    AwaitDialog("DLG_CardRequestRushTimer");
    Pass(std::chrono::hours(8));
    AwaitDialog("DLG_CardRequestCompletedNotice");
    EXPECT_EQ(TextAt("DLG_CardRequestCompletedNotice/Received/Amount"), "4/8") << "residents give half";
    PressEscape();
    Tap("SocialScreen/Ask");
    AwaitDialog(c_picker);
}

TEST_F(CardRequests, TheButtonToGiveIsDimmedInTheFirstHourAndTellsWhy) {
    const auto look = [] { return At("SocialScreen/Give").GetComponent<UIButton_Base_New>()->VisualState(); };
    EnterAsFounder();
    Join("foxes");
    Pass(std::chrono::minutes(1));
    Await("a request", [] { return AskedOfMe() != nullptr; });
    ScreenManager::Instance()->Show("SocialScreen", SocialScreenPayload{"chat"}, StackInteraction::Replace);
    AwaitInReach("SocialScreen/Give");
    for (int tap = 0; tap < 2; ++tap) {
        EXPECT_EQ(look(), ButtonVisualState_New::Inactive);
        Tap("SocialScreen/Give");
        AwaitDialog("DLG_General");
        PressEscape();
        Wait(1);
    }
    Pass(std::chrono::hours(1));
    Await("the first hour's end", [&] { return look() == ButtonVisualState_New::Default; });
}

TEST_F(CardRequests, WhoHoldsTheButtonGivesOnceAndMoreAndMore) {
    MeetSomebodyWhoAsks();
    ScreenManager::Instance()->Show("SocialScreen", SocialScreenPayload{"chat"}, StackInteraction::Replace);
    LookAt("card_asked");
    const int before = AskedOfMe()->ReceivedCount();
    const engine::Vec2 button = MiddleOf(AwaitInReach("SocialScreen/Give"));
    Finger(engine::TouchPhase::Began, button);
    Wait(0.7);
    const std::string shown = TextAt("SocialScreen/Received/Amount");
    Finger(engine::TouchPhase::Ended, button);
    Await("the answer", [&] { return AskedOfMe()->ReceivedCount() > before; });
    GameServerBackend::Instance()->RefreshPlayerDetails();  // while the XP still flies
    Wait(6);
    const int xp = Me().XP();
    GameServerBackend::Instance()->RefreshPlayerDetails();
    Wait(1);
    EXPECT_EQ(Me().XP(), xp) << "it counted once";
    EXPECT_GE(AskedOfMe()->ReceivedCount(), before + 2);
    EXPECT_EQ(TextAt("SocialScreen/Received/Amount"), shown) << "what was counted is what was given";
    EXPECT_EQ(
        std::ranges::count(Levers().RequestsSeen(), "CardDonation_MakeDonation", &server::Levers::SeenRequest::key), 1);
}

TEST_F(CardRequests, WhoseClientIsKilledWhileHeGivesLosesNothingButTheGift) {
    MeetSomebodyWhoAsks();
    const std::string unitId = AskedOfMe()->UnitDef()->UnitId();
    const auto own = [&] { return Me().GetUnitOrDefault(unitId).levelProgress; };
    const auto gold = [] { return Me().GetCurrencyCount(CurrencyType::softCurrency); };
    const int cards = own() + AskedOfMe()->ReceivedCount();
    const std::int64_t goldBefore = gold();
    const int goldForOne = AskedOfMe()->UnitDef()->Rarity() == 0 ? 2 : 10;
    for (const int frames : {0, 1, 4}) {
        EXPECT_TRUE(CardDonationsMakeDonationProvider::Instance()->Send(AskedOfMe()->PlayerId(), unitId, 1, {}));
        for (int i = 0; i < frames; ++i) Frame();
        Kill();
        GoHome();
        Await("the request", [] { return AskedOfMe() != nullptr; });
        Wait(3);
        EXPECT_EQ(own(), cards - AskedOfMe()->ReceivedCount()) << "after " << frames << " frames";
        EXPECT_EQ(gold(), goldBefore + goldForOne * AskedOfMe()->ReceivedCount()) << "after " << frames << " frames";
    }
    EXPECT_GT(AskedOfMe()->ReceivedCount(), 0);
}

TEST_F(CardRequests, WhoseClientIsKilledWhileHeHurriesPaysForWhatHeGets) {
    EnterAsFounder();
    BelongForAnHour();
    GSRequestTracker::Send(CardDonation_OpenNewRequestRequest("uFootman"));
    GameServerBackend::Instance()->RefreshPlayerDetails();
    const auto waits = [] { return CardDonationHelper::GetCardRequestBlockData().endTime.has_value(); };
    Await("the wait", waits);
    const auto gems = [] { return Me().GetCurrencyCount(CurrencyType::hardCurrency); };
    const std::int64_t before = gems();
    EXPECT_TRUE(CardDonationsRushRequestBlockTimerProvider::Instance()->Send(false, {}));
    Await("the server", [this] {
        return std::ranges::count(Levers().RequestsSeen(), "CardDonation_RushRequestBlockTimer",
                                  &server::Levers::SeenRequest::key) > 0;
    });
    Kill();
    GoHome();
    Await("the end of the wait", [&] { return !waits(); });
    EXPECT_EQ(gems(), before - 20);
}

// The page stays open after an upgrade.
TEST_F(CardRequests, ACardThatHasJustReachedItsHighestLevelIsNotAskedFor) {
    EnterAsFounder();
    BelongForAnHour();
    const auto footman = [] { return Me().GetUnitOrDefault("uFootman"); };
    GachaManager::Dev_AwardCurrency(CurrencyType::softCurrency, 50'000);
    GachaManager::Dev_AwardUnits({}, 2000);
    Await("enough of them", [&] { return footman().levelProgress >= 2000; });
    for (int level = 1; level < 9; ++level) {
        GSRequestTracker::Send(Player_UpgradeUnitRequest(UpgradeMethod::Level, "uFootman", level));
    }
    Wait(2);
    Kill();
    GoHome();
    ASSERT_EQ(footman().level, 9);

    Show("DeckScreen");
    Tap("Squad/Card-uFootman");
    Await("the question", [] { return Find("Asking/Request") != nullptr; });
    Tap("Offer/Upgrade");
    Tap("DLG_UpgradeUnit/Upgrade");
    Await("the dialog's end", [] {
        TapIfInReach("DLG_UpgradeUnit/Collect");
        return !UIDialogManager::Instance()->IsDialogActiveOrQueued();
    });
    EXPECT_TRUE(footman().IsMaxLevel());
    EXPECT_FALSE(Find("Asking/Request"));
}

}  // namespace
