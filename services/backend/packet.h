#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "services/backend/transport.h"
#include "services/net_data.h"

namespace services {

inline constexpr int c_relayPeer = 0;
inline constexpr std::size_t c_maxPacketBytes = 64 * 1024;

// What the real-time client and the relay say to each other by themselves. The game's codes are not negative.
namespace RelayCode {
inline constexpr int Enter = -1;               // 1: the match token
inline constexpr int Entered = -2;             // 1: the client's peer id
inline constexpr int PlayerConnected = -3;     // 1: the other's peer id
inline constexpr int PlayerDisconnected = -4;  // likewise
}  // namespace RelayCode

// A real-time message: a data record or raw bytes, under a code.
struct Packet {
    // Nothing for bytes that Encode can't have written, and for more than c_maxPacketBytes.
    static std::optional<Packet> Decode(std::string_view wire);
    std::string Encode() const;

    int opCode = 0;
    NetData data = {};
    std::optional<std::vector<std::uint8_t>> bytes = {};  // in place of the record
    int sender = c_relayPeer;                             // written by the relay, whatever a client claims
    std::vector<int> receivers = {};
    Delivery delivery = Delivery::Reliable;
};

}  // namespace services
