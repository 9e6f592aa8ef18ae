/*
 * Runs a whole host inside the client's process and takes the place of the network. Each channel
 * is a Pipe: what the client sends is a direct call into the host, and what the host sends waits
 * in an inbox until the client asks for it. Start also has file requests answered from the host's
 * files. Pipes and the file handler hold weak pointers, so they don't keep an old host or server
 * alive, and its end looks like a lost connection. A frame callback gives the host its ticks.
 */
#include "server/host/own_server.h"

#include <deque>

#include "engine/base/log.h"
#include "engine/device/data_folder.h"
#include "services/backend/backend_client.h"
#include "services/web_request.h"

namespace server {
namespace {

services::WebResponse ResponseFrom(const Files& files, std::string_view target) {
    const std::optional<Files::Answer> answer = files.Get(target);
    if (!answer) return {404, {}, {}};
    std::string body(answer->sizeToSend, '\0');
    answer->content->read(body.data(), static_cast<std::streamsize>(body.size()));
    // Measured against the full size, not the size to send. A file of 1000 bytes that is cut to
    // 300 gives status 200, those 300 bytes and an error text, as a broken transfer would.
    const bool isWhole = static_cast<std::uint64_t>(answer->content->gcount()) == answer->size;
    return {200, std::move(body), isWhole ? "" : "Transferred a partial file"};
}

}  // namespace

// The host works on a message at once; what it sends back waits here for the client.
class OwnServer::Pipe : public services::Channel {
public:
    // Shared between the pipe and the host's callbacks, so the host can still write here after the
    // client has dropped the pipe.
    struct Inbox {
        std::deque<std::string> messages;
        bool closed = false;
    };

    explicit Pipe(std::weak_ptr<Host> host) : m_host(std::move(host)) {}
    ~Pipe() override {
        // A pipe that the host has closed, or whose host is gone, has nobody to tell.
        if (IsOpen()) hangUp(*m_host.lock());
    }

    void Send(std::string message, services::Delivery) override {
        // Answers may already lie in the inbox when this returns. A message to a closed pipe is
        // dropped silently.
        if (IsOpen()) pass(*m_host.lock(), message);
    }
    std::optional<std::string> Receive() override {
        if (inbox->messages.empty()) return std::nullopt;
        std::string message = std::move(inbox->messages.front());
        inbox->messages.pop_front();
        return message;
    }
    // What arrived before the closing can still be read; the channel counts as lost once that is
    // used up.
    bool IsLost() const override { return !IsOpen() && inbox->messages.empty(); }

    const std::shared_ptr<Inbox> inbox = std::make_shared<Inbox>();
    // Set after connecting, as both need the id or handle that Connect gives. Until then nothing
    // may be sent through the pipe.
    std::function<void(Host&, std::string_view)> pass;
    std::function<void(Host&)> hangUp;

private:
    bool IsOpen() const { return !inbox->closed && !m_host.expired(); }

    std::weak_ptr<Host> m_host;
};

OwnServer::OwnServer(HostSettings settings)
    : m_settings(std::move(settings)), m_host(std::make_shared<Host>(m_settings)) {
    m_everyFrame.Start([this] {
        if (m_host) m_host->Tick();
    });
}

OwnServer& OwnServer::Install(HostSettings settings) {
    const std::shared_ptr<OwnServer> own = Start(std::move(settings));
    services::BackendClient::Install(own);
    return *own;
}

std::shared_ptr<OwnServer> OwnServer::Start(HostSettings settings) {
    // The constructor is private, so std::make_shared can't reach it.
    std::shared_ptr<OwnServer> own(new OwnServer(std::move(settings)));
    services::WebRequest::ServeLocally([weak = std::weak_ptr(own)](std::string_view target) {
        const std::shared_ptr<OwnServer> alive = weak.lock();
        // Status 0 stands for no connection at all, unlike the 404 for a file that isn't there.
        if (!alive || !alive->m_host) return services::WebResponse{0, {}, "Cannot connect to destination host"};
        return ResponseFrom(alive->GetFiles(), target);
    });
    return own;
}

HostSettings OwnServer::ForPlayer() {
    HostSettings settings = HostSettings::Default();
    settings.server.database = engine::DataFolder::Path() / "server.db";
    settings.server.log = [](std::string_view line) { engine::Log(engine::LogLevel::Info, line); };
    settings.UseEngineClock();
    return settings;
}

void OwnServer::Restart() {
    // A plain assignment would build the new host while the old one still had the database open.
    // The old pipes lose their host here and don't pass to the new one. Levers set on the old
    // files are gone as well.
    m_host.reset();  // lets go of the database first
    m_host = std::make_shared<Host>(m_settings);
}

std::unique_ptr<services::Channel> OwnServer::OpenSession() {
    auto pipe = std::make_unique<Pipe>(m_host);
    Link link{"local", FileAddress(), {}, {}};
    // Holds the inbox and not the pipe, since messages may come while Connect is still running.
    link.send = [inbox = pipe->inbox](std::string message) { inbox->messages.push_back(std::move(message)); };
    link.close = [inbox = pipe->inbox] { inbox->closed = true; };
    const std::optional<ConnectionId> id = GetServer().Connect(std::move(link));
    // Without an id the pipe is closed from the start. That also keeps the two functions below
    // from running, which would read the empty id.
    if (!id) pipe->inbox->closed = true;
    pipe->pass = [id](Host& host, std::string_view message) { host.server.Receive(*id, message); };
    pipe->hangUp = [id](Host& host) { host.server.Disconnect(*id); };
    return pipe;
}

// There is one relay in this process, so the address makes no difference.
std::unique_ptr<services::Channel> OwnServer::OpenRelay(const std::string&) {
    auto pipe = std::make_unique<Pipe>(m_host);
    const PeerHandle peer = GetRelay().Connect({[inbox = pipe->inbox](std::string packet, services::Delivery) {
                                                    inbox->messages.push_back(std::move(packet));
                                                },
                                                [inbox = pipe->inbox] { inbox->closed = true; }});
    pipe->pass = [peer](Host& host, std::string_view packet) { host.relay.Receive(peer, packet); };
    pipe->hangUp = [peer](Host& host) { host.relay.Disconnect(peer); };
    return pipe;
}

std::string OwnServer::FileAddress() const {
    return std::string(services::c_localFileAddress);
}

}  // namespace server
