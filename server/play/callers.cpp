#include "server/play/callers.h"

#include <cmath>

#include "server/data/day.h"

namespace server {

int64_t Caller::DayAt(int64_t time) const {
    return (time + std::llround(clockOffsetHours * kMillisecondsAnHour)) / kMillisecondsADay;
}

Caller& Callers::Add(Link link) {
    Caller& caller = m_callers[++m_lastId];
    caller.id = m_lastId;
    caller.link = std::move(link);
    return caller;
}

Caller* Callers::Find(ConnectionId id) {
    const auto found = m_callers.find(id);
    return found == m_callers.end() ? nullptr : &found->second;
}

void Callers::Remove(ConnectionId id) {
    if (Caller* const caller = Find(id)) SetUser(*caller, {});
    m_callers.erase(id);
}

void Callers::SetUser(Caller& caller, std::string userId) {
    if (userId == caller.userId) return;
    if (const auto before = m_byUser.find(caller.userId); before != m_byUser.end()) {
        std::erase(before->second, caller.id);
        if (before->second.empty()) m_byUser.erase(before);
    }
    if (!userId.empty()) m_byUser[userId].push_back(caller.id);
    caller.userId = std::move(userId);
}

std::vector<ConnectionId> Callers::ConnectionsOf(std::string_view userId) const {
    const auto found = m_byUser.find(userId);
    return found == m_byUser.end() ? std::vector<ConnectionId>() : found->second;
}

std::vector<ConnectionId> Callers::ConnectionsOfClient(std::string_view client) const {
    std::vector<ConnectionId> connections;
    for (const auto& [id, caller] : m_callers) {
        if (!client.empty() && caller.client == client) connections.push_back(id);
    }
    return connections;
}

void Callers::Send(ConnectionId id, const Json& message) {
    if (Caller* caller = Find(id)) caller->link.send(message.ToText());
}

void Callers::SendToPlayer(std::string_view userId, const std::string& text) {
    for (const ConnectionId id : ConnectionsOf(userId)) m_callers.at(id).link.send(text);
}

void Callers::Push(std::string_view userId, std::string_view extCode, Json data) {
    SendToPlayer(userId, Json::Object({{"type", "push"}, {"extCode", extCode}, {"data", std::move(data)}}).ToText());
}

void Callers::PushToAll(std::string_view extCode, const Json& data) {
    const std::string text = Json::Object({{"type", "push"}, {"extCode", extCode}, {"data", data}}).ToText();
    for (auto& [id, caller] : m_callers) {
        if (!caller.userId.empty()) caller.link.send(text);
    }
}

}  // namespace server
