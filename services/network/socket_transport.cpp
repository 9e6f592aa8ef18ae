#include "services/network/socket_transport.h"

#include <algorithm>
#include <boost/asio/connect.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <future>
#include <list>
#include <thread>
#include <vector>

#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/time/loop.h"
#include "services/network/mailbox.h"
#include "services/network/relay_connection.h"
#include "services/network/socket_stream.h"
#include "services/web_address.h"

namespace services {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
using asio::ip::tcp;
using beast::error_code;

constexpr size_t c_longestServerMessage = 16 * 1024 * 1024;
constexpr std::chrono::milliseconds c_timeForLastWords{200};

// Lives on the network thread, for as long as one of its operations is under way.
class SessionConnection : public std::enable_shared_from_this<SessionConnection> {
public:
    SessionConnection(asio::io_context& io, asio::ssl::context* tls, WebAddress address,
                      std::chrono::milliseconds lostAfter, std::shared_ptr<Mailbox> mailbox)
        : m_address(std::move(address)), m_mailbox(std::move(mailbox)), m_resolver(io), m_socket(tcp::socket(io), tls) {
        m_socket.set_option(beast::websocket::stream_base::timeout{lostAfter, lostAfter, /*keep_alive_pings=*/true});
        m_socket.read_message_max(c_longestServerMessage);
        m_socket.auto_fragment(false);
    }
    ~SessionConnection() { m_mailbox->lost = true; }

    void Start() {
        m_resolver.async_resolve(m_address.host, std::to_string(m_address.port),
                                 [self = shared_from_this()](error_code error, const auto& endpoints) {
                                     if (!error && !self->m_mailbox->abandoned) self->Connect(endpoints);
                                 });
    }

    void OnMail() {
        if (m_open) return WriteNext();
        if (m_mailbox->abandoned) Stream().Close();
    }

private:
    SocketStream& Stream() { return m_socket.next_layer(); }

    // The server speaks IPv4. Where packets to its machine's other address vanish, that one would take all the time.
    void Connect(const tcp::resolver::results_type& found) {
        std::vector<tcp::endpoint> endpoints(found.begin(), found.end());
        std::ranges::stable_partition(endpoints, [](const tcp::endpoint& one) { return one.address().is_v4(); });
        asio::async_connect(Stream().socket, endpoints, [self = shared_from_this()](error_code error, const auto&) {
            if (error) return;
            self->Stream().socket.set_option(tcp::no_delay(true), error);
            self->Stream().tls ? self->Secure() : self->Upgrade();
        });
    }

    void Secure() {
        auto& tls = *Stream().tls;
        SSL_set_tlsext_host_name(tls.native_handle(), m_address.host.c_str());
        tls.set_verify_mode(asio::ssl::verify_peer);
        tls.set_verify_callback(asio::ssl::host_name_verification(m_address.host));
        tls.async_handshake(asio::ssl::stream_base::client, [self = shared_from_this()](error_code error) {
            if (!error) return self->Upgrade();
            if (error.category() != asio::error::get_ssl_category()) return;
            engine::Loop::Deliver([line = self->m_address.HostAndPort() + ": no secure connection: " +
                                          error.message()] { engine::Log(engine::LogLevel::Warning, line); });
        });
    }

    void Upgrade() {
        m_socket.async_handshake(m_address.HostAndPort(), c_sessionPath, [self = shared_from_this()](error_code error) {
            if (error) return;
            self->m_open = true;
            self->ReadNext();
            self->WriteNext();
        });
    }

    void ReadNext() {
        m_socket.async_read(m_received, [self = shared_from_this()](error_code error, size_t) {
            if (error || !self->m_mailbox->incoming.Put({beast::buffers_to_string(self->m_received.data())})) {
                return self->Stream().Close();
            }
            self->m_received.clear();
            self->ReadNext();
        });
    }

    void WriteNext() {
        if (m_writing) return;
        const bool abandoned = m_mailbox->abandoned;  // read first: all that is to be sent is there by then
        std::optional<MessageQueue::Message> message = m_mailbox->outgoing.Take();
        if (!message && !abandoned) return;
        m_writing = true;
        if (!message) return m_socket.async_close({}, [self = shared_from_this()](error_code) {});
        m_sending = std::move(message->bytes);
        m_socket.async_write(asio::buffer(m_sending), [self = shared_from_this()](error_code error, size_t) {
            if (error) return self->Stream().Close();
            self->m_writing = false;
            self->WriteNext();
        });
    }

    WebAddress m_address;
    std::shared_ptr<Mailbox> m_mailbox;
    tcp::resolver m_resolver;
    WebSocket m_socket;
    beast::flat_buffer m_received;
    std::string m_sending;
    bool m_open = false;
    bool m_writing = false;
};

class MailboxChannel : public Channel {
public:
    // The transport is held because its threads do the work.
    MailboxChannel(std::shared_ptr<Transport> transport, std::shared_ptr<Mailbox> mailbox, std::function<void()> wake)
        : m_transport(std::move(transport)), m_mailbox(std::move(mailbox)), m_wake(std::move(wake)) {}
    ~MailboxChannel() override {
        m_mailbox->abandoned = true;
        m_wake();
    }

    void Send(std::string message, Delivery delivery) override {
        if (!m_mailbox->outgoing.Put({std::move(message), delivery})) m_mailbox->abandoned = true;
        m_wake();
    }
    std::optional<std::string> Receive() override {
        std::optional<MessageQueue::Message> message = m_mailbox->incoming.Take();
        return message ? std::optional(std::move(message->bytes)) : std::nullopt;
    }
    bool IsLost() const override { return m_mailbox->lost && m_mailbox->incoming.IsEmpty(); }

private:
    std::shared_ptr<Transport> m_transport;
    std::shared_ptr<Mailbox> m_mailbox;
    std::function<void()> m_wake;
};

class SocketTransport : public Transport, public std::enable_shared_from_this<SocketTransport> {
public:
    SocketTransport(WebAddress address, SocketSettings settings)
        : m_address(std::move(address)), m_settings(std::move(settings)) {
        if (m_address.scheme == "https") SetUpTls();
        m_thread = std::async(std::launch::async, [this] { m_io->run(); });
    }
    ~SocketTransport() override {
        m_keepRunning.reset();
        m_thread.wait_for(c_timeForLastWords);
        m_io->stop();
        m_thread.wait();
        // Where no name server answers, a lookup takes half a minute and can't be called off: nobody waits for it.
        std::promise<void> over;
        const std::future<void> end = over.get_future();
        std::thread([io = std::move(m_io), relays = std::move(m_relays), over = std::move(over)]() mutable {
            relays.clear();
            io.reset();
            over.set_value();
        }).detach();
        end.wait_for(c_timeForLastWords);
    }

    std::unique_ptr<Channel> OpenSession() override {
        const auto mailbox = std::make_shared<Mailbox>();
        auto connection = std::make_shared<SessionConnection>(*m_io, m_tls ? &*m_tls : nullptr, m_address,
                                                              m_settings.lostAfter, mailbox);
        const auto wake = [this, weak = std::weak_ptr(connection)] {
            asio::post(*m_io, [weak] {
                if (const auto alive = weak.lock()) alive->OnMail();
            });
        };
        asio::post(*m_io, [started = std::move(connection)] { started->Start(); });
        return std::make_unique<MailboxChannel>(shared_from_this(), mailbox, wake);
    }

    std::unique_ptr<Channel> OpenRelay(const std::string& relayAddress) override {
        m_relays.remove_if([](const RelayThread& relay) { return relay.mailbox->lost.load(); });
        const auto mailbox = std::make_shared<Mailbox>();
        std::jthread thread([mailbox, relayAddress, lostAfter = m_settings.relayLostAfter](std::stop_token stop) {
            RunRelayConnection(stop, relayAddress, lostAfter, *mailbox);
            mailbox->lost = true;
        });
        m_relays.push_back({mailbox, std::move(thread)});
        return std::make_unique<MailboxChannel>(shared_from_this(), mailbox, [] {});
    }

    std::string FileAddress() const override { return m_address.scheme + "://" + m_address.HostAndPort() + "/"; }
    bool IsOnThisMachine() const override { return m_address.IsLoopback(); }

private:
    struct RelayThread {
        std::shared_ptr<Mailbox> mailbox;
        std::jthread thread;
    };

    void SetUpTls() {
        m_tls.emplace(asio::ssl::context::tls_client);
        SSL_CTX_set_min_proto_version(m_tls->native_handle(), TLS1_2_VERSION);
        m_tls->set_default_verify_paths();
        if (m_settings.trustedCertificate.empty()) return;
        error_code error;
        m_tls->load_verify_file(m_settings.trustedCertificate, error);
        if (error) throw engine::Error(m_settings.trustedCertificate.string() + " holds no certificate");
    }

    WebAddress m_address;
    SocketSettings m_settings;
    std::optional<asio::ssl::context> m_tls;
    std::unique_ptr<asio::io_context> m_io = std::make_unique<asio::io_context>();
    asio::executor_work_guard<asio::io_context::executor_type> m_keepRunning{m_io->get_executor()};
    std::future<void> m_thread;
    std::list<RelayThread> m_relays;
};

}  // namespace

std::shared_ptr<Transport> MakeSocketTransport(std::string_view text, SocketSettings settings) {
    std::optional<WebAddress> address = WebAddress::Parse(text);
    if (address && address->scheme.empty()) address->scheme = address->IsLoopback() ? "http" : "https";
    if (!address || (address->scheme != "http" && address->scheme != "https")) {
        throw engine::Error("\"" + std::string(text) + "\" is no server address: write host or host:port");
    }
    if (address->scheme == "http" && !address->IsLoopback()) {
        throw engine::Error(std::string(text) + " is not on this machine, so it must be reached by https");
    }
    if (address->port == 0) address->port = c_defaultServerPort;
    return std::make_shared<SocketTransport>(std::move(*address), std::move(settings));
}

}  // namespace services
