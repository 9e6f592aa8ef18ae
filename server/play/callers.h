#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "server/server.h"
#include "services/json.h"

namespace server {

using services::Json;

// A connected client.
struct Caller {
    // A social id that was proved, but belongs to another player or would replace this one's.
    struct SocialConflict {
        std::string platform;
        std::string externalId;
    };

    ConnectionId id = 0;
    Link link;
    std::string userId;   // empty without a session; changed by Callers::SetUser
    std::string session;  // its token's hash
    std::string client;   // names one running program; empty if it doesn't say
    std::optional<SocialConflict> conflict;
    double clockOffsetHours = 0;

    int64_t DayAt(int64_t time) const;  // counted from 1970-01-01; it begins at the player's own midnight
};

// All connected clients, and the way to them.
class Callers {
public:
    Caller& Add(Link link);
    void Remove(ConnectionId id);
    Caller* Find(ConnectionId id);
    std::map<ConnectionId, Caller>& All() { return m_callers; }

    void SetUser(Caller& caller, std::string userId);
    std::vector<ConnectionId> ConnectionsOf(std::string_view userId) const;        // the first to sign in comes first
    std::vector<ConnectionId> ConnectionsOfClient(std::string_view client) const;  // oldest first; none without a name
    bool IsConnected(std::string_view userId) const { return m_byUser.contains(userId); }

    void Send(ConnectionId id, const Json& message);
    void SendToPlayer(std::string_view userId, const std::string& text);  // on all that player's connections
    void Push(std::string_view userId, std::string_view extCode, Json data);
    void PushToAll(std::string_view extCode, const Json& data);  // who are signed in

private:
    std::map<ConnectionId, Caller> m_callers;
    std::map<std::string, std::vector<ConnectionId>, std::less<>> m_byUser;
    ConnectionId m_lastId = 0;
};

}  // namespace server
