#pragma once

#include <memory>

#include "server/host/host.h"
#include "services/backend/transport.h"
#include "services/frame_callback.h"

namespace server {

// A backend inside the client's process: it runs with the frames and opens no socket. Any number of clients may use it
// as their transport.
class OwnServer : public services::Transport, public std::enable_shared_from_this<OwnServer> {
public:
    // Starts one, and installs a client of it as BackendClient::Current(). Both last until a process reset.
    //
    //     server::OwnServer& own = server::OwnServer::Install(server::HostSettings::ForTests());
    //     services::BackendClient::Current().Initialise();
    //     services::BackendClient second(own.shared_from_this(), anotherFolder);
    static OwnServer& Install(HostSettings settings = ForPlayer());
    static std::shared_ptr<OwnServer> Start(HostSettings settings);
    static HostSettings ForPlayer();  // its database lies in the data folder

    // Each has levers for tests.
    Server& GetServer() { return m_host->server; }
    Relay& GetRelay() { return m_host->relay; }
    Files& GetFiles() { return m_host->files; }
    // As if its process were killed and started again. A database in memory is lost.
    void Restart();

    std::unique_ptr<services::Channel> OpenSession() override;
    std::unique_ptr<services::Channel> OpenRelay(const std::string& relayAddress) override;
    std::string FileAddress() const override;
    bool IsOnThisMachine() const override { return true; }

private:
    class Pipe;
    explicit OwnServer(HostSettings settings);

    HostSettings m_settings;
    std::shared_ptr<Host> m_host;
    services::FrameCallback m_everyFrame;
};

}  // namespace server
