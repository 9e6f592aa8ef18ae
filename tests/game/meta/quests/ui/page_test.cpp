#include <algorithm>

#include "engine/canvas/canvas_group.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/quests/model/quests/quest_claims.h"
#include "game/meta/quests/ui/page/daily_quest_panel.h"
#include "game/meta/quests/ui/page/quests_screen.h"
#include "game/meta/quests/ui/page/reroll_payment_dialog.h"
#include "game/platform/deep_links.h"
#include "game/player/catalogue/unit_meta_data_index.h"
#include "game/player/model/player_requests.h"
#include "game/ui/standard_dialogs/info.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "tests/game/client/frontend/front_end_client.h"
#include "tests/game/client/frontend/watched_adverts.h"
#include "tests/game/meta/quests/ui/hand_written.h"

namespace {

using testing::ElementsAre;

// The page, with quests of the real server or such as a test has written.
class QuestsPage : public FrontEndClient {
protected:
    void SetUp() override { EnterFrontEnd(); }

    static QuestsProvider& Quests() { return *QuestsProvider::Instance(); }
    static std::int64_t Held(CurrencyType currency) { return Me().GetCurrencyCount(currency); }
    static Quest In(const std::string& slot) { return Quests().GetQuest({}, slot); }

    static void Open() {
        Tap("QuestsNavButton");
        Wait(1.5);
    }
    static bool IsCometSeen() { return At("Stage/Model").Children().front()->IsActive(); }
    // The answer tells the quests that it has moved.
    static void UpgradeACard() {
        GSRequestTracker::Send(services::BackendRequest::Event(
            "Player_UpgradeUnit", R"({"upgradeType": "Level", "targetUnitId": "uArcher"})"));
        Await("the quest's end", [] { return Quests().GetClaimableDailyQuestCount() == 1; });
    }
    static std::vector<DailyQuestPanel*> Panels(const std::string& list) {
        return At(list).GetComponentsBelow<DailyQuestPanel>();
    }
    static std::vector<std::string> Listed(const std::string& list) {
        std::vector<std::string> ids;
        for (const DailyQuestPanel* panel : Panels(list)) ids.push_back(panel->CurrentQuest().questId);
        return ids;
    }
    static void Tell(const std::vector<Quest>& quests) {
        Quests().SetUpdatedQuests(quests, true);
        Wait(0.5);
    }
    static int Sent(QuestsPage& page, const std::string& request) {
        return static_cast<int>(
            std::ranges::count(page.Levers().RequestsSeen(), request, &server::Levers::SeenRequest::key));
    }
};

TEST_F(QuestsPage, AClaimedQuestPaysAndMakesRoomForTheNextWhichCanBeExchanged) {
    UpgradeACard();
    Open();
    const std::int64_t points = Held(CurrencyType::questPoints), gold = Held(CurrencyType::softCurrency);
    Tap("DailyList/Claim");
    Await("the next quest", [] { return In("daily2").questId != "ftueUpgrade"; });
    EXPECT_EQ(Held(CurrencyType::questPoints), points + 20);
    EXPECT_EQ(Held(CurrencyType::softCurrency), gold + 50);
    EXPECT_TRUE(Find("DailyList/DoneTitle")) << "its rewards are still flying";
    Wait(3);
    const std::string successor = In("daily2").questId;
    EXPECT_EQ(Listed("DailyList").at(1), successor);
    EXPECT_FALSE(Find("DailyList/Claim"));

    const std::int64_t gems = Held(CurrencyType::hardCurrency);
    EXPECT_TRUE(IsCometSeen());
    Panels("DailyList").at(1)->RerollButtonPressed();
    AwaitInReach("DLG_DailyQuestRerollPayment/Gems");
    EXPECT_FALSE(IsCometSeen()) << "it would lie over the dialog";
    Tap("DLG_DailyQuestRerollPayment/Gems");
    Await("another quest", [&] { return In("daily2").questId != successor; });
    Wait(1);
    EXPECT_TRUE(IsCometSeen());
    EXPECT_EQ(Dialog(), "");
    EXPECT_EQ(Held(CurrencyType::hardCurrency), gems - 5);
    EXPECT_EQ(Listed("DailyList").at(1), In("daily2").questId);
}

TEST_F(QuestsPage, EachQuestComesIntoSightOnce) {
    for (const char* const way : {"QuestsNavButton", "JourneyTab", "DailyTab", "HomeNavButton", "QuestsNavButton"}) {
        const bool leaves = std::string_view(way) == "HomeNavButton";
        Tap(way);
        for (float before = 0, seen = 0, seconds = 0; !leaves && seconds < 2; before = seen, seconds += 1 / 60.0f) {
            seen = 0;
            for (const DailyQuestPanel* const panel : Panels("QuestsScreen"))
                seen += engine::CanvasGroup::Over(panel->sceneObject()).alpha;
            EXPECT_GE(seen, before) << way << " after " << seconds << " s";
            engine::Loop::RunFrame(1 / 60.0);
        }
        Wait(leaves);
    }
}

TEST_F(QuestsPage, QuestsThatComeWhileOthersFadeInStayInSight) {
    Tap("QuestsNavButton");
    const auto seen = [] { return engine::CanvasGroup::Over(Panels("DailyList").front()->sceneObject()).alpha; };
    Await("the first quest", [=] { return seen() > 0; });
    Quests().SetUpdatedQuests({QuestOf("anew", "daily1", 0, 3)}, true);
    EXPECT_EQ(Listed("DailyList"), std::vector<std::string>{"anew"});
    for (int frame = 0; frame < 30; ++frame, Frame()) EXPECT_EQ(seen(), 1) << "after " << frame << " frames";
}

TEST_F(QuestsPage, TheCometComesBackWithTheNextQuestsButNotOverADialog) {
    Open();
    BlockingSpinner waiting;
    waiting.Show();
    Wait(0.5);
    EXPECT_TRUE(IsCometSeen()) << "nothing is seen of the dialog yet";
    Wait(1);
    EXPECT_FALSE(IsCometSeen());
    waiting.Clear();
    Wait(1);
    EXPECT_TRUE(IsCometSeen());

    Levers().DelayNext("Quests_GetDailyQuests", 2000);
    Quests().SetRerollTimer(ServerTime::UnixMillisecondsNow() + 500);
    Await("the end of the day", [] { return !IsCometSeen(); });
    Await("the next quests", [] { return IsCometSeen(); });

    DialogDefinition_Info(true, "Title", "Text", "Button").EnqueueNow();
    AwaitInReach("DLG_Info/Button");
    Quests().SetCycledCometDetail(Quests().CurrentCycledCometDetail());
    EXPECT_FALSE(IsCometSeen());
    Tap("DLG_Info/Button");
    Wait(1);
    EXPECT_TRUE(IsCometSeen());
}

// The server has paid, and the client never heard of it.
TEST_F(QuestsPage, AClientThatIsKilledDuringAClaimShowsTheRewardsLater) {
    UpgradeACard();
    Open();
    const std::int64_t points = Held(CurrencyType::questPoints);
    Levers().LoseNextAnswer("Quests_ClaimCompletedQuest");
    Tap("DailyList/Claim");
    Await("the claim", [this] { return Sent(*this, "Quests_ClaimCompletedQuest") == 1; });
    Kill();
    EnterFrontEnd();
    Await("the news of it", [] { return Dialog() == "DLG_TrackedResponseRecovery"; });
    GoHome();
    EXPECT_EQ(Held(CurrencyType::questPoints), points + 20);
    EXPECT_NE(In("daily2").questId, "ftueUpgrade");
}

TEST_F(QuestsPage, EnoughPointsBuyCometsAndTheNextKindFollows) {
    GachaManager::Dev_AwardCurrency(CurrencyType::questPoints, 230);
    Await("the points", [] { return Held(CurrencyType::questPoints) == 230; });
    for (const int left : {130, 30}) {
        Open();
        Step("quest_comet");
        Tap("Comet/Claim");
        Await("the comet", [] { return Shown() == "CometScreen"; });
        EXPECT_EQ(Held(CurrencyType::questPoints), left);
        GoHome();
    }
    Open();
    EXPECT_EQ(Quests().CurrentCycledCometDetail().cometType, "shopComet3");
    EXPECT_EQ(TextAt("Comet/InProgress/Bar/Amount"), "30 / 250");
}

TEST_F(QuestsPage, AClaimThatIsRefusedOrFailsCanBeTriedAgain) {
    UpgradeACard();
    Open();
    Levers().FailNext("Quests_ClaimCompletedQuest", "SERVER_ERROR");
    Tap("DailyList/Claim");
    Await("the error", [] { return Dialog() == "DLG_Info"; });
    Tap("DLG_Info/Button");
    Wait(1);
    Tap("DailyList/Claim");
    Await("the next quest", [] { return In("daily2").questId != "ftueUpgrade"; });
}

TEST_F(QuestsPage, WhoLeavesDuringAClaimFindsItDone) {
    UpgradeACard();
    Open();
    Levers().DelayNext("Quests_ClaimCompletedQuest", 500);
    Tap("DailyList/Claim");
    Show("HomeScreen");
    Await("the next quest", [] { return In("daily2").questId != "ftueUpgrade"; });
    Wait(0.2);
    EXPECT_EQ(Listed("DailyList").at(1), In("daily2").questId);
    EXPECT_FALSE(Find("DailyList/Claim"));
}

TEST_F(QuestsPage, ListsWhatCanBeClaimedFirstOnTheJourneyAndDailyOnesByTheirSlots) {
    Open();
    Quest overall = QuestOf("all", "overall", 1, 20, Quest::c_overallQuestType);
    Quest claimedJourney = QuestOf("done", "j4", 1, 1, Quest::c_fixedJourneyQuestType);
    claimedJourney.claimed = true;
    Quest claimedDaily = QuestOf("third", "c", 1, 1);
    claimedDaily.claimed = true;
    claimedDaily.expiryTimestamp = ServerTime::UnixMillisecondsNow() + 1'000'000;
    Tell({claimedDaily, overall, QuestOf("first", "a", 0, 3), claimedJourney,
          QuestOf("idle", "j1", 0, 5, Quest::c_fixedJourneyQuestType),
          QuestOf("moving", "j2", 2, 5, Quest::c_fixedJourneyQuestType),
          QuestOf("ready", "j3", 5, 5, Quest::c_fixedJourneyQuestType), QuestOf("second", "b", 1, 3)});
    EXPECT_THAT(Listed("DailyList"), ElementsAre("first", "second", "third"));
    Tap("JourneyTab");
    Wait(1);
    EXPECT_THAT(Listed("JourneyList"), ElementsAre("ready", "moving", "idle"));
    Tap("QuestsScreen/Help");
    Await("what they are", [] { return CorvaneTooltip::Instance()->IsVisible(); });

    const DailyQuestPanel* const kept = Panels("JourneyList").at(1);
    std::vector<Quest> quests = Quests().CurrentQuests();
    quests[5].currentScore = 4;
    Tell(quests);
    EXPECT_EQ(Panels("JourneyList").at(1), kept) << "the same quests keep their panels";
    EXPECT_TRUE(FindInReach("JourneyList/Info"));
    quests[5].questId = "next";
    Tell(quests);
    EXPECT_THAT(Listed("JourneyList"), ElementsAre("ready", "next", "idle"));
    EXPECT_TRUE(FindInReach("JourneyList/Info")) << "new rows are seen without an intro";
}

TEST_F(QuestsPage, AClaimedJourneyQuestPromisesNothingForTomorrow) {
    GSRequestTracker::Send(Player_SetDeckRequest(1, 0, Me().EquippedDeck()));
    Await("the quest's end", [] { return Quests().GetClaimableJourneyQuestCount() == 1; });
    Open();
    Tap("JourneyTab");
    Tap("JourneyList/Claim");
    Await("the claim", [] { return Find("JourneyList/Claimed") != nullptr; });
    EXPECT_FALSE(Find("JourneyList/Tomorrow")) << "the next one comes with a level";
}

TEST_F(QuestsPage, AJourneyQuestExplainsItselfAndLeadsThere) {
    struct Links : HandedIn<DeepLinks> {
        void JumpToDeepLinkWithID(const std::string& id, const std::string& title, const std::string&,
                                  const std::string& location, const std::string&) override {
            asked = {id, title, location};
        }
        std::vector<std::string> asked;
    } links;
    Open();
    Tap("JourneyTab");
    Wait(1);
    Quest deck = QuestOf("deck", "j1", 0, 1, Quest::c_fixedJourneyQuestType);
    deck.infoNameLocId = "STR_QUESTS_JOURNEY_QUESTS_TITLE";
    deck.infoDescriptionLocId = "STR_QUESTS_JOURNEY_QUESTS_INFO";
    deck.infoDeeplinkId = "EditDeck/1";
    deck.infoDeeplinkTitle = "STR_NAV_DECK";
    deck.infoDeeplinkLocation = "Deck2";
    Tell({deck});
    Tap("JourneyList/Info");
    Tap("Action");
    EXPECT_THAT(links.asked, ElementsAre("EditDeck/1", "STR_NAV_DECK", "Deck2"));
}

TEST_F(QuestsPage, OpensTheTabThatItIsAskedForAndRemembersTheLast) {
    ScreenManager::Instance()->Show<QuestsScreen>(std::string(QuestsScreen::c_achievementsPageName));
    Wait(1.5);
    EXPECT_TRUE(Find("Achievements/Items") && !Find("DailyList"));
    Show("HomeScreen");
    Show("QuestsScreen");
    EXPECT_TRUE(Find("Achievements/Items"));
}

TEST_F(QuestsPage, AnAdvertPaysForAnExchangeToo) {
    WatchedAdverts::OfferAt(UIDialog_DailyQuestRerollPayment::c_advertPlacementID);
    Open();
    const std::int64_t gems = Held(CurrencyType::hardCurrency);
    const int rerolls = Quests().Rerolls();
    const std::vector<std::string> before = Listed("DailyList");
    Tap("DailyList/Reroll");
    AwaitInReach("DLG_DailyQuestRerollPayment/Advert");
    Levers().SetOffline(true);
    Wait(1);  // the film covers everything meanwhile
    The<UIDialog_DailyQuestRerollPayment>().OnWatchAdvertClicked();
    Wait(1);
    Levers().SetOffline(false);
    Await("another quest", [&] { return Listed("DailyList") != before; });
    Wait(1);
    EXPECT_EQ(Dialog(), "");
    EXPECT_EQ(Quests().Rerolls(), rerolls - 1);
    EXPECT_EQ(Held(CurrencyType::hardCurrency), gems);
    EXPECT_EQ(Sent(*this, "Quests_Reroll"), 1);
}

TEST_F(QuestsPage, ACardAmongTheRewardsIsSeen) {
    Open();
    Quest quest = QuestOf("card", "a", 1, 3);
    RewardItem copies;
    copies.SetUnitId("uFootman");
    copies.SetAmountToGive(5);
    quest.rewardOptions = {{copies}};
    Tell({quest});
    Step("quest_card");
    EXPECT_EQ(TextAt("DailyList/reward_unit/Count"), "x5");
    const engine::Image& art = *At("DailyList/reward_unit/Art").GetComponent<engine::Image>();
    EXPECT_TRUE(art.Enabled());
    EXPECT_EQ(art.GetSprite(), UnitMetaDataIndex::Instance()->GetUnitMetaData("uFootman")->GetMiniCardSprite());
    copies.SetUnitId("uOfTomorrow");
    quest.rewardOptions = {{copies}};
    Tell({quest});
    EXPECT_FALSE(At("DailyList/reward_unit/Art").GetComponent<engine::Image>()->Enabled()) << "no white box";
}

TEST_F(QuestsPage, AnUnaffordableExchangeLeadsToMoreGems) {
    Me().ApplyCurrencyDelta(CurrencyType::hardCurrency, -Held(CurrencyType::hardCurrency));
    Open();
    Tap("DailyList/Reroll");
    EXPECT_FALSE(Find("DLG_DailyQuestRerollPayment/Advert")) << "there is none to watch";
    Tap("DLG_DailyQuestRerollPayment/Gems");
    Await("the offer", [] { return Dialog() == "DLG_MiniStore"; });
    EXPECT_EQ(Sent(*this, "Quests_Reroll"), 0);
}

}  // namespace
