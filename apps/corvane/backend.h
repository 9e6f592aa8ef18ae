#pragma once

#include <string>

// What command_line.cpp explains.
struct BackendOptions {
    std::string serverAddress;
    std::string trustedCertificate;
    bool teachesNewPlayers = true;
};

// Gives the game its client of the backend: of the named server, or of one inside this process. The player's data
// folder must be open.
void InstallBackend(const BackendOptions& wanted);
