#include "game/ar/model/local_match/transmission_data.h"

#include <algorithm>

#include "services/deflate.h"

MapPacketMessage TransmissionData::TakePacket(std::int32_t packetSize) {
    const std::int32_t offset = curDataIndex;
    curDataIndex += packetSize;
    return {offset, data.substr(static_cast<std::size_t>(offset), static_cast<std::size_t>(packetSize))};
}

bool TransmissionData::Receive(const MapPacketMessage& packet) {
    const std::int64_t end = std::int64_t{packet.offset} + static_cast<std::int64_t>(packet.bytes.size());
    if (packet.offset < 0 || packet.bytes.empty() || end > Length()) return false;
    data.replace(static_cast<std::size_t>(packet.offset), packet.bytes.size(), packet.bytes);
    recievedIndexList.push_back(packet.offset);
    recievedByteCount += static_cast<std::int32_t>(packet.bytes.size());
    return true;
}

void TransmissionData::ValidateRecievedIndexList(std::int32_t packetSize) {
    missingIndexList.clear();
    for (std::int32_t offset = 0; offset < Length(); offset += packetSize) {
        if (std::ranges::find(recievedIndexList, offset) == recievedIndexList.end()) missingIndexList.push_back(offset);
    }
}

float TransmissionData::Progress(std::int32_t packetSize) const {
    const float packets = static_cast<float>(Length()) / static_cast<float>(packetSize);
    const float done = recievedIndexList.empty() ? static_cast<float>(curDataIndex) / static_cast<float>(packetSize)
                                                 : static_cast<float>(recievedIndexList.size());
    return packets > 0 ? std::min(done / packets, 1.0f) : 1;
}

std::string TransmissionData::Compress(const std::string& bytes) {
    return services::Deflate(bytes);
}

std::optional<std::string> TransmissionData::Decompress(const std::string& bytes) {
    constexpr std::size_t c_most = 64 * 1024 * 1024;
    return services::Inflate(bytes, c_most);
}
