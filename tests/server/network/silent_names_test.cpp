#include <dlfcn.h>
#include <netdb.h>

#include "tests/server/network/test_backend.h"

constexpr std::string_view c_silentName = "silent.example";
constexpr std::chrono::seconds c_silence{10};

// As where the network is gone: no name server answers, and the system gives up late.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** result) {
    static const auto lookUp = reinterpret_cast<decltype(&getaddrinfo)>(::dlsym(RTLD_NEXT, "getaddrinfo"));
    if (!name || name != c_silentName) return lookUp(name, service, hints, result);
    std::this_thread::sleep_for(c_silence);
    return EAI_AGAIN;
}

namespace server {
namespace {

class SilentNames : public TestBackend {
protected:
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

}  // namespace
}  // namespace server
