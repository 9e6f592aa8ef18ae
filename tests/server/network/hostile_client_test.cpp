// What can be tried on the sockets. What can be tried with requests is in rules/hostile_requests_test.cpp.
#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <unistd.h>

#include <cstring>

#include "engine/base/log.h"
#include "server/network/relay_socket.h"
#include "tests/server/network/bad_line.h"
#include "tests/server/network/test_backend.h"
#include "tests/server/relay/scripted_match.h"

namespace server {
namespace {

using services::Delivery;
using std::chrono::milliseconds;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

// A TCP connection that says whatever it likes.
class RawSocket {
public:
    explicit RawSocket(std::uint16_t port, const std::string& said = {}) {
        const sockaddr_in address{AF_INET, htons(port), {htonl(INADDR_LOOPBACK)}, {}};
        EXPECT_EQ(::connect(m_socket, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
        Say(said);
    }
    ~RawSocket() { ::close(m_socket); }

    void Say(const std::string& bytes) { ::send(m_socket, bytes.data(), bytes.size(), MSG_NOSIGNAL); }
    void SayInFrame(const std::string& shortText) {  // as a WebSocket does, with a mask that changes nothing
        Say(std::string{'\x81', static_cast<char>(0x80 | shortText.size()), 0, 0, 0, 0} + shortText);
    }
    bool ReadsToTheEnd() {
        char bytes[4096];
        ssize_t count;
        while ((count = ::recv(m_socket, bytes, sizeof bytes, MSG_DONTWAIT)) > 0) heard.append(bytes, count);
        return count == 0 || errno != EAGAIN;
    }
    void ReadPiece() {
        char bytes[24'000];
        const ssize_t count = ::recv(m_socket, bytes, sizeof bytes, MSG_DONTWAIT);
        if (count > 0) heard.append(bytes, count);
    }

    std::string heard;

private:
    int m_socket = ::socket(AF_INET, SOCK_STREAM, 0);
};

constexpr const char* c_upgrade =
    "GET /session HTTP/1.1\r\nHost: localhost\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n"
    "Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\n\r\n";
constexpr const char* c_greeting = R"({"type":"connect"})";

class HostileClient : public TestBackend {
protected:
    // What the server says on a new connection until it hangs up.
    std::string DroppedFor(const std::vector<std::string>& messages, services::Transport* other = nullptr) {
        const auto channel = (other ? other : transport.get())->OpenSession();
        for (const std::string& message : messages) channel->Send(message, Delivery::Reliable);
        std::string heard;
        Until([&] {
            while (const auto message = channel->Receive()) heard += *message;
            return channel->IsLost();
        });
        return heard;
    }
    std::string AnswerTo(const std::string& request) {
        RawSocket socket(network.port, request);
        Until([&] { return socket.ReadsToTheEnd(); });
        return socket.heard;
    }
    std::string RegisterDeaf(const std::string& name) {
        Client& client = SignedIn(name);
        const std::string userId = client.UserId();
        client.Disconnect();
        return userId;
    }
    // A session that reads only when the test does.
    RawSocket& OpenDeaf(const std::string& name) {
        RawSocket& socket = m_deaf.emplace_back(network.port, c_upgrade);
        Until([&] { return socket.ReadsToTheEnd() || !socket.heard.empty(); });
        socket.SayInFrame(R"({"type":"connect","token":")" + NewClient(name).SavedToken() + "\"}");
        Until([&] { return socket.ReadsToTheEnd() || socket.heard.find("connected") != std::string::npos; });
        return socket;
    }

    std::unique_ptr<services::Channel> EnterAsBob(std::uint16_t port) {
        auto bob = services::MakeSocketTransport("localhost", sockets)->OpenRelay("127.0.0.1:" + std::to_string(port));
        services::Packet enter{services::RelayCode::Enter};
        enter.data.SetText(1, "bob's token");
        bob->Send(enter.Encode(), Delivery::Reliable);
        return bob;
    }
    // Of what the server looks at once a second: nor does it tell again with its next look.
    void ExpectOnce(const int& told) {
        Until([&] { return told > 0; });
        const auto end = std::chrono::steady_clock::now() + milliseconds(1100);
        Until([&] { return std::chrono::steady_clock::now() > end; });
        EXPECT_EQ(told, 1);
    }

private:
    std::list<RawSocket> m_deaf;
};

ENetAddress AddressOf(const RelaySocket& socket) {
    ENetAddress bound{};
    enet_socket_get_address(socket.Descriptor(), &bound);
    return bound;
}

TEST_F(HostileClient, MayGoOnTalkingWhileHeIsDropped) {
    StartServer(Way::Loopback);
    RawSocket socket(network.port, c_upgrade);
    Until([&] { return socket.ReadsToTheEnd() || !socket.heard.empty(); });
    socket.SayInFrame(c_greeting);
    socket.SayInFrame("nonsense");
    socket.Say(std::string("\x01\x84\0\0\0\0text", 10));  // the begin of a message
    socket.Say(std::string("\x89\x80\0\0\0\0", 6));       // a ping
    Until([&] { return socket.ReadsToTheEnd() || socket.heard.find('\x88') != std::string::npos; });
    for (int i = 0; i < 20; ++i) listener->Poll(milliseconds(1));
    EXPECT_TRUE(SignedIn("ann").IsAvailable());
}

TEST_F(HostileClient, LeavesHisPlaceWhateverHeSaysAsHisClientComesAnew) {
    network.maxSocketsPerAddress = 2;
    network.handshakeTime = milliseconds(500);
    StartServer(Way::Loopback);
    const auto open = [&](RawSocket& socket) {
        Until([&] { return socket.ReadsToTheEnd() || !socket.heard.empty(); });
        return !socket.heard.empty();
    };
    const std::string greeting = R"({"type":"connect","client":"his"})";
    RawSocket before(network.port, c_upgrade);
    ASSERT_TRUE(open(before));
    before.SayInFrame(greeting);
    Until([&] { return before.ReadsToTheEnd() || before.heard.find("connected") != std::string::npos; });
    RawSocket anew(network.port, c_upgrade);
    ASSERT_TRUE(open(anew));
    anew.SayInFrame(greeting);
    before.Say(std::string("\x83\x80\0\0\0\0", 6));  // no kind of frame; it arrives together with the greeting
    Until([&] { return before.ReadsToTheEnd(); });
    RawSocket next(network.port, c_upgrade);
    EXPECT_TRUE(open(next));
}

TEST_F(HostileClient, IsDroppedForWhatNoClientSays) {
    StartServer(Way::Loopback);
    Client& bystander = SignedIn("ann");
    const std::string request = R"({"type":"request","id":1,"key":"GetServerTime"})";
    EXPECT_EQ(DroppedFor({request}), "");
    EXPECT_EQ(DroppedFor({R"({"type":"connect","token":")" + std::string(100'000, 'x') + "\"}"}), "");
    for (const std::string& message :
         {std::string("nonsense"), std::string(c_greeting), std::string(100'000, '['),
          std::string(R"({"type":"push","extCode":"matchResult"})"), std::string(3'000'000, ' ') + request}) {
        EXPECT_THAT(DroppedFor({c_greeting, message}), Not(HasSubstr("answer"))) << message.substr(0, 40);
    }
    std::vector<std::string> flood(1000, request);
    flood[0] = c_greeting;
    DroppedFor(flood);
    EXPECT_FALSE(Ask(bystander, Request::AccountDetails()).HasErrors());
}

TEST_F(HostileClient, NeedsTheApiKeyAndSecret) {
    host.server.apiKey = "key";
    host.server.apiSecret = "hush";
    StartServer(Way::Loopback);
    EXPECT_EQ(DroppedFor({R"({"type":"connect","apiKey":"key","apiSecret":"guess"})"}), "");
    Client& client = NewClient("ann");
    client.settings = {"key", "hush", "", ""};
    client.Initialise();
    EXPECT_FALSE(Ask(client, Registration("ann")).HasErrors());
}

TEST_F(HostileClient, GetsNoFileButThoseServed) {
    StartServer(Way::Loopback);
    EXPECT_THAT(AnswerTo("GET /corvane/live/config/config.json HTTP/1.1\r\n\r\n"), StartsWith("HTTP/1.1 200"));
    EXPECT_THAT(AnswerTo("GET /../server.h HTTP/1.1\r\n\r\n"), StartsWith("HTTP/1.1 404"));
    EXPECT_THAT(AnswerTo("GET /corvane/ HTTP/1.1\r\n\r\n"), StartsWith("HTTP/1.1 404"));
    EXPECT_THAT(AnswerTo("DELETE /corvane/live/config/config.json HTTP/1.1\r\n\r\n"), StartsWith("HTTP/1.1 405"));
    EXPECT_EQ(AnswerTo("GET /" + std::string(20'000, 'x') + " HTTP/1.1\r\n\r\n"), "");
}

TEST_F(HostileClient, IsNoWebPage) {
    StartServer(Way::Loopback);
    const std::string request = c_upgrade;
    const std::string fromPage = request.substr(0, request.size() - 2) + "Origin: https://evil.example\r\n\r\n";
    EXPECT_THAT(AnswerTo(fromPage), StartsWith("HTTP/1.1 403"));
}

TEST_F(HostileClient, CannotHoldASocketWithoutFinishingItsHandshake) {
    network.handshakeTime = milliseconds(100);
    StartServer(Way::Loopback);
    EXPECT_EQ(AnswerTo("GET /corvane"), "");
    AnswerTo(c_upgrade);
}

TEST_F(HostileClient, CannotTakeAllSockets) {
    network.maxSocketsPerAddress = 2;
    StartServer(Way::Loopback);
    RawSocket first(network.port), second(network.port);
    EXPECT_EQ(AnswerTo("GET /corvane/live/config/config.json HTTP/1.1\r\n\r\n"), "");
    EXPECT_FALSE(first.ReadsToTheEnd() || second.ReadsToTheEnd());
}

TEST_F(HostileClient, CannotTakeAllPlacesAtTheRelay) {
    ScriptedMatch match;
    RelaySocket socket(match.relay, RelaySocket::Listen("127.0.0.1", 0, {1, 4}), {100'000, 120'000});
    const ENetAddress relay = AddressOf(socket);
    std::list<services::EnetHost> strangers;  // who never answer
    for (const char* address : {"127.0.0.2", "127.0.0.3", "127.0.0.4", "127.0.0.5"}) {
        ENetAddress own{};
        enet_address_set_host_ip(&own, address);
        ENetHost* const stranger = strangers.emplace_back(services::MakeEnetHost(&own, 1)).get();
        enet_host_connect(stranger, &relay, 1, 0);
        enet_host_flush(stranger);
    }
    socket.Receive();
    const auto begin = std::chrono::steady_clock::now();
    match.ann.Enter("ann's token");
    const auto bob = EnterAsBob(relay.port);
    Until([&] {
        socket.Receive();
        socket.Flush();
        return !match.ann.All(services::RelayCode::PlayerConnected).empty();
    });
    EXPECT_LT(std::chrono::steady_clock::now() - begin, milliseconds(10'000));
}

TEST_F(HostileClient, CannotEndABattleWhosePacketsItCannotRead) {
    ScriptedMatch match;
    RelaySocket socket(match.relay, RelaySocket::Listen("127.0.0.1", 0, {4}), {100'000, 120'000});
    const ENetAddress relay = AddressOf(socket);
    const services::EnetHost bob = services::MakeEnetHost(nullptr, 1);
    ENetPeer* const peer = enet_host_connect(bob.get(), &relay, 1, 0);
    Until([&] {
        socket.Receive();
        socket.Flush();
        ENetEvent event;
        return enet_host_service(bob.get(), &event, 0) > 0;
    });
    match.ann.Enter("ann's token");
    services::Packet enter{services::RelayCode::Enter};
    enter.data.SetText(1, "bob's token");
    services::SendEnetPacket(peer, services::MakeEnetPacket(enter.Encode(), Delivery::Reliable));
    enet_host_flush(bob.get());
    Until([&] {
        socket.Receive();
        return !match.ann.All(services::RelayCode::PlayerConnected).empty();
    });

    const std::string goodbye{ENET_PROTOCOL_COMMAND_DISCONNECT, 0, 0, 0, 0, 0, 0, 0};
    for (const char session : {0, 1, 2, 3}) {
        for (const size_t sumBytes : {0, 4}) {
            std::string forged = std::string{static_cast<char>(session << 4), 0} + std::string(sumBytes, 0) + goodbye;
            const ENetBuffer whole{forged.data(), forged.size()};
            const enet_uint32 sum = enet_crc32(&whole, 1);
            std::memcpy(&forged[2], &sum, sumBytes);
            enet_socket_send(bob->socket, &relay, &whole, 1);  // from his address
        }
    }
    socket.Receive();
    EXPECT_TRUE(match.ann.All(services::RelayCode::PlayerDisconnected).empty());
}

TEST_F(HostileClient, IsDroppedWhenItReadsNothing) {
    network.lostAfter = milliseconds(2000);
    StartServer(Way::Loopback);
    const std::string eve = RegisterDeaf("eve"), ann = RegisterDeaf("ann");
    RawSocket &deaf = OpenDeaf("eve"), &slow = OpenDeaf("ann");
    constexpr size_t longAnswer = 6'000'000;
    for (const std::string& userId : {eve, ann}) TheLevers().Push(userId, "ballast", std::string(longAnswer, 'x'));
    const auto begin = std::chrono::steady_clock::now();
    Until([&] {
        deaf.Say(std::string{'\x8a', '\x80', 0, 0, 0, 0});  // answers a ping
        slow.Say(std::string{'\x89', '\x80', 0, 0, 0, 0});  // pings, as clients do
        std::this_thread::sleep_for(milliseconds(10));
        slow.ReadPiece();
        return slow.heard.size() > longAnswer;
    });
    EXPECT_GT(std::chrono::steady_clock::now() - begin, network.lostAfter);
    EXPECT_EQ(listener->UnsentBytes(), 0u);
    Until([&] { return deaf.ReadsToTheEnd(); });
    EXPECT_LT(deaf.heard.size(), longAnswer);
}

TEST_F(HostileClient, FillsNoMemoryOverManyConnections) {
    network.maxUnsentBytesPerAddress = 1'000'000;
    StartServer(Way::Loopback);
    const std::string eve = RegisterDeaf("eve");
    for (int count = 0; count < 3; ++count) OpenDeaf("eve");
    Client& bystander = SignedIn("ann");
    size_t most = 0;
    for (int count = 0; count < 30; ++count) {
        TheLevers().Push(eve, "ballast", std::string(60'000, 'x'));
        most = std::max(most, listener->UnsentBytes());
        Frame();
    }
    EXPECT_GT(most, 800'000u);
    EXPECT_LE(most, 1'000'000u);
    EXPECT_FALSE(Ask(bystander, Request::AccountDetails()).HasErrors());
    EXPECT_TRUE(bystander.IsAuthenticated());
}

TEST_F(HostileClient, IsDroppedByTheRelayWhenTooMuchWaitsForIt) {
    ScriptedMatch match;
    RelaySocket socket(match.relay, RelaySocket::Listen("127.0.0.1", 0, {4}), {/*unsentBytes=*/50, 120'000});
    match.ann.Enter("ann's token");
    const auto bob = EnterAsBob(AddressOf(socket).port);
    Until([&] {
        socket.Receive();
        return match.ann.closed;
    });
    EXPECT_EQ(match.ann.All(services::RelayCode::PlayerDisconnected).size(), 1u);
}

using Sockets = HostileClient;

TEST_F(Sockets, ABreakCostsLittleMoreThanItself) {
    ScriptedMatch match;
    RelaySocket socket(match.relay, RelaySocket::Listen("127.0.0.1", 0, {4}), {100'000, 120'000});
    BadLine line(AddressOf(socket).port, {milliseconds(20)});
    const std::jthread carrier([&](const std::stop_token& stop) {
        const std::stop_callback end(stop, [&] { line.Stop(); });
        line.Run();
    });
    const auto bob = EnterAsBob(line.Port());
    const auto hears = [&](int code) {
        socket.Receive();
        socket.Flush();
        while (const auto wire = bob->Receive()) {
            if (services::Packet::Decode(*wire)->opCode == code) return true;
        }
        return false;
    };
    Until([&] { return hears(services::RelayCode::Entered); });

    line.isCut = true;
    match.ann.Enter("ann's token");  // which Bob is told reliably
    // Some seconds. If each try waited twice as long as the one before, so many would take minutes.
    const int lastLost = line.packetsFromServer + 20;
    Until([&] { return hears(MatchCode::AllPlayersConnected) || line.packetsFromServer >= lastLost; });
    line.isCut = false;
    Until([&] { return hears(MatchCode::AllPlayersConnected); });
}

TEST_F(Sockets, WhoseDateIsSetStaysInTheBattle) {
    ScriptedMatch match;
    RelaySocket socket(match.relay, RelaySocket::Listen("127.0.0.1", 0, {4}), {100'000, 120'000});
    const auto bob = EnterAsBob(AddressOf(socket).port);
    const auto hears = [&](int code) {
        socket.Receive();
        socket.Flush();
        const auto wire = bob->Receive();
        return wire && services::Packet::Decode(*wire)->opCode == code;
    };
    Until([&] { return hears(services::RelayCode::Entered); });
    const auto setDate = [] { enet_time_set(enet_time_get() + 3'600'000); };  // forward by an hour, as ENet sees it
    setDate();
    std::this_thread::sleep_for(milliseconds(50));  // nothing arrives in which the new time would be noted
    match.ann.Enter("ann's token");
    socket.Flush();
    setDate();
    socket.Receive();  // bob's answer is still under way
    EXPECT_TRUE(match.ann.All(services::RelayCode::PlayerDisconnected).empty());
    Until([&] { return bob->IsLost() || hears(MatchCode::AllPlayersConnected); });
    EXPECT_FALSE(bob->IsLost());
}

TEST_F(Sockets, WhoPlaysIsToldOnceThatTheServerGoesDown) {
    StartServer(Way::Loopback);
    int told = 0;
    SignedIn("Ann").scriptMessage.Add(
        [&](const services::ScriptMessage& message) { told += message.ExtCode() == "ServerUnderMaintenance"; });
    TheFiles().Replace("corvane/live/config/config.json", R"({"ServerState": 0, "PullRate": 5})");
    ExpectOnce(told);
}

TEST_F(Sockets, AStatusFileThatNoClientCanReadIsNamedOnce) {
    int named = 0;
    const engine::LogSink usual = engine::SetLogSink([&](engine::LogLevel, std::string_view line) {
        named += line.find("config.json is missing or damaged") != line.npos;
    });
    StartServer(Way::Loopback);
    SignedIn("Ann");
    EXPECT_EQ(named, 0);
    TheFiles().Replace("corvane/live/config/config.json", R"({"ServerState": 1, "PullRate": 5,})");
    ExpectOnce(named);
    engine::SetLogSink(usual);
}

TEST_F(Sockets, ACertificateThatEndsIsNamedOnce) {
    int named = 0;
    const engine::LogSink usual = engine::SetLogSink(
        [&](engine::LogLevel, std::string_view line) { named += line.find("old.pem has ended") != line.npos; });
    network.certificate = folder / "old.pem";
    network.privateKey = folder / "key.pem";
    WriteCertificate(network.certificate, network.privateKey, "localhost", 2);
    StartServer(Way::Loopback);
    ExpectOnce(named);
    engine::SetLogSink(usual);
}

TEST_F(Sockets, NothingLeavesTheMachineInTheClear) {
    EXPECT_THROW(services::MakeSocketTransport("http://192.0.2.1"), engine::Error);
    EXPECT_EQ(services::MakeSocketTransport("192.0.2.1")->FileAddress(), "https://192.0.2.1:7480/");
    network.address = "0.0.0.0";
    EXPECT_THROW(StartServer(Way::Loopback), engine::Error);
}

TEST_F(Sockets, AServerMustProveItsName) {
    StartServer(Way::LoopbackWithTls);
    const std::string port = std::to_string(network.port);
    const auto otherName = services::MakeSocketTransport("https://127.0.0.1:" + port, sockets);
    const auto untrusting = services::MakeSocketTransport("https://localhost:" + port, {{}, c_patience});
    for (const auto& doubter : {otherName, untrusting}) EXPECT_EQ(DroppedFor({c_greeting}, doubter.get()), "");
    EXPECT_TRUE(Fetch(otherName->FileAddress())->IsNetworkError());
    services::WebRequest::TrustAlso({});
    EXPECT_EQ(Fetch(untrusting->FileAddress())->Error(), services::WebRequest::c_untrusted);
}

TEST_F(Sockets, AServerThatFallsSilentIsNoticed) {
    sockets.lostAfter = milliseconds(500);
    StartServer(Way::Loopback);
    std::unique_ptr<services::Channel> session, relay;
    // On a busy machine half a second may be too short to get in.
    Until([&] {
        if (!session || session->IsLost()) {
            session = transport->OpenSession();
            session->Send(c_greeting, Delivery::Reliable);
            relay = transport->OpenRelay("localhost:" + std::to_string(network.port));
        }
        return session->Receive().has_value();
    });
    const std::unique_ptr<NetworkServer> frozen = std::move(listener);
    Until([&] { return session->IsLost() && relay->IsLost(); });
}

TEST_F(Sockets, AClientFindsItsServerAgainAfterARestart) {
    StartServer(Way::LoopbackWithTls);
    Client& client = SignedIn("ann");
    const std::string userId = client.UserId();
    listener.reset();
    Until([&] { return !client.IsAvailable(); });
    listener = std::make_unique<NetworkServer>(host, network);
    Pass(1);
    EXPECT_EQ(Ask(client, Request::AccountDetails()).body["userId"].AsString(), userId);
}

}  // namespace
}  // namespace server
