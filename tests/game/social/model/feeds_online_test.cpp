#include <gmock/gmock.h>

#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/online/matchmaking/matchmaking_manager.h"
#include "game/online/matchmaking/matchmaking_surroundings.h"
#include "game/online/requests/server_time.h"
#include "game/player/model/player_manager.h"
#include "game/social/model/donations/card_donation_helper.h"
#include "game/social/model/donations/donation_dialogs.h"
#include "game/social/model/feeds/activity_feed_provider.h"
#include "game/social/model/guilds/guilds_provider.h"
#include "game/social/model/players/social_data_store.h"
#include "game/social/presence/social_messages.h"
#include "game/ui/standard_dialogs/general.h"
#include "game/widgets/dialogs/match_dialogs.h"
#include "tests/game/client/online/test_client.h"

namespace {

using services::Json;

constexpr const char* c_guild = "foxes";
constexpr const char* c_card = "uFootman";

// The player and somebody else are in one guild, and both have cards to give.
class TalkOfGuild : public testing::Test, public TestClient {
protected:
    TalkOfGuild() {
        SignIn();
        Levers().ChangeData("properties", [](Json& data) {
            data["CardDonationSettings"]["minGuildMembershipTimeBeforeDonatingInHours"] = 0;
        });
        Levers().ChangeData("feeds", [](Json& data) { data["fromResidents"] = Json::Array({0, 0, 0}); });
        other = AnotherPlayer();
        Ask("DEV_AwardToInventory", R"({"awardEveryUnit": 20})");
        AskOther("DEV_AwardToInventory", Json::Object({{"awardEveryUnit", 20}}));
        GuildsProvider::Instance()->RequestJoin(c_guild);
        AskOther("Guilds_Join", Json::Object({{"teamId", c_guild}}));
        RunFor(1);
    }
    ~TalkOfGuild() override { other.reset(); }

    Json AskOther(const std::string& key, const Json& attributes) {
        return Ask(*other, services::BackendRequest::Event(key, attributes.ToText())).body;
    }
    static ActivityFeedProvider& Provider() { return *ActivityFeedProvider::Instance(); }
    static FeedPtr GuildFeed() { return SocialDataStore::Instance()->GetFeed(FeedType::Guild, c_guild); }
    static std::vector<std::string> IdsOfGuildFeed() {
        std::vector<std::string> ids;
        if (!GuildFeed()) return ids;
        for (const FeedEventPtr& event : GuildFeed()->EventList()) ids.push_back(event->EventId());
        return ids;
    }
    std::vector<std::string> IdsThatOtherSees() {
        std::vector<std::string> ids;
        const Json feed = AskOther("Feeds_Get", Json::Object({{"feedId", c_guild}, {"feedType", "guild"}}));
        for (const Json& event : feed["scriptData"]["feedData"]["events"].Items())
            ids.push_back(event["id"].AsString());
        return ids;
    }
    static std::int64_t Balance(CurrencyType type) { return PlayerManager::Player().GetCurrencyCount(type); }

    std::unique_ptr<services::BackendClient> other;
};

TEST_F(TalkOfGuild, BothSeeTheSameLinesAlsoAfterALostConnection) {
    std::vector<bool> posted;
    const auto post = [&](const char* line) {
        return Provider().PostGuildChatMessage(line, [&](bool success) { posted.push_back(success); });
    };
    EXPECT_FALSE(post(" "));
    EXPECT_TRUE(post("Hoot"));
    EXPECT_FALSE(post("Hoot again")) << "the first is still under way";
    AskOther("Feeds_PostGuildChat", Json::Object({{"message", "Hello"}}));
    RunFor(0.5);
    EXPECT_EQ(posted, std::vector{true});
    EXPECT_EQ(GuildFeed()->GetCountOfEventTypeInFeed<FeedEventChat>(), 2);
    EXPECT_EQ(IdsOfGuildFeed(), IdsThatOtherSees());

    Levers().FailNext("Feeds_PostGuildChat", "SERVER_ERROR");
    EXPECT_TRUE(post("Lost"));
    RunFor(0.5);
    EXPECT_EQ(posted, (std::vector{true, false}));

    const FeedEventPtr before = GuildFeed()->EventList().back();
    Levers().FailNext("Feeds_Get", "SERVER_ERROR");  // it is asked again
    Levers().SetOffline(true);
    RunFor(2);
    EXPECT_TRUE(before->IsLocallyDestroyed());
    Levers().SetOffline(false);
    other->Reconnect();
    ASSERT_TRUE(RunUntil([] { return !IdsOfGuildFeed().empty(); }));
    RunFor(5);
    EXPECT_EQ(IdsOfGuildFeed(), IdsThatOtherSees());
}

TEST_F(TalkOfGuild, EventsTellTheirAge) {
    constexpr double c_hour = 60 * 60, c_day = 24 * c_hour;
    const std::pair<double, const char*> ages[] = {{-30, "Just now"},
                                                   {9.3, "Just now"},
                                                   {10, "10 s ago"},
                                                   {59.5, "1 min ago"},
                                                   {35 * c_hour, "35 h ago"},
                                                   {36 * c_hour, "2 days ago"},
                                                   {364 * c_day, "364 days ago"},
                                                   {365 * c_day, "Long ago"}};
    for (const auto& [seconds, text] : ages) {
        FeedEventData line;
        line.id = "age";
        line.type = "chat";
        line.timeStamp = ServerTime::UnixMillisecondsNow() - static_cast<std::int64_t>(seconds * 1000);
        SocialDataStore::Instance()->UpdateFeedEvent(FeedType::Guild, c_guild, line, false);
        EXPECT_EQ(GuildFeed()->GetEvent("age")->GetEventAgeString(), text);
    }
    const std::int64_t now = ServerTime::UnixMillisecondsNow();
    EXPECT_GE(ActivityFeedProvider::GetActivityAge(now - 5000), std::chrono::seconds(5));
    EXPECT_EQ(ActivityFeedProvider::GetActivityAge(now + 5000).count(), 0) << "nothing is younger than now";
    // One that can't be read doesn't hide the others.
    Levers().AnswerNextWith("Feeds_Get",
                            R"({"scriptData": {"feedData": {"feedType": "guild", "feedId": "foxes", "events": [
        {"id": 7, "type": "chat"}, null, {"id": "good", "type": "chat"}]}}})");
    Messaging::Dispatch(Messages::OnPlayerGuildStateChanged);  // it is fetched again
    RunFor(0.5);
    EXPECT_EQ(IdsOfGuildFeed(), std::vector<std::string>{"good"});
}

TEST_F(TalkOfGuild, AChallengeIsAnsweredOnce) {
    const std::string me = Session().UserId();
    const auto challenge = [&](const Json& bundleData) {
        AskOther("Matchmaking_RequestPrivateUnrankedMatch",
                 Json::Object({{"invitedPlayerId", me}, {"withinGuild", 1}, {"bundleData", bundleData}}));
        RunFor(0.5);
        const FeedPtr feed = SocialDataStore::Instance()->GetFeed(FeedType::Player, me);
        return feed && !feed->EventList().empty() ? feed->EventList().back() : nullptr;
    };
    const auto answers = [&] { return RequestsSeen("Matchmaking_AcknowledgePrivateUnrankedMatch"); };
    const BundleBits all(MatchContent::Get().OnDevice().size(), 1);
    Json bits = Json::Array();
    for (const int bit : all) bits.Add(bit);

    const auto declined = std::dynamic_pointer_cast<FeedEventPrivateMatchInvite>(
        challenge(Json::Object({{"playerBundles", bits}, {"playerDeckBundles", Json::Array()}})));
    ASSERT_TRUE(declined);
    declined->OnSelectionMade(false);
    declined->OnSelectionMade(true);
    RunFor(0.5);
    ASSERT_EQ(answers().size(), 1U);
    EXPECT_EQ(answers()[0]["accepted"], 0);

    // One that doesn't say what content the sender has is declined at once.
    const Json event = Json::Object({{"id", "x"}, {"type", "privateMatchInvite"}, {"payload", Json::Object()}});
    Levers().Push(me, "FeedEvent", Json::Object({{"feedType", "player"}, {"feedId", me}, {"event", event}}));
    EXPECT_TRUE(AwaitDialog<DialogDefinition_General>());
    ASSERT_EQ(answers().size(), 2U);
    EXPECT_EQ(answers()[1]["bundleCompatibility"], 2);
    Levers().Push(me, "FeedEvent", Json::Object({{"feedType", "player"}, {"feedId", me}, {"event", event}}));
    RunFor(0.5);
    EXPECT_EQ(answers().size(), 3U);
    AnswerDialog("button0");
    Levers().Push(me, "FeedEvent", Json::Object({{"feedType", "player"}, {"feedId", me}, {"event", event}}));
    RunFor(0.5);
    EXPECT_EQ(answers().size(), 4U);
    EXPECT_FALSE(HasDialog()) << "one dialog for all of them";

    const auto accepted = std::dynamic_pointer_cast<FeedEventPrivateMatchInvite>(
        challenge(Json::Object({{"playerBundles", bits}, {"playerDeckBundles", Json::Array()}})));
    ASSERT_TRUE(accepted);
    accepted->OnSelectionMade(true);
    EXPECT_TRUE(AwaitDialog<DialogDefinition_PrivateMatchmaker>());
    EXPECT_EQ(answers().back()["accepted"], 1);

    // Nobody else's ends the search for that match.
    Levers().Push(me, "FeedEvent", Json::Object({{"feedType", "player"}, {"feedId", me}, {"event", event}}));
    RunFor(0.5);
    EXPECT_EQ(answers().back()["bundleCompatibility"], 2);
    EXPECT_NE(MatchmakingManager::Instance()->State(), MatchmakingState::Idle);
    EXPECT_FALSE(UIDialogManager::Instance()->IsDialogActiveOrQueued<DialogInstance_General>());
}

TEST_F(TalkOfGuild, AChallengeIsDeclinedByWhoFightsAnotherAndByWhoLacksItsContent) {
    struct HalfOfTheContent : MatchContent {
        BundleBits OnDevice() const override { return {1, 0}; }
        BundleBits OfEquippedDeck() const override { return {1, 0}; }
        void RequestToDownloadBundleSet(const BundleBits& set, bool /*showPopupWhenDone*/) override { wanted = set; }
        BundleBits wanted;
    } content;
    MatchContent::Set(&content);
    using Manifest = AssetBundles::AssetBundleManager::Manifest;
    AssetBundles::AssetBundleManager::SetAssetBundleManifestObject(std::make_shared<const Manifest>(
        Manifest::Names{"arena/one", "arena/two"}, [](const std::string&) { return Manifest::Names(); }));
    const std::string me = Session().UserId();
    const auto challenge = [&](const char* id, const char* deck) {
        const Json event = Json::Object(
            {{"id", id},
             {"type", "privateMatchInvite"},
             {"payload", *Json::Parse(std::string(R"({"bundleData": {"playerBundles": [1, 1], "playerDeckBundles": )") +
                                      deck + "}}")}});
        Levers().Push(me, "FeedEvent", Json::Object({{"feedType", "player"}, {"feedId", me}, {"event", event}}));
        RunFor(0.5);
    };
    const auto lastAnswer = [&] {
        const auto answers = RequestsSeen("Matchmaking_AcknowledgePrivateUnrankedMatch");
        return answers.empty() ? Json() : answers.back();
    };
    challenge("a", "[0, 1]");
    ASSERT_TRUE(AwaitDialog<DialogDefinition_General>());
    EXPECT_EQ(lastAnswer()["bundleCompatibility"], 1);
    AnswerDialog("button1");
    RunFor(0.5);
    EXPECT_EQ(content.wanted, (BundleBits{1, 1}));

    challenge("b", "[1, 0]");
    EXPECT_EQ(lastAnswer()["eventId"], "a") << "it waits for the player";
    Messaging::Dispatch(Messages::OnMatchmakingStateUpdate, MatchmakingState::Connected);
    RunFor(0.5);
    EXPECT_EQ(lastAnswer()["eventId"], "b");
    EXPECT_EQ(lastAnswer()["accepted"], 0);
    challenge("c", "[1, 0]");
    Messaging::Dispatch(Messages::OnAutoRejectAllPrivateMatchInvites);
    RunFor(0.5);
    EXPECT_EQ(lastAnswer()["eventId"], "c");
    MatchContent::Set(nullptr);
}

TEST_F(TalkOfGuild, OneAsksForCardsAndHurriesToAskAgain) {
    CardDonationHelper::TryOpenNewCardDonationRequest(c_card);
    ASSERT_TRUE(AwaitDialog<DialogDefinition_CardRequestConfirmation>());
    AnswerDialog("button1");
    const auto waits = [] { return CardDonationHelper::GetCardRequestBlockData().endTime; };
    ASSERT_TRUE(RunUntil([&] { return waits().has_value(); }));
    EXPECT_EQ(GuildFeed()->GetCountOfEventTypeInFeed<FeedEventCardDonationRequest>(), 1);
    const auto price = CardDonationHelper::GetRushPrice(*waits());
    ASSERT_TRUE(price);
    EXPECT_EQ(price->amount, 20);

    CardDonationHelper::TryOpenNewCardDonationRequest();
    ASSERT_TRUE(AwaitDialog<DialogDefinition_CardRequestRushTimer>());
    Ask("DEV_AwardToInventory", R"({"hardCurrency": 100})");
    PlayerManager::Player().ApplyCurrencyDelta(CurrencyType::hardCurrency, 100);
    const std::int64_t gems = Balance(CurrencyType::hardCurrency);
    ASSERT_TRUE(CardDonationsRushRequestBlockTimerProvider::Instance()->Send(
        false, [](bool success, const RushedRequestWait*, const std::string&) {
            if (success) AnswerDialog("rushedWithCurrency");
        }));
    EXPECT_TRUE(AwaitDialog<DialogDefinition_CardRequestUnitPicker>()) << "the way goes on";
    EXPECT_FALSE(waits());
    EXPECT_EQ(Balance(CurrencyType::hardCurrency), gems - 20);
}

TEST_F(TalkOfGuild, WhoGivesIsThankedOnceAndTellsNothingOfWhatWasLost) {
    AskOther("CardDonation_OpenNewRequest", Json::Object({{"unitId", c_card}}));
    const auto give = [&](int cards) {
        std::optional<int> received;
        const bool isSent = CardDonationsMakeDonationProvider::Instance()->Send(
            other->UserId(), c_card, static_cast<std::uint16_t>(cards),
            [&](bool, const DonationMade* donation, const std::string&) {
                received = donation ? donation->receivedCount : -1;
            });
        EXPECT_TRUE(isSent);
        RunUntil([&] { return received.has_value(); }, 60);
        RunFor(6);  // the XP has flown
        return received.value_or(-2);
    };
    const std::int64_t gold = Balance(CurrencyType::softCurrency);
    const int xp = PlayerManager::Player().XP();
    EXPECT_EQ(give(2), 2);
    EXPECT_EQ(Balance(CurrencyType::softCurrency), gold + 4);
    EXPECT_EQ(PlayerManager::Player().XP(), xp + 2);
    EXPECT_FALSE(HasDialog());

    Levers().LoseNextAnswer("CardDonation_MakeDonation");
    give(1);
    while (HasDialog()) {
        AnswerDialog({});
        RunFor(0.5);
    }
    RunFor(5);
    EXPECT_EQ(Balance(CurrencyType::softCurrency), gold + 6);

    EXPECT_EQ(give(3), 0) << "beyond the share of one giver";
    EXPECT_TRUE(AwaitDialog<DialogDefinition_General>());
    EXPECT_EQ(Balance(CurrencyType::softCurrency), gold + 6);
}

// Both players together keep their cards, each price is paid once, and the client knows what the server holds.
TEST_F(TalkOfGuild, LostRequestsAndAnswersLeaveNothingWrong) {
    const auto copiesIn = [](const Json& scriptData) -> std::int64_t {
        for (const Json& card : scriptData["playerInventory"]["unitList"].Items()) {
            if (card["unitId"].AsString() == c_card) return card["levelProgress"].AsInt();
        }
        return 0;
    };
    const auto own = [&] { return copiesIn(Ask("Player_GetInventory").ScriptData()); };
    const auto others = [&] { return copiesIn(AskOther("Player_GetInventory", Json::Object())["scriptData"]); };
    const auto expectTheTruth = [&](const std::string& after) {
        RunFor(20);  // the request times out, and what is true is fetched
        while (HasDialog()) {
            AnswerDialog({});
            RunFor(0.5);
        }
        const Json details = Ask(services::BackendClient::Current(), services::BackendRequest::AccountDetails()).body;
        EXPECT_EQ(PlayerManager::Player().GetUnitOrDefault(c_card).levelProgress, own()) << after;
        EXPECT_EQ(Balance(CurrencyType::softCurrency), details["currencies"]["softCurrency"].AsInt()) << after;
        EXPECT_EQ(Balance(CurrencyType::hardCurrency), details["currencies"]["hardCurrency"].AsInt()) << after;
    };
    const auto loseNext = [&](const char* key, bool isAnswer) {
        isAnswer ? Levers().LoseNextAnswer(key) : Levers().LoseNextRequest(key);
        return std::string(isAnswer ? "the answer to " : "the request ") + key;
    };

    AskOther("CardDonation_OpenNewRequest", Json::Object({{"unitId", c_card}}));
    const std::int64_t all = own() + others();
    for (const bool isAnswer : {false, true}) {
        const std::string lost = loseNext("CardDonation_MakeDonation", isAnswer);
        EXPECT_TRUE(CardDonationsMakeDonationProvider::Instance()->Send(other->UserId(), c_card, 1, {}));
        expectTheTruth(lost);
        EXPECT_EQ(own() + others(), all) << lost;
    }

    const std::int64_t gems = Balance(CurrencyType::hardCurrency);
    const std::string lostRequest = loseNext("CardDonation_OpenNewRequest", true);
    CardDonationHelper::TryOpenNewCardDonationRequest(c_card);
    ASSERT_TRUE(AwaitDialog<DialogDefinition_CardRequestConfirmation>());
    AnswerDialog("button1");
    expectTheTruth(lostRequest);
    EXPECT_TRUE(CardDonationHelper::GetCardRequestBlockData().endTime) << "it was carried out";
    for (const bool isAnswer : {false, true}) {
        const std::string lost = loseNext("CardDonation_RushRequestBlockTimer", isAnswer);
        EXPECT_TRUE(CardDonationsRushRequestBlockTimerProvider::Instance()->Send(false, {}));
        expectTheTruth(lost);
        EXPECT_EQ(CardDonationHelper::GetCardRequestBlockData().endTime.has_value(), !isAnswer) << lost;
    }
    EXPECT_EQ(Balance(CurrencyType::hardCurrency), gems - 20);

    // The next wait begins unheard: whoever asks again is refused, and knows why from then on.
    Ask("CardDonation_OpenNewRequest", R"({"unitId": "uArcher"})");
    EXPECT_FALSE(CardDonationHelper::GetCardRequestBlockData().endTime);
    CardDonationHelper::TryOpenNewCardDonationRequest(c_card);
    ASSERT_TRUE(AwaitDialog<DialogDefinition_CardRequestConfirmation>());
    AnswerDialog("button1");
    RunFor(1);
    EXPECT_TRUE(CardDonationHelper::GetCardRequestBlockData().endTime);
}

}  // namespace
