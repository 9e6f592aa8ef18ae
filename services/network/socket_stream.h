#pragma once

// Heavy: for the two source files that speak WebSocket.

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/websocket/stream.hpp>
#include <boost/beast/websocket/teardown.hpp>
#include <chrono>
#include <optional>

namespace services {

// A TCP connection with or without TLS as one type, so that everything above it is written and compiled once. Its
// lower-case names are those that Beast asks for.
class SocketStream {
public:
    using Socket = boost::asio::ip::tcp::socket;
    using executor_type = Socket::executor_type;

    SocketStream(Socket connection, boost::asio::ssl::context* context) : socket(std::move(connection)) {
        if (context) tls.emplace(socket, *context);
    }
    SocketStream(const SocketStream&) = delete;

    // Whatever is under way ends with an error.
    void Close() {
        boost::system::error_code ignored;
        socket.close(ignored);
    }

    executor_type get_executor() { return socket.get_executor(); }
    Socket& next_layer() { return socket; }
    template <class Buffers, class Handler>
    void async_read_some(const Buffers& buffers, Handler&& handler) {
        if (tls) return tls->async_read_some(buffers, std::forward<Handler>(handler));
        socket.async_read_some(buffers, std::forward<Handler>(handler));
    }
    template <class Buffers, class Handler>
    void async_write_some(const Buffers& buffers, Handler&& handler) {
        lastWrite = std::chrono::steady_clock::now();
        if (tls) return tls->async_write_some(buffers, std::forward<Handler>(handler));
        socket.async_write_some(buffers, std::forward<Handler>(handler));
    }
    // The WebSocket's own closing has shown that nothing was cut off: TLS needs no goodbye of its own.
    template <class Handler>
    friend void async_teardown(boost::beast::role_type role, SocketStream& stream, Handler&& handler) {
        boost::beast::websocket::async_teardown(role, stream.socket, std::forward<Handler>(handler));
    }

    Socket socket;
    std::optional<boost::asio::ssl::stream<Socket&>> tls;
    std::chrono::steady_clock::time_point lastWrite;  // of a piece: the peer had made room for all before it
};

using WebSocket = boost::beast::websocket::stream<SocketStream, /*deflateSupported=*/false>;

inline constexpr const char* c_sessionPath = "/session";

}  // namespace services
