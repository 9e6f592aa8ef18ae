/*
 * Passes each call on to Core, which holds all of the server's state, so that users of the header
 * needn't know its members. CheckData stands apart and needs no server: it loads the data only to
 * collect what is wrong with it.
 */
#include "server/server.h"

#include <sstream>

#include "server/core.h"

namespace server {

Server::Server(Settings settings, MatchRooms& rooms) : m_core(std::make_unique<Core>(std::move(settings), rooms)) {}

// Defined here because the unique_ptr can delete Core only where that type is complete.
Server::~Server() = default;

std::optional<ConnectionId> Server::Connect(Link link) {
    return m_core->Connect(std::move(link));
}

void Server::Receive(ConnectionId connection, std::string_view message) {
    m_core->Receive(connection, message);
}

size_t Server::LongestMessageFrom(ConnectionId connection) const {
    return m_core->LongestMessageFrom(connection);
}

void Server::Disconnect(ConnectionId connection) {
    m_core->Forget(connection);
}

void Server::Tick() {
    m_core->Tick();
}

void Server::PushToAll(std::string_view extCode) {
    m_core->PushToAll(extCode);
}

int64_t Server::Now() {
    return m_core->Now();
}

Levers& Server::TestLevers() {
    return *m_core;
}

// Splits the loader's error text into lines; an empty result means that loading succeeded.
// Exceptions of other kinds reach the caller.
std::vector<std::string> CheckData(const std::filesystem::path& contentFolder) {
    std::vector<std::string> faults;
    try {
        LoadGameData(contentFolder);
    } catch (const std::runtime_error& error) {
        std::istringstream lines(error.what());
        for (std::string line; std::getline(lines, line);) faults.push_back(line);
    }
    return faults;
}

}  // namespace server
