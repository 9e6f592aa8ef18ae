#pragma once

#include <vector>

#include "server/relay/match_codes.h"
#include "server/relay/relay.h"

namespace server {

// A relay with one open room, a clock that is moved by hand, and peers that say what they are told to.
class ScriptedMatch : public RoomListener {
public:
    using Ints = std::vector<int>;

    class Peer {
    public:
        explicit Peer(Relay& relay, int deck = 0) : m_relay(relay), m_deck(deck) {
            handle =
                relay.Connect({[this](std::string wire, auto) { heard.push_back(*services::Packet::Decode(wire)); },
                               [this] { closed = true; }});
        }
        Peer(const Peer&) = delete;

        void Say(services::Packet packet) {
            if (packet.opCode == MatchCode::Command && packet.data.GetInt(3) == 0) packet.data.SetInt(3, m_deck);
            m_relay.Receive(handle, packet.Encode());
        }
        void Say(int opCode, const Ints& values = {}) {  // under the keys 1, 2, ...
            services::Packet packet{opCode};
            for (size_t i = 0; i < values.size(); ++i) packet.data.SetInt(static_cast<int>(i) + 1, values[i]);
            Say(packet);
        }
        void SayText(int opCode, int key, const std::string& text) {
            services::Packet packet{opCode};
            packet.data.SetText(key, text);
            Say(packet);
        }
        void Enter(const std::string& token) { SayText(services::RelayCode::Enter, 1, token); }
        void Leave() {
            m_relay.Disconnect(handle);
            closed = true;
        }

        std::vector<services::Packet> All(int opCode) const {
            std::vector<services::Packet> packets;
            std::ranges::copy_if(heard, std::back_inserter(packets),
                                 [&](auto& packet) { return packet.opCode == opCode; });
            return packets;
        }
        // The whole numbers of each packet with that code.
        std::vector<Ints> Heard(int opCode) const {
            std::vector<Ints> all;
            for (const services::Packet& packet : All(opCode)) {
                Ints& values = all.emplace_back();
                for (const auto& [key, value] : packet.data.Values()) {
                    if (const int* whole = std::get_if<int>(&value)) values.push_back(*whole);
                }
            }
            return all;
        }
        Ints LastTick() const { return Heard(MatchCode::ServerTick).back(); }

        PeerHandle handle = 0;
        std::vector<services::Packet> heard;
        bool closed = false;

    private:
        Relay& m_relay;
        int m_deck;  // for which its commands are, unless they say otherwise
    };

    explicit ScriptedMatch(const std::string& speed = "1", int shortestBattle = 0, int longestBattle = 4800) {
        RoomOrder order{"match", "session", true,           {},           "{\"gameSpeedMultiplier\":" + speed + "}",
                        "1.0",   77,        shortestBattle, longestBattle};
        order.participants = {
            {{1, "ann", "ann's token", R"({"peerId":1})"}, {2, "bob", "bob's token", R"({"peerId":2})"}}};
        relay.Open(order, *this);
    }

    void Gather() {
        ann.Enter("ann's token");
        bob.Enter("bob's token");
    }
    void Start(const std::string& bobsVersions = "1.0_UD77") {
        Gather();
        for (Peer* peer : {&ann, &bob}) peer->Say(MatchCode::ClientGameInit);
        ann.SayText(MatchCode::ReadyToStart, 1, "1.0_UD77");
        bob.SayText(MatchCode::ReadyToStart, 1, bobsVersions);
    }
    // These report that they have simulated all that was announced.
    void Pass(int milliseconds, std::initializer_list<Peer*> keepingUp) {
        for (; milliseconds > 0; milliseconds -= 100) {
            now += std::min(milliseconds, 100);
            relay.Tick();
            for (Peer* peer : keepingUp) peer->Say(MatchCode::ClientState, {INT32_MAX});
        }
    }
    void Pass(int milliseconds) { Pass(milliseconds, {&ann, &bob}); }

    std::int64_t now = 5000;
    Relay relay{{[this] { return now; }, [] { return 1234; }}};
    Peer ann{relay, 100'005};
    Peer bob{relay, 200'006};
    std::vector<RoomOutcome> outcomes;
    size_t heardByAnnWhenSettled = 0;

private:
    void OnMatchEnded(const std::string&, const RoomOutcome& outcome) override {
        outcomes.push_back(outcome);
        heardByAnnWhenSettled = ann.heard.size();
    }
};

}  // namespace server
