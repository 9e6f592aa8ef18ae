#include <algorithm>

#include "engine/canvas/text_input.h"
#include "game/online/session/game_server_backend.h"
#include "game/platform/model/notifications/notification.h"
#include "game/social/model/guilds/guild_dialogs.h"
#include "game/social/model/guilds/guilds_provider.h"
#include "game/social/model/players/social_data_store.h"
#include "game/social/ui/members/guild_member_row.h"
#include "game/social/ui/page/guild_row.h"
#include "game/ui/skin/label_faults.h"
#include "services/backend/backend_client.h"
#include "services/crypto.h"
#include "tests/game/client/frontend/front_end_client.h"
#include "tests/game/client/frontend/told_feed.h"

namespace {

using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

// The page against the real server, with its guilds of residents.
class GuildPage : public FrontEndClient {
protected:
    void SetUp() override {
        changeServerSettings = [](server::HostSettings& settings) { settings.server.development = true; };
        EnterFrontEnd();
        PlayerManager::Instance()->DEV_AwardXP(60);
        Await("level 3", [] { return Me().Level() >= 3; });
        GoHome();
    }
    void TearDown() override {
        m_other.reset();
        FrontEndClient::TearDown();
    }

    static SocialDataStore& Store() { return *SocialDataStore::Instance(); }
    static GuildsProvider& Guilds() { return *GuildsProvider::Instance(); }

    static void Open(const std::string& tab = {}) {
        if (tab.empty()) return Show("SocialScreen");
        ScreenManager::Instance()->Show("SocialScreen", SocialScreenPayload{tab});
        Wait(1.5);
    }
    void Found(const std::string& name) {
        Levers().ChangeData("properties",
                            [](services::Json& data) { data["GuildConfigInfo"]["creationCost"]["amount"] = 0; });
        Guilds().RequestCreate({name, "Hoot, <b>hoot", false, 0, "V1:0306120A1500"}, [](bool, const auto&) {});
        Await("the guild", [] { return Store().LocalPlayerIsInGuild(); });
    }
    // Somebody on another device.
    void AskAsOther(const std::string& key, const services::Json& attributes) {
        if (!m_other) {
            m_other = std::make_unique<services::BackendClient>(Own().shared_from_this(), folder / "other");
            m_other->Initialise();
            AnswerToOther(
                services::BackendRequest::Registration("Other", services::RandomHex(16), services::RandomHex(16)));
        }
        AnswerToOther(services::BackendRequest::Event(key, attributes.ToText()));
    }
    void LetOtherJoin() {
        AskAsOther("Guilds_Join", services::Json::Object({{"teamId", Store().CurrentGuildId()}}));
        Await("the member", [] { return Store().CurrentGuild()->MemberCount() == 2; });
    }
    void LetOtherLead() {
        LetOtherJoin();
        Guilds().RequestChangeRole(m_other->UserId(), GuildRole::Leader);
        Await("the leader", [] { return Store().GetLocalPlayerGuildRole() == GuildRole::CoLeader; });
    }

    template <class Row>
    static std::vector<Row*> Rows(const std::string& list) {
        return At(list).GetComponentsBelow<Row>();
    }
    template <class Row>
    static std::vector<std::string> Names(const std::string& list) {
        std::vector<std::string> names;
        for (const Row* row : Rows<Row>(list)) {
            names.push_back(LabelIn(*row, "Name"));
        }
        return names;
    }
    static std::string LabelIn(const AbstractSocialRow& row, const std::string& name) {
        const auto labels = row.sceneObject().GetComponentsBelow<UIText>(engine::Inactive::Include);
        const auto found = std::ranges::find(labels, name, &UIText::Name);
        return found == labels.end() ? "no such label" : (*found)->Text();
    }
    std::string OthersId() const { return m_other->UserId(); }
    static std::string ShownTab() {
        if (Find("SocialScreen/Guildless")) return "guildless";
        if (Find("SocialScreen/Chat")) return "chat";
        return Find("SocialScreen/Profile") ? "profile" : Find("SocialScreen/Comet") ? "chest" : "none";
    }

private:
    void AnswerToOther(services::BackendRequest request) {
        const auto answered = std::make_shared<bool>(false);
        m_other->Send(std::move(request), [answered](const services::BackendAnswer&) { *answered = true; });
        Await("the other's answer", [&] { return *answered; });
    }

    std::unique_ptr<services::BackendClient> m_other;
};

TEST_F(GuildPage, WhatIsTypedAfterALinkCameDoesNotReachTheGuild) {
    Found("Owls");
    Open("chat");
    Tap("SocialScreen/Line");
    Type("Half a line");
    QM::Notification::Instance()->Open("corvane://goto/HomeScreen");
    Wait(2);
    Type(" for nobody");
    Press(engine::Key::Enter);
    Open("chat");
    EXPECT_EQ(At("SocialScreen/Line").GetComponent<engine::TextInput>()->Text(), "Half a line");
}

TEST_F(GuildPage, WhoHasNoneFindsOneByItsNameAndJoins) {
    Open();
    Await("the list", [] { return !Rows<GuildRow>("Guilds").empty(); });
    EXPECT_EQ(ShownTab(), "guildless");
    EXPECT_FALSE(Find("SocialScreen/Waiting"));
    EXPECT_EQ(TextAt("Guildless/State"), QM::Text::Get("STR_SOCIAL_GUILDS_VIEWSTATE_RECOMMENDED"));
    Step("guild_landing");
    const std::vector<std::string> recommended = Names<GuildRow>("Guilds");

    const std::string wanted = recommended.back();
    Tap("Guildless/Search");
    Type("  " + wanted.substr(1) + " ");
    Press(engine::Key::Enter);
    Await("what was found", [&] { return Names<GuildRow>("Guilds") == std::vector{wanted}; });
    EXPECT_EQ(TextAt("Guildless/State"), QM::Text::Get("STR_SOCIAL_GUILDS_VIEWSTATE_SEARCHRESULTS"));

    Tap("Guildless/Search");
    Type("?");
    Press(engine::Key::Enter);
    Await("nothing", [] { return Find("Guilds/NoneFound") != nullptr; });
    Tap("Guildless/Search");
    Press(engine::Key::Escape);
    Await("the recommended", [&] { return Names<GuildRow>("Guilds") == recommended; });
    EXPECT_FALSE(Find("Guilds/NoneFound"));
    EXPECT_EQ(Shown(), "SocialScreen");

    Tap("Guilds/Guild");
    Await("its dialog", [] { return Dialog() == "DLG_JoinGuild"; });
    Tap("DLG_JoinGuild/Join");
    Await("the guild", [] { return Store().LocalPlayerIsInGuild(); });
    Wait(2);
    EXPECT_EQ(ShownTab(), "profile");
    EXPECT_THAT(Rows<GuildMemberRow>("Members/List"), SizeIs(Store().CurrentGuild()->MemberCount()));
    Step("guild_members");
}

// Wherever he stands: the page follows.
TEST_F(GuildPage, WhoIsKickedOrLosesTheGuildSeesTheOthersAtOnce) {
    for (const std::string tab : {"chat", "profile", "chest"}) {
        for (const std::string end : {"Guilds_Kick", "Guilds_Disband"}) {
            SCOPED_TRACE(tab + " " + end);
            Found("Owls");
            Open(tab);
            EXPECT_EQ(ShownTab(), tab);
            LetOtherLead();
            EXPECT_EQ(ShownTab(), tab);
            AskAsOther(end, services::Json::Object({{"kickedPlayerId", GameServerBackend::Instance()->UserId()}}));
            Await("the others", [] { return ShownTab() == "guildless"; });
            Wait(1);
            EXPECT_THAT(Rows<GuildRow>("Guilds"), testing::Not(IsEmpty()));
            EXPECT_THAT(DialogText(), HasSubstr("You are no longer in Owls."));
            Step("guild_removed");
            while (!Dialog().empty()) {
                UIDialogManager::Instance()->CompleteCurrentDialog("button0");
                Wait(0.5);
            }
            if (end == "Guilds_Kick") AskAsOther("Guilds_Disband", services::Json::Object());
            GoHome();
        }
    }
}

TEST_F(GuildPage, WhoIsElsewhereHearsOfAGuildsEndAndBeginning) {
    const auto told = [] {
        return Find("SocialNavButton/Toast/Message") ? TextAt("SocialNavButton/Toast/Message") : "";
    };
    Wait(1);
    EXPECT_EQ(told(), "") << "that there is none is no news";
    Found("Owls");
    Await("the welcome", [&] { return told() == "Welcome to Owls!"; });
    LetOtherLead();
    AskAsOther("Guilds_Kick", services::Json::Object({{"kickedPlayerId", GameServerBackend::Instance()->UserId()}}));
    Await("the farewell", [&] { return told() == "You are no longer in Owls."; });
    Wait(0.5);
    Step("farewell");
}

TEST_F(GuildPage, TheBadgeForgetsWhoWaitedWithTheFeedAndWithTheGuild) {
    const auto badge = [] { return Find("SocialNavButton/Badge") ? TextAt("SocialNavButton/Badge/Amount") : ""; };
    const auto askToJoin = [&] {
        ToldFeed(FeedType::Guild).Tell("membershipInvite", "{}", 0);
        Await("the badge", [&] { return badge() == "1"; });
    };
    Found("Owls");
    askToJoin();
    Levers().SetOffline(true);
    Wait(2);
    Levers().SetOffline(false);
    GoHome();
    Await("the feed without that", [&] { return badge().empty(); });
    askToJoin();
    Guilds().RequestDisband();
    Await("the end", [&] { return !Store().LocalPlayerIsInGuild() && badge().empty(); });
}

TEST_F(GuildPage, OpensWhereItWasAskedToOrWithTheFirstTabThatIsThere) {
    Found("Owls");
    Restart();
    EnterFrontEnd();
    Await("the guild", [] { return Store().LocalPlayerIsInGuild(); });
    Open();
    EXPECT_EQ(ShownTab(), "chat");
    Tap("Tabs/ProfileTab");
    Tap("Profile/CometButton");
    Wait(0.5);
    EXPECT_EQ(ShownTab(), "chest");
    GoHome();
    Open("nowhere");
    EXPECT_EQ(ShownTab(), "chest");
    Tap("Tabs/ProfileTab");
    EXPECT_EQ(ShownTab(), "profile");

    Restart();
    EnterFrontEnd();
    Await("the guild", [] { return Store().LocalPlayerIsInGuild(); });
    Open("chest");
    EXPECT_EQ(ShownTab(), "chest");
}

TEST_F(GuildPage, ShowsWhoIsInItInSevenOrders) {
    Await("the guilds", [] { return Store().HasAnyGuildsFromSource(GuildSource::Recommended); });
    const auto known = Store().GetSortedListOfKnownGuilds(GuildSource::Recommended);
    const auto open = [](const GuildProfilePtr& guild) { return guild->IsPrivate() ? 0 : guild->NumMembers(); };
    Guilds().RequestJoin((*std::ranges::max_element(known, {}, open))->GuildId());
    Await("the guild", [] { return Store().LocalPlayerIsInGuild(); });
    Open("profile");
    std::vector<std::string> before = Names<GuildMemberRow>("Members/List");
    EXPECT_GT(before.size(), 5u);
    std::ranges::reverse(before);
    Tap("Columns/ByPoints");
    EXPECT_EQ(Names<GuildMemberRow>("Members/List"), before) << "they were sorted by points already";

    for (const char* column : {"ByRole", "ByName", "ByStatus", "ByLevel", "ByComet", "ByCards", "ByPoints"}) {
        SCOPED_TRACE(column);
        EXPECT_FALSE(Find(std::string(column) + "/Arrow"));
        Tap(std::string("Columns/") + column);
        const std::vector<std::string> once = Names<GuildMemberRow>("Members/List");
        EXPECT_TRUE(Find(std::string(column) + "/Arrow"));
        Tap(std::string("Columns/") + column);
        std::vector<std::string> twice = Names<GuildMemberRow>("Members/List");
        std::ranges::reverse(twice);
        EXPECT_EQ(once, twice);
    }
    Tap("Columns/ByPoints");  // the player has the fewest
    const GuildMemberRow& best = *Rows<GuildMemberRow>("Members/List").front();
    Tap("Members/List/" + best.Name());
    Await("who that is", [&] { return DialogText().find(LabelIn(best, "Name")) != std::string::npos; });
    EXPECT_EQ(Dialog(), "DLG_RemotePlayerProfile");
}

TEST_F(GuildPage, AMembersFiguresAreShownAsFarAsTheyGo) {
    Found("Owls");
    Open();
    LetOtherJoin();
    const GuildChestEventPtr event = Store().GetChestEventForMemberList();
    const int eventIdx = event ? event->ChestIdx() : -1;
    SocialPlayerData member{.id = OthersId(), .hasName = true, .displayName = "<b>Ulla", .role = GuildRole::Officer};
    for (const auto& [donated, eligibleFrom, cards, comet] : {std::tuple{998, eventIdx, "998", "7"},
                                                              {999, eventIdx + 1, "999+", "-"},
                                                              {2'000'000'000, eventIdx, "999+", "7"}}) {
        member.totalDonatedCards = donated;
        member.guildChest = GuildChestPlayerData{.idx = eventIdx, .points = 7, .eligibleFromIdx = eligibleFrom};
        Store().UpdateSocialPlayer(member);
        const auto rows = Rows<GuildMemberRow>("Members/List");
        const auto row =
            std::ranges::find_if(rows, [](GuildMemberRow* shown) { return LabelIn(*shown, "Name") == "<b>Ulla"; });
        ASSERT_NE(row, rows.end());
        EXPECT_EQ(LabelIn(**row, "Cards"), cards);
        EXPECT_EQ(LabelIn(**row, "CometPoints"), comet);
    }
}

TEST_F(GuildPage, AVeryWideNameStaysInItsPlace) {
    const std::string wide(60, 'W');
    Found("Owls");
    Open("profile");
    const std::string guild = Store().CurrentGuildId(), me = GameServerBackend::Instance()->UserId();
    Store().UpdateSocialPlayer({.id = me, .hasName = true, .displayName = wide, .role = GuildRole::Leader});
    Store().UpdateGuildProfile(guild, {.teamId = guild, .displayName = wide, .leaderDisplayName = wide});
    Me().SetDisplayName(wide);
    Messaging::Dispatch(Messages::OnPlayerDataRefreshed);
    Wait(0.5);
    EXPECT_EQ(Names<GuildMemberRow>("Members/List"), std::vector{wide});
    EXPECT_EQ(TextAt("Profile/Leader"), wide);
    EXPECT_THAT(LabelFaults(), IsEmpty());

    Open("chat");
    const ToldFeed chat(FeedType::Guild, wide);
    chat.TellCardRequest(0);
    chat.Tell("membershipInvite", "{}", 0);
    chat.Tell("roleChange", R"({"isPromoted": true, "newRole": 1, "actingPlayerName": ")" + wide + "\"}", 0);
    Wait(0.5);
    EXPECT_THAT(LabelFaults(), IsEmpty()) << "nor in a sentence";
}

TEST_F(GuildPage, TheEmblemAboveLeadsThereWhereverTheTabsAre) {
    Found("Owls");
    GoHome();
    Tap("PlayerInfoOverlay/Guild");
    Await("the page", [] { return Shown() == "SocialScreen"; });
    Show("TierProgressionScreen");
    EXPECT_TRUE(Find("PlayerInfoOverlay/Guild"));
    EXPECT_FALSE(FindInReach("PlayerInfoOverlay/Guild"));
}

// Zeros, huge numbers and what nobody has ever seen: the page goes on.
TEST_F(GuildPage, ShowsEvenWhatCantBeTrue) {
    constexpr const char* c_guilds[] = {
        R"({"members": [], "profile": {}, "chestEvents": []})",
        R"({"members": [{"id": "", "role": 3, "level": -5, "lastSeen": -9000000000000000000, "presence": "<b>{0}"},
                        {"id": "x", "role": -1, "lastSeen": 9000000000000000000, "rankPoints": 2147483647,
                         "totalDonatedCards": -1, "guildChest": {"idx": 2147483647, "points": -1}}],
            "profile": {"displayName": "<size=900>{0}", "infoText": "\n\n\n\n\n\n\n\n\n\n\n\n", "emblemConfig": "V1:FFFFFFFFFFFF",
                        "created": 9000000000000000000, "numMembers": -3, "won": 2147483647, "lost": 2147483647,
                        "rankPointsAvg": 1e38, "minRankPoints": -1}})",
        R"({"members": [{"id": "ME", "role": 0, "guildChest": {"idx": 7, "points": 2147483647}}], "profile": {"teamId": "other"},
            "chestEvents": [{"chestIdx": 7, "score": 2147483647, "levels": [0, 0, -9, 2147483647], "rewardGachaIdBase": "?"},
                            {"chestIdx": 8, "score": -7, "startTimeStamp": 0, "endTimeStamp": 9000000000000000000},
                            {"chestIdx": -1, "startTimeStamp": 9000000000000000000}]})"};
    Found("Owls");
    Open("profile");
    const std::string id = Store().CurrentGuildId(), me = GameServerBackend::Instance()->UserId();
    for (const std::string text : c_guilds) {
        SCOPED_TRACE(text);
        std::string told = text;
        if (const auto place = told.find("ME"); place != std::string::npos) told.replace(place, 2, me);
        services::Json guild = *services::Json::Parse(told);
        guild["teamId"] = id;
        Levers().Push(me, "guildUpdate", services::Json::Object({{"guild", guild}}));
        const std::size_t members = guild["members"].Size();
        Await("the news", [&] { return Store().CurrentGuild()->Members().size() == members; });
        for (const char* const tab : {"CometTab", "ProfileTab"}) Tap(std::string("Tabs/") + tab);
        for (const char* const column : {"ByName", "ByStatus", "ByComet"}) Tap(std::string("Columns/") + column);
        EXPECT_THAT(Rows<GuildMemberRow>("Members/List"), SizeIs(members));
    }
    Guilds().RefreshMembers();
    Await("the truth", [] { return Store().GetLocalPlayerGuildRole() == GuildRole::Leader; });
}

TEST_F(GuildPage, ARoleDecidesWhatCanBeDoneAndEachStepIsAskedTwice) {
    const auto tapTwice = [](const std::string& action, const char* question) {
        Tap("Actions/" + action);
        Await("the question", [] { return Dialog() == "DLG_General"; });
        EXPECT_THAT(DialogText(), HasSubstr(QM::Text::Get(question)));
        Tap("DLG_General/First");
        Wait(1);
        EXPECT_TRUE(Store().LocalPlayerIsInGuild());
        Tap("Actions/" + action);
        Tap("DLG_General/Second");
        Await("the others", [] { return ShownTab() == "guildless"; });
    };
    Found("Owls");
    Open();
    EXPECT_TRUE(Find("Actions/Edit") && Find("Actions/Disband"));
    tapTwice("Disband", "STR_USER_WARNING_GUILDS_DISBAND");

    Found("Hawks");
    Open();
    LetOtherLead();
    Wait(0.1);
    EXPECT_TRUE(Find("Actions/Edit") && !Find("Actions/Disband"));
    tapTwice("Leave", "STR_USER_WARNING_GUILDS_LEAVE");
}

}  // namespace
