#pragma once

#include <filesystem>
#include <vector>

#include "server/host/files.h"
#include "server/relay/relay.h"
#include "server/server.h"

namespace server {

struct HostSettings {
    // The project's content and files, and a database in memory.
    static HostSettings Default();
    // The same with cheap password hashes, the development events, the clocks of the frame loop, and players who have
    // learnt all.
    static HostSettings ForTests();
    // Time passes with the frames.
    void UseEngineClock();

    Settings server;
    std::vector<std::filesystem::path> fileFolders;
    std::function<std::int64_t()> steadyClock;  // in milliseconds; the machine's when empty
};

// The whole backend, for a transport to carry: accounts and rules, the relay, and the files.
struct Host {
    explicit Host(const HostSettings& settings);
    void Tick();

    Relay relay;
    Server server;
    Files files;
};

}  // namespace server
