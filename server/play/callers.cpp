#include "server/play/callers.h"

#include <algorithm>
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

bool Callers::IsConnected(std::string_view userId) const {
    return !userId.empty() &&
           std::ranges::any_of(m_callers, [&](const auto& entry) { return entry.second.userId == userId; });
}

void Callers::Send(ConnectionId id, const Json& message) {
    if (Caller* caller = Find(id)) caller->link.send(message.ToText());
}

void Callers::SendToPlayer(std::string_view userId, const std::string& text) {
    if (userId.empty()) return;
    for (auto& [id, caller] : m_callers) {
        if (caller.userId == userId) caller.link.send(text);
    }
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
