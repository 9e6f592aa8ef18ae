#include <dlfcn.h>
#include <netdb.h>
#include <unistd.h>

#include "tests/server/network/test_backend.h"

constexpr std::string_view c_silentName = "silent.example";
constexpr std::chrono::seconds c_silence{10};
static bool s_localhostHasBothKinds = false;  // of addresses, the newer one first

// As where the network is gone: no name server answers, and the system gives up late.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** result) {
    static const auto lookUp = reinterpret_cast<decltype(&getaddrinfo)>(::dlsym(RTLD_NEXT, "getaddrinfo"));
    if (s_localhostHasBothKinds && name && name == std::string_view("localhost")) {
        const int error = lookUp("::1", service, hints, result);
        return error != 0 ? error : lookUp("127.0.0.1", service, hints, &(*result)->ai_next);
    }
    if (!name || name != c_silentName) return lookUp(name, service, hints, result);
    std::this_thread::sleep_for(c_silence);
    return EAI_AGAIN;
}

namespace server {
namespace {

class SilentNames : public TestBackend {
protected:
    ~SilentNames() override { s_localhostHasBothKinds = false; }

    static void WaitUntilItIsSought() { std::this_thread::sleep_for(std::chrono::milliseconds(300)); }
    static double SecondsOf(const std::function<void()>& deed) {
        const auto begin = std::chrono::steady_clock::now();
        deed();
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
    }

    const std::string name{c_silentName};
    const double longest = c_silence.count() / 2.0;
};

TEST_F(SilentNames, HoldUpNobodyWhoLeaves) {
    transport = services::MakeSocketTransport(name);
    std::unique_ptr<services::Channel> session = transport->OpenSession(), relay = transport->OpenRelay(name + ":1");
    WaitUntilItIsSought();
    session.reset();
    relay.reset();
    EXPECT_LT(SecondsOf([&] { transport.reset(); }), longest);
}

TEST_F(SilentNames, HoldUpNoOtherDownload) {
    StartServer(Way::Loopback);
    std::shared_ptr<services::WebRequest> dropped = services::WebRequest::Get("http://" + name + "/", {});
    WaitUntilItIsSought();
    dropped.reset();
    EXPECT_LT(SecondsOf([&] { Fetch(transport->FileAddress()); }), longest);
}

// As where a firewall was opened for IPv4 alone.
TEST_F(SilentNames, LeadToTheServerWhenOnlyItsIPv6AddressIsSilent) {
    StartServer(Way::Loopback);
    const int silent = ::socket(AF_INET6, SOCK_STREAM, 0);
    sockaddr_in6 address{};
    address.sin6_family = AF_INET6;
    address.sin6_addr = in6addr_loopback;
    address.sin6_port = htons(network.port);
    if (::bind(silent, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0 || ::listen(silent, 8) != 0) {
        GTEST_SKIP() << "this machine has no IPv6";
    }
    s_localhostHasBothKinds = true;
    Client& client = NewClient("ann");
    client.Initialise();
    Until([&] { return client.IsAvailable(); });
    ::close(silent);
}

}  // namespace
}  // namespace server
