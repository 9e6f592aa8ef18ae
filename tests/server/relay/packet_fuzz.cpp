// Feeds a relay with packets that are random, broken or out of turn: packet_fuzz [SECONDS [SEED]]
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>

#include "tests/server/relay/scripted_match.h"

namespace {

using namespace server::MatchCode;
using services::Packet;

std::mt19937 s_random;

size_t Below(size_t end) {
    return s_random() % end;
}

void Require(bool holds, const char* what) {
    if (holds) return;
    std::fprintf(stderr, "broken: %s\n", what);
    std::abort();
}

std::string AnyWire() {
    constexpr int c_codes[] = {-1,          -4,        ReadyToStart, Command,         Command,    ClientState,
                               SyncCheck,   SyncCheck, DesyncInfo,   LoadingProgress, FinishGame, ClientGameInit,
                               PingRequest, TestUdp};
    constexpr int c_numbers[] = {-1, 0, 1, 2, 15, 30, 300, 100'005, 200'006, INT32_MAX, INT32_MIN};
    const std::string texts[] = {"", "em", "1.0_UD77", "bob's token", "\"\\\n", "\xff", std::string(100, 'x')};
    Packet packet{c_codes[Below(std::size(c_codes))]};
    for (int key = 1; key <= 8; ++key) {
        if (Below(3) != 0) packet.data.SetInt(key, c_numbers[Below(std::size(c_numbers))]);
        if (Below(5) == 0) packet.data.SetText(key, texts[Below(std::size(texts))]);
    }
    if (Below(10) == 0) packet.bytes.emplace(Below(40));
    std::string wire = packet.Encode();
    if (Below(30) == 0) wire[Below(wire.size())] = static_cast<char>(s_random());
    if (Below(200) == 0) wire.resize(Below(wire.size()));
    return wire;
}

void PlayOneRoom() {
    server::ScriptedMatch match;
    if (const size_t stage = Below(4); stage > 0) stage == 1 ? match.Gather() : match.Start();
    for (size_t steps = Below(200); steps > 0; --steps) {
        const std::string wire = AnyWire();
        if (const auto packet = Packet::Decode(wire)) Require(packet->Encode() == wire, "a packet has one form");
        match.relay.Receive((Below(2) ? match.ann : match.bob).handle, wire);
        if (Below(3) == 0) match.Pass(static_cast<int>(Below(1000)), {});
    }
    match.now += 600'000;
    match.relay.Tick();

    Require(match.outcomes.size() == 1 && match.relay.RoomCount() == 0, "a room ends once");
    const std::string& recording = match.outcomes[0].recording;
    Require(recording.empty() || services::Json::Parse(recording), "a recording can be read");
    int announced = 0;
    for (const Packet& packet : match.ann.heard) {
        if (packet.opCode == ServerTick) announced = packet.data.GetInt(1);
        if (packet.opCode == Command) Require(packet.data.GetInt(1) > announced, "no command comes late");
        const bool passedOn = packet.opCode == DesyncInfo || packet.opCode == LoadingProgress;
        Require(passedOn == (packet.sender != services::c_relayPeer), "only the relay speaks as the relay");
    }
}

}  // namespace

int main(int argc, char** argv) {
    const auto end =
        std::chrono::steady_clock::now() + std::chrono::duration<double>(argc > 1 ? std::atof(argv[1]) : 60);
    s_random.seed(argc > 2 ? std::atoi(argv[2]) : 1);
    int rooms = 0;
    for (; std::chrono::steady_clock::now() < end; ++rooms) PlayOneRoom();
    std::printf("%d rooms\n", rooms);
}
