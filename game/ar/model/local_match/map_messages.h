#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/math.h"

// What two devices at one table tell each other. Each is the body of a message with its type number; what another
// device sent is nothing unless it is whole and sound.

// What a device says about itself.
enum class ArSharedPlayState { Idle, RecievedPacket, SyncedEnvironment };

namespace MapMessageType {
inline constexpr std::int16_t SenderStatus = 2221, RecieverStatus = 2222;  // of the host, and of the guest
inline constexpr std::int16_t MapPacket = 2223, MapData = 2225;
}  // namespace MapMessageType

std::string ToMessage(ArSharedPlayState status);
std::optional<ArSharedPlayState> StatusFrom(const std::string& body);

// Where the battle stands, and what comes in the packets after it.
struct MapDataMessage {
    static constexpr std::uint32_t c_longest = 16 * 1024 * 1024;

    std::string ToMessage() const;
    static std::optional<MapDataMessage> From(const std::string& body);

    engine::Vec3 ArenaRotation, ArenaPosition;
    float ArenaScale = 0;
    std::string MatchMakingID;
    std::uint32_t MapDataLength = 0;
};

// Three floats, the low byte first.
std::string ToBytes(engine::Vec3 vector);
engine::Vec3 VectorFrom(const std::string& bytes);  // zero for anything else

// A piece of the map, and where in it.
struct MapPacketMessage {
    std::string ToMessage() const;
    static std::optional<MapPacketMessage> From(const std::string& body);

    std::int32_t offset = 0;
    std::string bytes;
};
