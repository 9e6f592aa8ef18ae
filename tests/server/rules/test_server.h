#pragma once

#include <algorithm>
#include <filesystem>
#include <memory>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "engine/content/content.h"
#include "server/levers.h"
#include "server/server.h"
#include "services/crypto.h"
#include "services/json.h"

namespace server_test {

using services::Json;

constexpr int64_t kSecond = 1000;
constexpr int64_t kMinute = 60 * kSecond;
constexpr int64_t kHour = 60 * kMinute;
constexpr int64_t kDay = 24 * kHour;

// JSON written with single quotes.
inline Json J(std::string text) {
    std::ranges::replace(text, '\'', '"');
    return Json::Parse(text).value();
}

// A server with the game's data, a clock that stands still, and a relay that only notes what it is asked to open.
class TestServer : public server::MatchRooms {
public:
    explicit TestServer(bool onDisk = false, const std::function<void(server::Settings&)>& change = {}) {
        if (onDisk) settings.database = folder / "server.db";
        settings.contentFolder = engine::Content::DefaultFolder();
        settings.passwordCost = 2;
        settings.teachesNewPlayers = false;
        settings.requestsPerSecond = 1'000'000;
        settings.clock = [this] { return now; };
        settings.steadyClock = [this] { return now + foughtFor; };
        settings.log = [this](std::string_view line) { log += std::string(line) + "\n"; };
        if (change) change(settings);
        Restart();
    }
    ~TestServer() override {
        server.reset();
        std::filesystem::remove_all(folder);
    }

    void Restart() {
        server.reset();
        server = std::make_unique<server::Server>(settings, *this);
    }
    void Pass(int64_t milliseconds) {
        now += milliseconds;
        server->Tick();
    }
    server::Levers& Levers() { return server->TestLevers(); }
    void EndLastRoom(const server::RoomOutcome& outcome) { m_listener->OnMatchEnded(rooms.back().matchId, outcome); }

    void Open(const server::RoomOrder& order, server::RoomListener& listener) override {
        if (std::exchange(failsToOpen, false)) throw std::runtime_error("no room");
        rooms.push_back(order);
        m_listener = &listener;
    }
    bool Abandon(const std::string& matchId, const std::string& userId) override {
        abandoned.push_back(userId);
        return waitsInVain && matchId == rooms.back().matchId;
    }
    std::string AddressFor(const std::string&) const override { return "relay"; }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("corvane-" + services::RandomHex(8));
    server::Settings settings;
    std::unique_ptr<server::Server> server;
    int64_t now = 1'796'083'200'000;  // 2026-12-01, a day into the second season
    int64_t foughtFor = 0;            // time of which the date knows nothing
    std::string log;
    std::vector<server::RoomOrder> rooms;
    std::vector<std::string> abandoned;  // by whom a room was
    bool waitsInVain = false;            // for them
    bool failsToOpen = false;            // the next room

private:
    server::RoomListener* m_listener = nullptr;
};

// Speaks the server's messages by hand.
class TestClient {
public:
    explicit TestClient(TestServer& host, std::string address = "here") : m_host(host), m_address(std::move(address)) {
        Connect();
    }
    TestClient(const TestClient&) = delete;
    ~TestClient() { Disconnect(); }

    void OpenWithoutGreeting() {
        Disconnect();
        inbox.clear();
        m_server = m_host.server.get();
        const auto id = m_server->Connect({m_address, "http://files.invalid/",
                                           [this](std::string text) { inbox.push_back(Json::Parse(text).value()); },
                                           [this] { isOpen = false; }});
        isOpen = id.has_value();
        m_connection = id.value_or(0);
    }
    // The server's greeting; null when it closed the connection.
    Json Connect() {
        OpenWithoutGreeting();
        return Greet();
    }
    Json Greet() {
        SendText(Json::Object({{"type", "connect"}, {"token", token}, {"client", client}}).ToText());
        return Take("connected");
    }
    void Disconnect() {
        if (isOpen && m_server == m_host.server.get()) m_server->Disconnect(m_connection);
        isOpen = false;
    }
    void RestartServer() {
        Disconnect();
        m_host.Restart();
        Connect();
    }

    void SendText(std::string_view text) { m_host.server->Receive(m_connection, text); }
    void Send(std::string_view key, const Json& attributes = {}) {
        SendText(
            Json::Object({{"type", "request"}, {"id", ++m_lastId}, {"key", key}, {"attributes", attributes}}).ToText());
    }
    // The whole answer; null when none came at once.
    Json Ask(std::string_view key, const Json& attributes = {}) {
        Send(key, attributes);
        const Json answer = Take("answer");
        if (answer.Has("token")) {
            token = answer["token"].AsString();
            userId = answer["userId"].AsString();
        }
        return answer["body"];
    }
    std::string ErrorOf(std::string_view key, const Json& attributes = {}) {
        return Ask(key, attributes).Get("error")["error"].AsString();
    }
    // The script data of an event that must succeed.
    Json Do(std::string_view key, const Json& attributes = {}) {
        const Json body = Ask(key, attributes);
        if (body.Has("error") || !body["scriptData"].Has("SERVER_TIME")) {
            throw std::runtime_error(std::string(key) + " answered " + body.ToText());
        }
        return body["scriptData"];
    }

    Json Register(const std::string& name) {
        return Ask(".registration", Json::Object({{"displayName", name}, {"userName", name}, {"password", "secret"}}));
    }
    Json PlayerData() { return Ask(".accountDetails"); }
    int64_t Gold() { return PlayerData()["currencies"]["softCurrency"].AsInt(); }
    // A ranked match against the computer; the pushed result.
    Json Fight(int winnerIdx) {
        const Json start = Do("Matchmaking_StartBotMatch", J("{'type': 1}"));
        Do("Matchmaking_OnMatchLoaded", Json::Object({{"matchId", start["botData"]["botMatchSessionId"]}}));
        m_host.foughtFor += 20 * kSecond;
        Do("Matchmaking_EndBotMatch",
           Json::Object({{"winnerIdx", winnerIdx}, {"playerScore", 1}, {"opponentScore", 1}}));
        return TakePush("matchResult");
    }

    // Removes the oldest message of that type from the inbox; null when there is none.
    Json Take(std::string_view type) { return TakeBy("type", type); }
    Json TakePush(std::string_view extCode) { return TakeBy("extCode", extCode).Get("data"); }

    std::vector<Json> inbox;
    std::string client;  // names the running program; older clients don't say
    std::string token;
    std::string userId;
    bool isOpen = false;

private:
    Json TakeBy(std::string_view member, std::string_view value) {
        const auto found =
            std::ranges::find_if(inbox, [&](const Json& one) { return one[member].AsString() == value; });
        if (found == inbox.end()) return {};
        Json message = std::move(*found);
        inbox.erase(found);
        return message;
    }

    TestServer& m_host;
    std::string m_address;
    server::Server* m_server = nullptr;
    server::ConnectionId m_connection = 0;
    int m_lastId = 0;
};

struct NewPlayer : TestClient {
    NewPlayer(TestServer& host, const std::string& name) : TestClient(host) { Register(name); }
};

}  // namespace server_test

namespace services {
inline void PrintTo(const Json& value, std::ostream* out) {
    *out << value.ToText();
}
}  // namespace services
