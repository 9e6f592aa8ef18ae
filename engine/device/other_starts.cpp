#include "engine/device/other_starts.h"

#include <poll.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/time.h>
#include <sys/un.h>
#include <unistd.h>

#include <algorithm>
#include <cstddef>
#include <cstdlib>
#include <utility>

#include "engine/base/process_state.h"
#include "engine/device/data_folder.h"
#include "engine/time/loop.h"

namespace engine {
namespace {

class LocalSocket {
public:
    explicit LocalSocket(int socket = -1) : m_socket(socket) {}
    LocalSocket(LocalSocket&& other) noexcept : m_socket(std::exchange(other.m_socket, -1)) {}
    LocalSocket& operator=(LocalSocket&& other) noexcept {
        std::swap(m_socket, other.m_socket);
        return *this;
    }
    ~LocalSocket() {
        if (m_socket >= 0) ::close(m_socket);
    }

    int Get() const { return m_socket; }
    void SetPatience(timeval longest) const {
        ::setsockopt(m_socket, SOL_SOCKET, SO_RCVTIMEO, &longest, sizeof longest);
        ::setsockopt(m_socket, SOL_SOCKET, SO_SNDTIMEO, &longest, sizeof longest);  // connecting, too
    }
    // Every user of the machine can reach the address.
    bool IsPeerSameUser() const {
        ucred peer{};
        socklen_t size = sizeof peer;
        return ::getsockopt(m_socket, SOL_SOCKET, SO_PEERCRED, &peer, &size) == 0 && peer.uid == ::geteuid();
    }

private:
    int m_socket;
};

// ":0.0" is one of the screens of ":0".
std::string WithoutScreen(const std::string& display) {
    return display.substr(0, display.find('.', display.rfind(':')));
}

// The desktop that the player sees. On another one the game would come to the front unseen.
std::string Session() {
    for (const char* const name : {"DISPLAY", "WAYLAND_DISPLAY"}) {
        if (const char* const display = std::getenv(name)) return WithoutScreen(display);
    }
    return {};
}

// No file, which a crash would leave behind: the name is gone with its process. It has the folder's number, so that
// every path to that folder leads to the same one.
struct Address {
    sockaddr_un name{.sun_family = AF_UNIX, .sun_path = {}};
    socklen_t size = 0;

    Address() {
        struct stat folder {};
        ::stat(DataFolder::Path().c_str(), &folder);
        const std::size_t session = std::hash<std::string>()(Session());  // a name of any length
        const std::string text = "corvane-" + std::to_string(folder.st_dev) + "-" + std::to_string(folder.st_ino) +
                                 "-" + std::to_string(session);
        std::ranges::copy(text, name.sun_path + 1);  // behind a zero
        size = static_cast<socklen_t>(offsetof(sockaddr_un, sun_path) + 1 + text.size());
    }
    const sockaddr* Get() const { return reinterpret_cast<const sockaddr*>(&name); }
};

struct Listener {
    LocalSocket socket;
    std::function<void(const std::string&)> follow;
};

Listener& TheListener() {
    return ProcessState<Listener>();
}

void HearNext() {
    if (!OtherStarts::IsAnyWaiting()) return;
    constexpr std::size_t c_longestWish = 1 << 16;
    const LocalSocket start(::accept4(TheListener().socket.Get(), nullptr, nullptr, SOCK_CLOEXEC));
    if (!start.IsPeerSameUser()) return;
    start.SetPatience({.tv_sec = 0, .tv_usec = 100'000});  // it speaks at once, or the frame would wait
    std::string wish(c_longestWish, '\0');
    const ssize_t size = ::recv(start.Get(), wish.data(), wish.size(), 0);
    if (size > 0) TheListener().follow(wish.substr(0, static_cast<std::size_t>(size)));
}

}  // namespace

bool OtherStarts::HandOver(std::string_view wish) {
    const Address address;
    const LocalSocket running(::socket(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0));
    running.SetPatience({.tv_sec = 10, .tv_usec = 0});
    if (::connect(running.Get(), address.Get(), address.size) != 0 || !running.IsPeerSameUser()) return false;
    if (::send(running.Get(), wish.data(), wish.size(), MSG_NOSIGNAL) < 0) return false;
    // It hangs up when it has read all; one that ends before resets the connection.
    char nothing = 0;
    return ::recv(running.Get(), &nothing, 1, 0) == 0;
}

void OtherStarts::Listen(std::function<void(const std::string&)> follow) {
    constexpr int c_mostWaiting = 8;
    const Address address;
    LocalSocket socket(::socket(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC | SOCK_NONBLOCK, 0));
    // Without it the program runs as well; other starts then say so.
    if (::bind(socket.Get(), address.Get(), address.size) != 0 || ::listen(socket.Get(), c_mostWaiting) != 0) return;
    TheListener() = {std::move(socket), std::move(follow)};
    Loop::Join(FrameStep::Input, HearNext);
}

bool OtherStarts::IsAnyWaiting() {
    pollfd socket{.fd = TheListener().socket.Get(), .events = POLLIN, .revents = 0};  // a negative one is passed over
    return ::poll(&socket, 1, 0) > 0;
}

}  // namespace engine
