/*
 * Lets a running server be disturbed on purpose, and keeps a short record of what clients asked.
 * Requests to be lost, delayed or answered falsely are noted in m_mishaps under their key. The
 * other levers act at once on the shared world: its callers, sessions, connections and data files.
 */
#include "server/levers.h"

#include <stdexcept>

#include "server/accounts/sessions.h"
#include "server/core.h"

namespace server {

void Server::Core::LoseNextRequest(std::string key) {
    m_mishaps.emplace(std::move(key), Mishap{.losesRequest = true});
}

void Server::Core::LoseNextAnswer(std::string key) {
    m_mishaps.emplace(std::move(key), Mishap{.losesAnswer = true});
}

void Server::Core::DelayNext(std::string key, int64_t milliseconds) {
    m_mishaps.emplace(std::move(key), Mishap{.delay = milliseconds});
}

void Server::Core::FailNext(std::string key, Json error) {
    // A plain string is short for a refusal with that code, and is expanded to the full error. Any
    // other value goes into the answer as it is.
    if (error.IsString()) error = Refusal(error.AsString()).error;
    AnswerNextWith(std::move(key), Json::Object({{"error", error}}).ToText());
}

void Server::Core::AnswerNextWith(std::string key, std::string body) {
    m_mishaps.emplace(std::move(key), Mishap{.body = std::move(body)});
}

void Server::Core::Push(const std::string& userId, const std::string& extCode, Json data) {
    m_world.callers.Push(userId, extCode, std::move(data));
}

void Server::Core::SendText(const std::string& userId, const std::string& message) {
    m_world.callers.SendToPlayer(userId, message);
}

void Server::Core::EndSessions(const std::string& userId) {
    // Before the connections end, so that a client that returns at once doesn't find its old token
    // still in force.
    RefuseTokens(userId);
    for (auto& [id, caller] : m_world.callers.All()) {
        // Callers who haven't signed in have an empty id, and an empty argument would otherwise
        // match them all.
        if (!userId.empty() && caller.userId == userId) Terminate(caller);
    }
}

void Server::Core::RefuseTokens(const std::string& userId) {
    sessions::EndAllOf(m_world.database, userId);
}

void Server::Core::SetOffline(bool offline) {
    // Set before the lines are dropped. The loop takes the first line anew each time and relies on
    // Drop to remove it from m_lines; an iterator kept across the call could be invalid.
    m_offline = offline;
    while (offline && !m_lines.empty()) Drop(m_lines.begin()->first, "the server goes offline");
}

void Server::Core::ChangeData(const std::string& file, const std::function<void(Json&)>& edit) {
    // The edit works on a copy, so if it or the check throws, the data in use stays as it was.
    DataFiles files = m_world.data.Files();
    // The index operator below would add an empty file under a misspelt name.
    if (!files.contains(file)) throw std::runtime_error("no data file " + file);
    edit(files[file]);
    // Replaces all the data, so pointers and references taken from the old one must not be used
    // afterwards.
    m_world.data = CheckedGameData(std::move(files));
    m_world.changedFiles.insert(file);
}

std::vector<Levers::QueuedSearch> Server::Core::Queue() const {
    std::vector<QueuedSearch> queue;
    for (const Lobby::Search& search : m_world.lobby.searches) {
        queue.push_back({search.userId, search.shortCode, search.group});
    }
    return queue;
}

void Server::Core::Remember(const Caller& caller, const Request& request) {
    constexpr size_t kRemembered = 1000;
    constexpr size_t kLongestRemembered = 4096;
    const std::string& key = request.message["key"].AsString();
    if (key.empty()) return;
    // A long request is remembered by its key alone. The attributes are a copy, so erasing the
    // secrets leaves the request itself whole.
    Json attributes = request.bytes <= kLongestRemembered ? request.message["attributes"] : Json();
    for (const char* secret : {"password", "newPassword", "credential"}) {
        if (attributes.Has(secret)) attributes.Erase(secret);
    }
    // The oldest makes room, so the record stays at 1000 entries.
    if (m_seen.size() == kRemembered) m_seen.pop_front();
    m_seen.push_back({caller.userId, key.substr(0, Attribute::kIdBytes), std::move(attributes)});
}

}  // namespace server
