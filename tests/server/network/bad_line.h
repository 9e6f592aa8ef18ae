/*
 * Relays traffic on the loopback address between clients and a server, with chained asynchronous
 * steps on one io_context. A UDP packet goes from a receive through Carry, which may drop it, and
 * After, which holds it back, to a send. TCP bytes circle between Pump and Deliver, once for each
 * direction of a connection. Each receive or accept starts the next one, so Run goes on until
 * Stop; the atomic members can be changed meanwhile from other threads.
 */
#pragma once

#include <atomic>
#include <boost/asio.hpp>
#include <chrono>
#include <map>
#include <memory>
#include <random>
#include <vector>

namespace server {

// A line between clients and a server, one port for TCP and UDP on each side, that delays, loses and can be cut. It
// works inside Run, on the caller's thread.
class BadLine {
public:
    struct Quality {
        std::chrono::milliseconds delay{0};  // each way
        std::chrono::milliseconds jitter{0};
        double loss = 0;  // share of the UDP packets; of TCP a lost one only comes later
    };

    // The first accept and receive are started here, since Run would return at once without
    // pending work.
    BadLine(std::uint16_t serverPort, Quality quality) : m_server(c_here, serverPort), m_quality(quality) {
        AcceptNext();
        ReceiveFromClients();
    }

    std::uint16_t Port() const { return m_acceptor.local_endpoint().port(); }
    void Run() { m_io.run(); }
    void Stop() { m_io.stop(); }  // from any thread

    // Holds TCP bytes back until it is false again, but drops UDP packets that arrive meanwhile.
    std::atomic<bool> isCut = false;
    std::atomic<bool> blocksUdp = false;
    std::atomic<int> packetsFromServer = 0;  // UDP, those that are lost among them

private:
    using Tcp = boost::asio::ip::tcp;
    using Udp = boost::asio::ip::udp;
    using Error = boost::system::error_code;
    using Bytes = std::shared_ptr<std::vector<char>>;
    static inline const boost::asio::ip::address c_here = boost::asio::ip::address_v4::loopback();

    // Each client gets a socket with a port of its own towards the server, so the port an answer
    // arrives at tells whose it is.
    struct Way {  // of one client's packets, there and back
        explicit Way(boost::asio::io_context& io, Udp::endpoint client)
            : client(std::move(client)), socket(io, Udp::endpoint(c_here, 0)) {}
        Udp::endpoint client;
        Udp::socket socket;
    };

    std::chrono::milliseconds Delay() {
        // With a delay of 20 ms, a jitter of 10 ms and a draw of 55 this gives 20 + 550 / 100 = 25
        // ms. Each packet draws anew, so a later one may overtake.
        return m_quality.delay + m_quality.jitter * std::uniform_int_distribution(0, 100)(m_random) / 100;
    }
    void After(std::chrono::milliseconds time, std::function<void()> step) {
        const auto timer = std::make_shared<boost::asio::steady_timer>(m_io, time);
        // The handler keeps the timer alive. Destroyed on return, the timer would cancel the wait,
        // and the step would run without the delay.
        timer->async_wait([timer, step = std::move(step)](Error) { step(); });
    }

    // --- UDP
    void Carry(Bytes packet, std::function<void(const Bytes&)> deliver) {
        // Decided on arrival: a packet already waiting in After is still delivered if the line is
        // cut. The draw is below 1, so a loss of 1 drops all and 0 none.
        if (isCut || blocksUdp || std::uniform_real_distribution()(m_random) < m_quality.loss) return;
        After(Delay(), [packet = std::move(packet), deliver = std::move(deliver)] { deliver(packet); });
    }
    void ReceiveFromClients() {
        const auto packet = std::make_shared<std::vector<char>>(65536);
        m_outside.async_receive_from(boost::asio::buffer(*packet), m_from, [=, this](Error error, size_t size) {
            if (!error) {
                packet->resize(size);
                // Gives an empty pointer for a new client. m_from must be read before the next
                // receive, which overwrites it.
                auto& way = m_ways[m_from];
                if (!way) ReceiveFromServer(way = std::make_shared<Way>(m_io, m_from));
                Carry(packet, [this, way](const Bytes& bytes) {
                    Error ignored;
                    way->socket.send_to(boost::asio::buffer(*bytes), Udp::endpoint(c_here, m_server.port()), 0,
                                        ignored);
                });
            }
            ReceiveFromClients();
        });
    }
    void ReceiveFromServer(const std::shared_ptr<Way>& way) {
        const auto packet = std::make_shared<std::vector<char>>(65536);
        way->socket.async_receive(boost::asio::buffer(*packet), [=, this](Error error, size_t size) {
            if (!error) {
                // Counted before Carry, so packets dropped by a cut or a block count too.
                ++packetsFromServer;
                packet->resize(size);
                Carry(packet, [this, way](const Bytes& bytes) {
                    Error ignored;
                    m_outside.send_to(boost::asio::buffer(*bytes), way->client, 0, ignored);
                });
            }
            ReceiveFromServer(way);
        });
    }

    // --- TCP
    void AcceptNext() {
        m_acceptor.async_accept([this](Error error, Tcp::socket accepted) {
            if (!error) {
                const auto client = std::make_shared<Tcp::socket>(std::move(accepted));
                const auto server = std::make_shared<Tcp::socket>(m_io);
                server->connect(m_server, error);
                // One Pump for each direction; their handlers keep both sockets alive. If the
                // connection to the server fails, both are closed on leaving.
                if (!error) Pump(client, server), Pump(server, client);
            }
            AcceptNext();
        });
    }
    void Pump(const std::shared_ptr<Tcp::socket>& from, const std::shared_ptr<Tcp::socket>& to) {
        const auto bytes = std::make_shared<std::vector<char>>(65536);
        from->async_read_some(boost::asio::buffer(*bytes), [=, this](Error error, size_t size) {
            bytes->resize(size);
            // The end of a stream takes the delay as well, so it can't arrive before the data. The
            // next read waits for Deliver, which keeps the order and limits a direction to 65536
            // bytes per delay.
            After(m_quality.delay, [=, this] { Deliver(from, to, bytes, error); });
        });
    }
    void Deliver(const std::shared_ptr<Tcp::socket>& from, const std::shared_ptr<Tcp::socket>& to, const Bytes& bytes,
                 Error error) {
        // Tries again every 10 ms with the same bytes, so a cut delays TCP but loses nothing.
        if (isCut) return After(std::chrono::milliseconds(10), [=, this] { Deliver(from, to, bytes, error); });
        Error ignored;
        boost::asio::write(*to, boost::asio::buffer(*bytes), ignored);
        if (!error) return Pump(from, to);
        // Passes on only the end of this direction; the other one runs until its own end.
        to->shutdown(Tcp::socket::shutdown_send, ignored);
    }

    const Tcp::endpoint m_server;
    const Quality m_quality;
    std::mt19937 m_random{1};
    boost::asio::io_context m_io;
    Tcp::acceptor m_acceptor{m_io, {c_here, 0}};
    // Takes the port number the system chose for m_acceptor, which must therefore be declared
    // first.
    Udp::socket m_outside{m_io, {c_here, Port()}};
    Udp::endpoint m_from;
    std::map<Udp::endpoint, std::shared_ptr<Way>> m_ways;
};

}  // namespace server
