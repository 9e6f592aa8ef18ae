#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "server/match_rooms.h"

// The messages, each one JSON object.
//
// From the client:
//   {"type": "connect", "apiKey", "apiSecret", "token", "client"}
//                                                            first, and once; "token" may be empty. "client" names the
//                                                            running program: its older connections end
//   {"type": "request", "id": N, "key", "attributes": {}}    "key" is an event key, or one of these:
//       ".registration"       displayName, userName, password, scriptData {}
//       ".authentication"     userName, password
//       ".socialConnect"      platform ("GY" or "FB"), credential, displayName, swap (0 or 1)
//       ".accountDetails"
//       ".changeUserDetails"  displayName; or userName and newPassword
//       ".propertySet"        shortCode
//       ".matchmaking"        shortCode, matchGroup, action
//   {"type": "endSession"}                                   the token is forgotten; no answer
//
// From the server:
//   {"type": "connected", "userId", "tokenRefused": bool}    "userId" is empty without a session
//   {"type": "answer", "id": N, "body": {}}                  "body" is the answer's whole JSON: "scriptData", "error"
//                                                            {"error": text} when it failed, and its own members. A
//                                                            good sign-in has "token" and "userId" beside "body"
//                                                            also has "profiler" {milliseconds, queries {table: count}}
//                                                            for developers
//   {"type": "push", "extCode", "data": {}}
//   {"type": "sessionTerminated"}
//   {"type": "matchFound", "body": {matchId, participants [{userId, peerId, displayName}], relayAddress, matchToken}}
//   {"type": "matchNotFound", "messageId"}
namespace server {

inline constexpr size_t kMaxRequestBytes = 64 * 1024;
inline constexpr size_t kMaxReplayBytes = 128 * 1024;                           // a battle with overtime takes 6 KB
inline constexpr size_t kMaxMessageBytes = 2 * 1024 * 1024 + kMaxRequestBytes;  // in either direction

using ConnectionId = uint64_t;

// A transport's end of one connection. Neither function may call back into the server.
struct Link {
    std::string address;      // the client's host, without a port: failed sign-ins are slowed by it
    std::string fileAddress;  // by which this client reaches the files; ends with "/"
    std::function<void(std::string message)> send;
    std::function<void()> close;  // the server has dropped the connection and forgotten it
};

struct Settings {
    std::filesystem::path database;       // empty: in memory
    std::filesystem::path contentFolder;  // holds server/ and resources/units/definitions.json
    std::string apiKey;
    std::string apiSecret;
    bool development = false;       // allows the DEV_ events
    bool tellsItsWork = false;      // what each event cost, for developers
    bool teachesNewPlayers = true;  // by the lessons, with few cards; else they know all from the start
    bool givesGifts = true;         // those of content/server/gifts.json, and what leagues left
    int passwordCost = 15;          // scrypt's N is 2 to this power; 4 does for tests
    bool hashPasswordsOnThread = false;
    size_t maxConnections = 1000;
    int requestsPerSecond = 50;  // of one player, who may save up four seconds' worth

    std::function<int64_t()> clock;        // Unix milliseconds; the system's when empty
    std::function<int64_t()> steadyClock;  // milliseconds from any start, which nobody can set; likewise
    // The platform id that a social credential proves. When empty, all are refused.
    std::function<std::optional<std::string>(std::string_view platform, std::string_view credential)> verifySocial;
    std::function<void(std::string_view line)> log;
};

class Levers;  // server/levers.h

// Accounts, rules and matchmaking, without a transport: whoever owns it carries its messages. One thread only.
class Server {
public:
    // Throws std::runtime_error when the data or the database can't be read. `rooms` must outlive the last call, and
    // must not tell of a room's end once the server is gone.
    Server(Settings settings, MatchRooms& rooms);
    ~Server();

    // Nothing when the server is full or offline; the link is not used then.
    std::optional<ConnectionId> Connect(Link link);
    // May send and close from inside the call. Unknown connections are ignored.
    void Receive(ConnectionId connection, std::string_view message);
    void Disconnect(ConnectionId connection);
    size_t LongestMessageFrom(ConnectionId connection) const;  // what is longer ends the connection
    // Time-outs, delayed requests and finished password hashes. Call it often; it is cheap when idle.
    void Tick();

    void PushToAll(std::string_view extCode);  // who are signed in

    int64_t Now();  // the clock, and what the levers have added to it; never earlier than before
    Levers& TestLevers();

private:
    class Core;
    std::unique_ptr<Core> m_core;
};

// What is wrong with the server's data below a content folder, a line for each fault.
std::vector<std::string> CheckData(const std::filesystem::path& contentFolder);

}  // namespace server
