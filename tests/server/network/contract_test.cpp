#include <gmock/gmock.h>

#include "engine/device/device.h"
#include "server/relay/match_codes.h"
#include "tests/server/network/test_backend.h"

namespace server {
namespace {

using engine::Clock;
using services::Delivery;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

class Contract : public EveryWay {
protected:
    Contract() { StartServer(GetParam()); }

    static Request Time() { return Request::Event("GetServerTime"); }
    void ExpectOneTimeout(const std::vector<Answer>& completions) {
        ASSERT_THAT(completions, SizeIs(1));
        EXPECT_EQ(completions[0].ErrorJson(), R"({"error":"timeout"})");
    }
    void LoseConnections(Client& client) {
        TheLevers().SetOffline(true);
        Until([&] { return !client.IsAvailable(); });
    }
    void ComeBack(Client& client) {
        TheLevers().SetOffline(false);
        Pass(1);
        Until([&] { return client.IsAvailable(); });
    }

    std::vector<std::string> told;
};
INSTANTIATE_TEST_SUITE_P(, Contract, EveryWay::Ways(), EveryWay::NameOf);

TEST_P(Contract, ASignInSavesTheTokenAndIsToldBeforeItsCallback) {
    Client& client = NewClient("ann");
    client.settings.keyPrefix = "beta.";
    client.authenticated.Add([&](const std::string& userId) { told.push_back(userId); });
    client.Initialise();
    EXPECT_FALSE(client.IsAvailable());
    Until([&] { return client.IsAvailable(); });
    client.Initialise();
    EXPECT_TRUE(client.IsAvailable());
    EXPECT_FALSE(client.IsAuthenticated());

    client.Send(Registration("ann"), [&](const Answer& answer) {
        EXPECT_THAT(told, ElementsAre(answer.body["userId"].AsString()));
        EXPECT_TRUE(client.Secrets().Get("beta.gameserver.authtoken"));
        EXPECT_FALSE(answer.body.Has("token"));
        told.push_back("callback");
    });
    Until([&] { return told.size() == 2; });
    EXPECT_TRUE(client.IsAuthenticated());
}

TEST_P(Contract, TheNextRunIsAvailableAndSignedInAtOnce) {
    const std::string userId = SignedIn("ann").UserId();
    clients.clear();
    Client& client = NewClient("ann");
    client.authenticated.Add([&](const std::string& id) { told.push_back(id); });
    client.Initialise();
    Until([&] { return client.IsAvailable(); });
    EXPECT_THAT(told, ElementsAre(userId));
}

TEST_P(Contract, EverythingComesInALaterFrameAndInTheServersOrder) {
    Client& client = SignedIn("ann");
    std::int64_t askedIn = -1;
    const auto note = [&](const std::string& what) {
        EXPECT_GT(Clock::FrameCount(), askedIn);
        told.push_back(what);
    };
    client.scriptMessage.Add([&](const services::ScriptMessage& push) {
        EXPECT_EQ(Json::Parse(push.WholeJson())->Get("data"), push.Data());
        note(push.ExtCode());
    });
    engine::Loop::Join(engine::FrameStep::Input, [&] {
        if (askedIn >= 0) return;
        askedIn = Clock::FrameCount();
        client.Send(Request::Event("Player_GetInventory"), [&](const Answer&) { note("inventory"); });
        client.Send(Time(), [&](const Answer&) {
            note("time");
            askedIn = Clock::FrameCount();
            client.Send(Request::Event("NoSuchEvent"), [&](const Answer& answer) { note(answer.Error()); });
        });
    });
    Until([&] { return told.size() == 4; });
    EXPECT_THAT(told, ElementsAre("playerData", "inventory", "time", "UNKNOWN_EVENT"));
}

TEST_P(Contract, ALateAnswerIsOneTimeoutAndNothingElse) {
    Client& client = SignedIn("ann");
    TheLevers().DelayNext("GetServerTime", 12'000);
    const auto& completions = Send(client, Time());
    Until([&] { return Seen("GetServerTime") == 1; });
    Clock::SetTimeScale(0);
    Pass(9.75);
    EXPECT_THAT(completions, IsEmpty());
    Pass(0.5);
    ExpectOneTimeout(completions);
    Pass(3);
    EXPECT_FALSE(Ask(client, Time()).HasErrors());
    ExpectOneTimeout(completions);
}

TEST_P(Contract, ARequestWaitsForAConnectionButNotBeyondItsTimeout) {
    Client& client = SignedIn("ann");
    client.Disconnect();
    EXPECT_FALSE(client.IsAvailable() || client.IsAuthenticated());
    const auto& early = Send(client, Request::Event("Player_GetDecks"));
    Pass(11);
    EXPECT_FALSE(client.IsAvailable());
    ExpectOneTimeout(early);
    const auto& late = Send(client, Time());
    client.Reconnect();
    Until([&] { return !late.empty(); });
    EXPECT_FALSE(late[0].HasErrors());
    EXPECT_EQ(Seen("Player_GetDecks"), 0u);
}

TEST_P(Contract, ALostConnectionFailsWhatWasSentAndNeverSendsItAgain) {
    Client& client = SignedIn("ann");
    TheLevers().LoseNextAnswer("Player_GetDecks");
    const auto& completions = Send(client, Request::Event("Player_GetDecks"));
    Until([&] { return Seen("Player_GetDecks") == 1; });
    LoseConnections(client);
    Frame();
    ExpectOneTimeout(completions);
    ComeBack(client);
    EXPECT_FALSE(Ask(client, Time()).HasErrors());
    EXPECT_EQ(Seen("Player_GetDecks"), 1u);
}

TEST_P(Contract, ALostConnectionIsSeenForAWholeFrameEvenWhenItIsBackAtOnce) {
    Client& client = SignedIn("ann");
    LoseConnections(client);
    TheLevers().SetOffline(false);
    client.Reconnect();
    Frame();
    EXPECT_FALSE(client.IsAvailable());
    Until([&] { return client.IsAuthenticated(); });
}

TEST_P(Contract, ItRetriesAfterOneTwoFourAndThenEightSeconds) {
    struct Watched : services::Transport {
        std::unique_ptr<services::Channel> OpenSession() override {
            attempts.push_back(Clock::SinceStartUnscaled());
            auto channel = real->OpenSession();
            wait([&] { return channel->IsLost(); });
            return channel;
        }
        std::unique_ptr<services::Channel> OpenRelay(const std::string&) override { return nullptr; }
        std::string FileAddress() const override { return real->FileAddress(); }
        bool IsOnThisMachine() const override { return true; }

        std::shared_ptr<services::Transport> real;
        std::function<void(std::function<bool()>)> wait;
        std::vector<double> attempts;
    };
    const auto watched = std::make_shared<Watched>();
    watched->real = std::exchange(transport, watched);
    watched->wait = [&](const std::function<bool()>& done) {
        while (!done()) listener->Poll(std::chrono::milliseconds(1));
    };
    TheLevers().SetOffline(true);
    NewClient("ann").Initialise();
    Pass(25);
    EXPECT_THAT(watched->attempts, ElementsAre(0, 1.25, 3.5, 7.75, 16, 24.25));  // each is noticed a frame later
}

TEST_P(Contract, AResetEndsTheSessionOnBothSidesAndGivesUpWhatWaits) {
    Client& client = SignedIn("ann");
    Client& twin = NewClient("ann");
    twin.Initialise();
    Until([&] { return twin.IsAuthenticated(); });
    client.Reset();
    EXPECT_FALSE(client.IsAvailable() || client.IsAuthenticated());
    EXPECT_EQ(client.SavedToken(), "");
    Until([&] { return !twin.IsAuthenticated(); });

    const auto& completions = Send(client, Time());
    client.Reset();
    EXPECT_THAT(completions, IsEmpty());
    client.Initialise();
    EXPECT_EQ(Ask(client, Request::AccountDetails()).Error(), "NOT_AUTHENTICATED");
    ExpectOneTimeout(completions);
    EXPECT_EQ(Seen("GetServerTime"), 0u);
}

TEST_P(Contract, ARefusedTokenIsErasedAndEndsOnlyASessionOfThisRun) {
    Client& stale = NewClient("bob");
    stale.Secrets().Set(Client::c_tokenKey, "from long ago");
    stale.sessionTerminated.Add([&] { told.push_back("bob"); });
    stale.Initialise();
    Until([&] { return stale.IsAvailable(); });
    EXPECT_EQ(stale.SavedToken(), "");

    Client& client = SignedIn("ann");
    client.sessionTerminated.Add([&] { told.push_back("ann"); });
    TheLevers().RefuseTokens(client.UserId());
    LoseConnections(client);
    ComeBack(client);
    EXPECT_THAT(told, ElementsAre("ann"));
    EXPECT_FALSE(client.IsAuthenticated());
    EXPECT_EQ(client.SavedToken(), "");
}

TEST_P(Contract, ATerminatedSessionStaysAvailable) {
    Client& client = SignedIn("ann");
    client.sessionTerminated.Add([&] { told.push_back("terminated"); });
    TheLevers().EndSessions(client.UserId());
    Until([&] { return !told.empty(); });
    EXPECT_TRUE(client.IsAvailable());
    EXPECT_FALSE(client.IsAuthenticated());
    EXPECT_EQ(client.SavedToken(), "");
}

TEST_P(Contract, ALongFrameLosesNeitherConnectionNorAnswer) {
    Client& client = SignedIn("ann");
    const auto& completions = Send(client, Time());
    Frame(60);
    Until([&] { return !completions.empty(); });
    EXPECT_FALSE(completions[0].HasErrors());
    EXPECT_TRUE(client.IsAuthenticated());
}

TEST_P(Contract, NeitherNonsenseNorAFailingCallbackCostsAnotherRequestItsAnswer) {
    Client& client = SignedIn("ann");
    TheLevers().SendText(client.UserId(), "{nonsense");
    client.Send(Time(), [](const Answer&) { throw engine::Error("a fault of the game"); });
    EXPECT_TRUE(Ask(client, Request::Event("GetServerTime", "{nonsense")).HasErrors());
    EXPECT_TRUE(Ask(client, Time()).ScriptData().Has("SERVER_TIME"));
    EXPECT_EQ(Seen("GetServerTime"), 2u);
}

TEST_P(Contract, FilesLieAtTheFileAddress) {
    const std::string path = "corvane/live/config/config.json";
    const std::string url = Client::Install(transport).FileAddress() + path;
    EXPECT_EQ(engine::Device::Current().reachability, engine::NetworkReachability::ReachableViaLocalAreaNetwork);
    EXPECT_EQ(Json::Parse(Fetch(url + "?time=1")->Body()).value()["ServerState"].AsInt(), 1);

    const std::string large(300'000, 'x');
    TheFiles().Replace(path, large);
    EXPECT_EQ(Fetch(url)->Body(), large);
    EXPECT_EQ(Fetch(url, {.maxBytes = large.size() - 1})->Error(), "Response too large");
    TheFiles().Cut(path, 100'000);
    const auto cut = Fetch(url);
    EXPECT_TRUE(cut->IsNetworkError());
    EXPECT_EQ(cut->Body(), "");
    TheFiles().Hide(path);
    const auto missing = Fetch(url);
    EXPECT_EQ(missing->ResponseCode(), 404);
    EXPECT_TRUE(missing->IsHttpError() && !missing->IsNetworkError() && !missing->Error().empty());
    TheFiles().Restore(path);
    EXPECT_EQ(Fetch(url)->Error(), "");
}

TEST_P(Contract, ASearchAloneEndsInNotFound) {
    Client& client = SignedIn("ann");
    client.matchNotFound.Add([&](const services::MatchNotFound& notice) { told.push_back(notice.messageId); });
    Ask(client, Request::Matchmaking("MULTI_1VS1", ""));
    Pass(10.25);
    Until([&] { return !told.empty(); });
    EXPECT_NE(told[0], "");
}

using Update = TestBackend;

// Should the older one still run, it would never start again.
TEST_F(Update, AServerThatCantStartLeavesTheDatabaseAlone) {
    StartServer(Way::LoopbackWithTls);
    host.server.database = folder / "older.db";
    NetworkSettings noCertificate = network, otherKey = network;
    noCertificate.port = otherKey.port = 0;
    noCertificate.certificate = network.privateKey;
    otherKey.privateKey = folder / "other key.pem";
    WriteCertificate(folder / "other.pem", otherKey.privateKey, "localhost");
    for (const auto& [settings, fault] : {std::pair{network, "Address already in use"},
                                          {noCertificate, "holds no certificate"},
                                          {otherKey, "holds no key for that certificate"}}) {
        const auto start = [&] { NetworkServer(host, settings); };
        EXPECT_THAT(start, testing::ThrowsMessage<engine::Error>(testing::HasSubstr(fault)));
        EXPECT_FALSE(std::filesystem::exists(host.server.database)) << fault;
    }
}

// One player's side of a match.
struct Fighter {
    explicit Fighter(services::BackendClient& backend) : client(backend), line(backend) {
        client.scriptMessage.Add([this](const services::ScriptMessage& push) { pushes[push.ExtCode()] = push.Data(); });
        client.matchFound.Add([this](const services::MatchFound& found) { Join(found); });
    }
    void Join(const services::MatchFound& found) {
        match = found;
        line.Configure(found, {[this](bool isReady) { ready.push_back(isReady); },
                               {},
                               [this](int peerId) { gone = peerId; },
                               [this](const services::Packet& packet) { last[packet.opCode] = packet; }});
        line.Connect();
    }
    void Say(int opCode, int key = 0, std::variant<int, std::string> value = 0) {
        services::NetData data;
        value.index() == 0 ? data.SetInt(key, std::get<0>(value)) : data.SetText(key, std::get<1>(value));
        line.SendData(opCode, Delivery::Reliable, data, {services::c_relayPeer});
    }

    services::BackendClient& client;
    services::RealTimeClient line;
    services::MatchFound match;
    std::vector<bool> ready;
    int gone = 0;
    std::map<int, services::Packet> last;
    std::map<std::string, services::Json> pushes;
};

// Two players have found each other, and their match runs.
class Fight : public Contract {
protected:
    Fight() {
        for (Fighter* each : {&ann, &bob}) Ask(each->client, Request::Matchmaking("MULTI_1VS1", ""));
        UntilBothHear(MatchCode::AllPlayersConnected);
        for (Fighter* each : {&ann, &bob}) each->Say(MatchCode::ClientGameInit);
        UntilBothHear(MatchCode::ServerGameInit);
        const Request version = Request::Event("SetClientVersion", R"({"clientVersion":"1.0.0","localTime_ms":0})");
        std::string versions = Ask(ann.client, version).ScriptData()["matchMakingVersion"].AsString() + "_UD";
        versions += Ask(ann.client, Request::Event("GetUnitDefinitions")).ScriptData()["versionRevision"].ToText();
        for (Fighter* each : {&ann, &bob}) each->Say(MatchCode::ReadyToStart, 1, versions);
        UntilBothHear(MatchCode::ServerTick);
    }
    void UntilBothHear(int code) {
        Until([&] { return ann.last.contains(code) && bob.last.contains(code); });
    }

    Fighter ann{SignedIn("ann")};
    Fighter bob{SignedIn("bob")};
};
INSTANTIATE_TEST_SUITE_P(, Fight, EveryWay::Ways(), EveryWay::NameOf);

TEST_P(Fight, AUsedMatchTokenLetsNobodyIn) {
    Fighter thief(SignedIn("eve"));
    thief.Join(ann.match);
    Until([&] { return !thief.ready.empty(); });
    EXPECT_THAT(thief.ready, ElementsAre(false));
    EXPECT_EQ(ann.line.PeerId(), 1);
    EXPECT_EQ(ann.match.participants.at(0).userId, ann.client.UserId());
}

TEST_P(Fight, AfterADesyncRawBytesReachTheOtherPlayer) {
    Pass(1);
    for (Fighter* each : {&ann, &bob}) {
        services::NetData check;
        check.SetInt(1, 15);
        check.SetInt(2, *each->line.PeerId());
        each->line.SendData(MatchCode::SyncCheck, Delivery::UnreliableSequenced, check, {});
    }
    UntilBothHear(MatchCode::Desync);
    const std::vector<std::uint8_t> hashes(20'000, 7);
    bob.line.SendBytes(MatchCode::DesyncInfo, Delivery::Reliable, hashes, {1});
    Until([&] { return ann.last.contains(MatchCode::DesyncInfo); });
    EXPECT_EQ(ann.last[MatchCode::DesyncInfo].bytes, hashes);
    EXPECT_EQ(ann.last[MatchCode::DesyncInfo].sender, 2);
}

TEST_P(Fight, EndsInAResultAndAReplay) {
    bob.Say(MatchCode::Command, 3, 200'006);
    UntilBothHear(MatchCode::Command);
    Pass(1);
    for (Fighter* each : {&ann, &bob}) each->Say(MatchCode::FinishGame, 1, 2);
    UntilBothHear(MatchCode::FinishGame);
    Until([&] { return ann.pushes.contains("matchResult") && bob.pushes.contains("matchResult"); });
    EXPECT_EQ(ann.pushes["matchResult"]["result"].AsString(), "Loss");
    EXPECT_EQ(bob.pushes["matchResult"]["result"].AsString(), "Win");
    const Json id = Json::Object({{"sessionId", bob.pushes["matchResult"]["sessionId"]}});
    EXPECT_THAT(Ask(ann.client, {"Replay_RequestData", id}).WholeJson(), testing::HasSubstr(R"("xfr":10)"));

    ann.line.Disconnect();
    Until([&] { return bob.gone == 1; });
    TheRelay().DropPlayer(bob.client.UserId());
    Until([&] { return bob.ready.size() == 2; });
    EXPECT_THAT(bob.ready, ElementsAre(true, false));
    EXPECT_THAT(ann.ready, ElementsAre(true));
}

}  // namespace
}  // namespace server
