#include "server/network/network_server.h"

#include <unistd.h>

#include <algorithm>
#include <boost/asio/posix/stream_descriptor.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http/read.hpp>
#include <boost/beast/websocket/rfc6455.hpp>
#include <deque>
#include <iterator>
#include <map>
#include <set>
#include <utility>

#include "engine/base/error.h"
#include "engine/base/guard.h"
#include "engine/base/log.h"
#include "server/network/relay_socket.h"
#include "services/json.h"
#include "services/network/socket_stream.h"
#include "services/web_address.h"

namespace server {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::ip::tcp;
using beast::error_code;

// Of what waits for a session. The rest lies here, where it is counted: the system's buffers grow to megabytes.
const asio::detail::socket_option::integer<IPPROTO_TCP, TCP_NOTSENT_LOWAT> c_mostInSystem(64 * 1024);

class NetworkServer::Listener {
public:
    Listener(const HostSettings& hostSettings, const NetworkSettings& network);
    void Poll(std::chrono::milliseconds wait);
    std::string Scheme() const { return tls ? "https://" : "http://"; }

    // All who come from one address.
    struct Clients {
        std::set<Connection*> connections;
        size_t unsentBytes = 0;
    };

    const NetworkSettings settings;
    std::optional<Host> host;  // from the constructor's end on
    std::map<std::string, Clients> clientsByAddress;
    size_t openSockets = 0;
    std::optional<asio::ssl::context> tls;
    asio::io_context io;  // owns the connections, which use all of the above until they end
    tcp::acceptor acceptor{io};

private:
    void SetUpTls();
    services::EnetHost Listen();  // for TCP; answers the relay's port
    void AcceptNext();
    void WakeForPackets();
    void LookAround();
    void TellOfMaintenance();
    void TellOfEndedCertificate();

    std::optional<RelaySocket> m_relaySocket;
    asio::posix::stream_descriptor m_packetsArrived{io};
    asio::steady_timer m_acceptPause{io};
    bool m_waitsForPackets = false;
    std::chrono::steady_clock::time_point m_nextLook;
    bool m_isUp = true;
    bool m_isStatusReadable = true;
    bool m_hasCertificateEnded = false;
};

// One client's socket: a single file, or a session. It lives while one of its operations is under way.
class NetworkServer::Connection : public std::enable_shared_from_this<Connection> {
public:
    Connection(Listener& listener, tcp::socket socket, const std::string& address)
        : m_listener(listener),
          m_clients(listener.clientsByAddress.try_emplace(address).first),
          m_socket(std::move(socket), listener.tls ? &*listener.tls : nullptr),
          m_deadline(listener.io) {
        Neighbours().connections.insert(this);
        ++m_listener.openSockets;
    }
    ~Connection() {
        Neighbours().unsentBytes -= m_unsentBytes;
        Neighbours().connections.erase(this);
        if (Neighbours().connections.empty()) m_listener.clientsByAddress.erase(m_clients);
        --m_listener.openSockets;
    }

    void Start() {
        CloseAfter(m_listener.settings.handshakeTime);
        if (!Stream().tls) return ReadRequest();
        Stream().tls->async_handshake(asio::ssl::stream_base::server, [self = shared_from_this()](error_code error) {
            if (!error) self->ReadRequest();
        });
    }

private:
    static constexpr size_t c_chunkBytes = 64 * 1024;

    services::SocketStream& Stream() { return m_socket.next_layer(); }
    Listener::Clients& Neighbours() { return m_clients->second; }  // and this one

    void CloseAfter(std::chrono::milliseconds time) {
        m_deadline.expires_after(time);
        m_deadline.async_wait([weak = weak_from_this()](error_code cancelled) {
            if (const auto self = weak.lock(); self && !cancelled) self->Stream().Close();
        });
    }

    void ReadRequest() {
        http::async_read(Stream(), m_received, m_request, [self = shared_from_this()](error_code error, size_t) {
            if (error) return;
            const auto& request = self->m_request.get();
            if (request.target() == services::c_sessionPath && beast::websocket::is_upgrade(request)) {
                // Only a web page sends one: it would speak with the rights of whoever looks at it.
                if (request.count(http::field::origin) > 0) return self->Respond("403 Forbidden", {});
                return self->Upgrade();
            }
            if (request.method() != http::verb::get) return self->Respond("405 Method Not Allowed", {});
            std::optional<Files::Answer> file = self->m_listener.host->files.Get(request.target());
            if (!file) return self->Respond("404 Not Found", {});
            self->Respond("200 OK", std::move(*file));
        });
    }

    void Respond(const std::string& status, Files::Answer file) {
        m_file = std::move(file);
        m_chunk = "HTTP/1.1 " + status + "\r\nConnection: close\r\nContent-Length: " + std::to_string(m_file.size);
        if (m_file.content) m_chunk += "\r\nContent-Type: " + m_file.contentType;
        m_chunk += "\r\n\r\n";
        WriteChunk();
    }

    void WriteChunk() {
        CloseAfter(m_listener.settings.lostAfter);
        asio::async_write(Stream(), asio::buffer(m_chunk), [self = shared_from_this()](error_code error, size_t) {
            if (!error && self->ReadChunk()) self->WriteChunk();
        });
    }

    bool ReadChunk() {
        m_chunk.resize(std::min<std::uint64_t>(m_file.sizeToSend, c_chunkBytes));
        m_file.sizeToSend -= m_chunk.size();
        return !m_chunk.empty() && m_file.content->read(m_chunk.data(), static_cast<std::streamsize>(m_chunk.size()));
    }

    void Upgrade() {
        const auto named = services::WebAddress::Parse(m_request.get()[http::field::host]);
        if (!named) return Respond("400 Bad Request", {});
        const NetworkSettings& settings = m_listener.settings;
        m_socket.set_option(beast::websocket::stream_base::timeout{settings.handshakeTime, settings.lostAfter, true});
        m_socket.read_message_max(kMaxRequestBytes);
        // Of a long message: between two of them pings are answered. Thousands would cost the client its time.
        m_socket.write_buffer_bytes(16 * 1024);
        error_code ignored;
        Stream().socket.set_option(c_mostInSystem, ignored);
        m_received.clear();
        const std::string fileAddress = m_listener.Scheme() + named->HostAndPort() + "/";
        m_socket.async_accept(m_request.get(), [self = shared_from_this(), fileAddress](error_code error) {
            if (!error) self->BeginSession(fileAddress);
        });
    }

    void BeginSession(const std::string& fileAddress) {
        Link link{m_clients->first, fileAddress, {}, {}};
        link.send = [weak = weak_from_this()](std::string message) {
            if (const auto self = weak.lock()) self->Send(std::move(message));
        };
        link.close = [weak = weak_from_this()] {
            if (const auto self = weak.lock()) self->GiveUp();
        };
        const std::optional<ConnectionId> id = m_listener.host->server.Connect(std::move(link));
        if (id) ReadMessage(*id);
    }

    void ReadMessage(ConnectionId id) {
        m_socket.async_read(m_received, [self = shared_from_this(), id](error_code error, size_t) {
            if (!error && self->Pass(id)) return self->ReadMessage(id);
            self->Stream().Close();
            self->m_listener.host->server.Disconnect(id);
        });
    }

    bool Pass(ConnectionId id) {
        if (!std::exchange(m_hasSpoken, true)) m_deadline.cancel();  // the handshake ends with the first message
        const beast::flat_buffer message = std::move(m_received);
        const std::string_view text(static_cast<const char*>(message.data().data()), message.size());
        Server& server = m_listener.host->server;
        const bool received = engine::Guarded(nullptr, "a client's message", [&] { server.Receive(id, text); });
        m_socket.read_message_max(server.LongestMessageFrom(id));
        return received;
    }

    void Send(std::string message) {
        if (!Stream().socket.is_open()) return;
        const NetworkSettings& settings = m_listener.settings;
        if (m_unsentBytes + message.size() > settings.maxUnsentBytes) return GiveUp();
        m_unsentBytes += message.size();
        Neighbours().unsentBytes += message.size();
        m_unsent.push_back(std::move(message));
        if (m_unsent.size() == 1) WriteNext();
        if (!std::exchange(m_isWatched, true)) WatchFor(settings.lostAfter);
        if (Neighbours().unsentBytes <= settings.maxUnsentBytesPerAddress) return;
        (*std::ranges::max_element(Neighbours().connections, {}, &Connection::m_unsentBytes))->GiveUp();
    }

    // Whoever takes nothing of what waits for him is as good as gone, whatever he still says.
    void WatchFor(std::chrono::steady_clock::duration time) {
        m_deadline.expires_after(time);
        m_deadline.async_wait([weak = weak_from_this()](error_code cancelled) {
            const auto self = weak.lock();
            if (!self || cancelled || !self->Stream().socket.is_open()) return;
            self->m_isWatched = !self->m_unsent.empty();
            if (!self->m_isWatched) return;
            const auto end = self->Stream().lastWrite + self->m_listener.settings.lostAfter;
            const auto left = end - std::chrono::steady_clock::now();
            left.count() > 0 ? self->WatchFor(left) : self->GiveUp();
        });
    }

    // At once, and without a goodbye: the WebSocket's own would read beside ReadMessage, and whoever goes on talking
    // could mix them up. What waits is let go, but for the message that may be under way.
    void GiveUp() {
        Stream().Close();
        if (!m_unsent.empty()) m_unsent.resize(1);
        Neighbours().unsentBytes -= std::exchange(m_unsentBytes, 0);
    }

    void WriteNext() {
        if (m_unsent.empty()) return;
        m_socket.async_write(asio::buffer(m_unsent.front()), [self = shared_from_this()](error_code error, size_t) {
            if (error || !self->Stream().socket.is_open()) return self->GiveUp();
            self->m_unsentBytes -= self->m_unsent.front().size();
            self->Neighbours().unsentBytes -= self->m_unsent.front().size();
            self->m_unsent.pop_front();
            self->WriteNext();
        });
    }

    Listener& m_listener;
    std::map<std::string, Listener::Clients>::iterator m_clients;
    services::WebSocket m_socket;
    asio::steady_timer m_deadline;
    beast::flat_buffer m_received;
    http::request_parser<http::empty_body> m_request;  // takes 8 KB of header and no body

    Files::Answer m_file;
    std::string m_chunk;

    std::deque<std::string> m_unsent;
    size_t m_unsentBytes = 0;
    bool m_isWatched = false;  // while something waits, and somewhat longer
    bool m_hasSpoken = false;
};

NetworkServer::Listener::Listener(const HostSettings& hostSettings, const NetworkSettings& network)
    : settings(network) {
    if (!settings.certificate.empty()) SetUpTls();
    services::EnetHost relayPort = Listen();
    host.emplace(hostSettings);  // only now: it upgrades the database, which an older server may still be using
    const RelaySocket::Limits limits{settings.maxUnsentBytes, static_cast<std::uint32_t>(settings.lostAfter.count())};
    m_relaySocket.emplace(host->relay, std::move(relayPort), limits);
    m_packetsArrived.assign(::dup(m_relaySocket->Descriptor()));
    AcceptNext();
}

void NetworkServer::Listener::SetUpTls() {
    tls.emplace(asio::ssl::context::tls_server);
    SSL_CTX_set_min_proto_version(tls->native_handle(), TLS1_2_VERSION);
    error_code error;
    tls->use_certificate_chain_file(settings.certificate, error);
    if (error) throw engine::Error(settings.certificate.string() + " holds no certificate");
    tls->use_private_key_file(settings.privateKey, asio::ssl::context::pem, error);
    if (error) throw engine::Error(settings.privateKey.string() + " holds no key for that certificate");
}

services::EnetHost NetworkServer::Listener::Listen() {
    error_code error;
    const auto address = asio::ip::make_address_v4(settings.address, error);
    if (error) throw engine::Error("\"" + settings.address + "\" is no IPv4 address");
    if (!address.is_loopback() && !tls) {
        throw engine::Error("listening on " + settings.address + " needs a certificate and its key");
    }
    // Any free TCP port may be taken for UDP.
    for (int attempts = settings.port == 0 ? 20 : 1; attempts > 0; --attempts) {
        acceptor = tcp::acceptor(io, tcp::v4());
        acceptor.set_option(tcp::acceptor::reuse_address(true));
        acceptor.bind({address, settings.port}, error);
        if (!error) acceptor.listen(tcp::acceptor::max_listen_connections, error);
        if (error) continue;
        services::EnetHost relayPort = RelaySocket::Listen(settings.address, acceptor.local_endpoint().port(),
                                                           {.perAddress = settings.maxSocketsPerAddress});
        if (relayPort) return relayPort;
    }
    throw engine::Error("cannot listen on " + settings.address + ":" + std::to_string(settings.port) + ": " +
                        (error ? error.message() : "the UDP port is taken"));
}

void NetworkServer::Listener::AcceptNext() {
    acceptor.async_accept([this](error_code error, tcp::socket socket) {
        if (error) {  // out of descriptors, most likely: asking again at once would only spin
            m_acceptPause.expires_after(std::chrono::milliseconds(100));
            return m_acceptPause.async_wait([this](error_code) { AcceptNext(); });
        }
        AcceptNext();
        const std::string address = socket.remote_endpoint(error).address().to_string();
        if (error || openSockets >= settings.maxSockets) return;
        const auto neighbours = clientsByAddress.find(address);
        if (neighbours != clientsByAddress.end() &&
            neighbours->second.connections.size() >= settings.maxSocketsPerAddress) {
            return;
        }
        socket.set_option(tcp::no_delay(true), error);
        std::make_shared<Connection>(*this, std::move(socket), address)->Start();
    });
}

void NetworkServer::Listener::WakeForPackets() {
    if (std::exchange(m_waitsForPackets, true)) return;
    m_packetsArrived.async_wait(asio::posix::descriptor_base::wait_read,
                                [this](error_code) { m_waitsForPackets = false; });
}

// By clients, who take any other file for a long maintenance.
static bool CanBeRead(const services::Json& status) {
    const auto isWhole = [&](const char* key) { return status[key].IsNull() || status[key].IsInt(); };
    const services::Json& pullRate = status["PullRate"];
    return status.IsObject() && isWhole("ServerState") && isWhole("EstTimeUp") &&
           (pullRate.IsNull() || pullRate.IsNumber());
}

// Clients say why they don't connect in their own log only.
void NetworkServer::Listener::TellOfEndedCertificate() {
    const X509* const certificate = tls ? SSL_CTX_get0_certificate(tls->native_handle()) : nullptr;
    if (!certificate || m_hasCertificateEnded || X509_cmp_current_time(X509_get0_notAfter(certificate)) > 0) return;
    m_hasCertificateEnded = true;
    engine::Log(engine::LogLevel::Error,
                "nobody can connect: " + settings.certificate.string() + " has ended. Renew it, then restart");
}

// Whoever starts a client reads the status file himself; whoever plays is told.
void NetworkServer::Listener::TellOfMaintenance() {
    const std::optional<Files::Answer> file = host->files.Get("/corvane/live/config/config.json");
    const std::string text = file ? std::string(std::istreambuf_iterator(*file->content), {}) : "";
    const services::Json status = services::Json::Parse(text).value_or(services::Json());
    const bool wasReadable = std::exchange(m_isStatusReadable, CanBeRead(status));
    if (wasReadable && !m_isStatusReadable) {
        engine::Log(engine::LogLevel::Error,
                    "nobody can start the game: corvane/live/config/config.json is missing or damaged");
    }
    const bool wasUp = std::exchange(m_isUp, status.Get("ServerState").AsInt(1) == 1);
    if (wasUp && !m_isUp) host->server.PushToAll("ServerUnderMaintenance");
}

void NetworkServer::Listener::LookAround() {
    const auto now = std::chrono::steady_clock::now();
    if (now < m_nextLook) return;
    m_nextLook = now + std::chrono::seconds(1);
    TellOfMaintenance();
    TellOfEndedCertificate();
}

void NetworkServer::Listener::Poll(std::chrono::milliseconds wait) {
    // However busy the sessions are, the matches' clocks go on.
    constexpr int c_mostStepsAtOnce = 256;
    constexpr std::chrono::milliseconds c_longestAtOnce{20};
    WakeForPackets();
    if (wait.count() > 0) io.run_one_for(wait);
    const auto end = std::chrono::steady_clock::now() + c_longestAtOnce;
    for (int steps = 0; steps < c_mostStepsAtOnce && std::chrono::steady_clock::now() < end; ++steps) {
        if (io.poll_one() == 0) break;
    }
    m_relaySocket->Receive();
    LookAround();
    host->Tick();
    m_relaySocket->Flush();
}

NetworkServer::NetworkServer(const HostSettings& host, const NetworkSettings& network)
    : m_listener(std::make_unique<Listener>(host, network)) {}

NetworkServer::~NetworkServer() = default;

void NetworkServer::Poll(std::chrono::milliseconds wait) {
    m_listener->Poll(wait);
}

std::string NetworkServer::Address() const {
    return m_listener->Scheme() + m_listener->settings.address + ":" + std::to_string(Port());
}

std::uint16_t NetworkServer::Port() const {
    return m_listener->acceptor.local_endpoint().port();
}

size_t NetworkServer::UnsentBytes() const {
    size_t bytes = 0;
    for (const auto& [address, clients] : m_listener->clientsByAddress) bytes += clients.unsentBytes;
    return bytes;
}

Host& NetworkServer::GetHost() {
    return *m_listener->host;
}

}  // namespace server
