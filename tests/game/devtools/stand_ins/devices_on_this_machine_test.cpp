/*
 * Joins two devices in one process through a port of this machine and follows them from the search
 * for a host, through messages both ways, to the loss of either side. Each Device writes its
 * events down as words in the order they come, and Await runs the loop until a condition holds, so
 * the test checks the order of events and not their timing.
 */
#include "game/devtools/stand_ins/devices_on_this_machine.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include <chrono>
#include <optional>
#include <thread>

#include "engine/base/error.h"
#include "engine/base/reset.h"

namespace {

// The process id picks a port from 20000 to 29999: id 123456 gives 23456.
const auto c_testPort = static_cast<std::uint16_t>(20'000 + getpid() % 10'000);  // others may play or test meanwhile

struct Device : DevicesOnThisMachine {
    Device() : DevicesOnThisMachine(c_testPort) {
        OnServerStarted.Add([this] { heard.push_back("server"); });
        OnClientStarted.Add([this] { heard.push_back("client"); });
        OnClientReady.Add([this](Connection client) { heard.push_back("ready " + std::to_string(client)); });
        OnPeerLost.Add([this] { heard.push_back("lost"); });
    }
    std::vector<std::string> heard;
};

template <class Condition>
void Await(const Condition& condition) {
    // Each round also sleeps for a millisecond of real time, since what the other end sends does
    // not arrive by simulated time alone.
    for (int frame = 0; frame < 10000 && !condition(); ++frame) {
        engine::Loop::RunFrame(0.001);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    if (!condition()) throw engine::Error("waited in vain");
}

TEST(DevicesOnThisMachine, AGuestFindsTheHostAndBothHearWhenTheOtherGoes) {
    using testing::ElementsAre;
    engine::ResetProcess();
    std::optional<Device> host(std::in_place), guest(std::in_place);
    guest->Connect();  // the host comes later
    engine::Loop::RunFrame(0.02);
    host->Host({{"deviceName", "Table"}});
    Await([&] { return guest->IsClientActive() && host->Connections().size() == 2; });
    // The host is its own first client, so the guest becomes number 2.
    EXPECT_THAT(host->heard, ElementsAre("server", "client", "ready 1", "ready 2"));

    // The server hands on what one client says to the others.
    std::string received;
    host->HandleAtServer(2221, [&](int from, const std::string& body) {
        for (const int client : host->Connections()) {
            if (client != from) host->SendTo(client, 2221, body);
        }
    });
    guest->HandleAtClient(2221, [&](int, const std::string& body) { received += body; });
    host->HandleAtClient(2221, [&](int, const std::string& body) { received += "host " + body; });
    host->Send(2221, "one");
    // The explicit length keeps the leading zero byte, at which a plain literal would end. With
    // "one" this makes the 3 + 4 = 7 bytes awaited below.
    host->Send(2221, std::string("\0two", 4));
    Await([&] { return received.size() == 7; });
    EXPECT_EQ(received, std::string("one\0two", 7));
    guest->Send(2221, "!");
    guest->Send(9, "nobody listens");
    Await([&] { return received.ends_with("host !"); });

    guest.reset();
    Await([&] { return host->heard.back() == "lost"; });
    guest.emplace().Connect();
    Await([&] { return guest->IsClientActive(); });
    host.reset();
    Await([&] { return guest->heard.back() == "lost"; });
    EXPECT_FALSE(guest->IsClientActive());
    guest.reset();
    engine::ResetProcess();
}

}  // namespace
