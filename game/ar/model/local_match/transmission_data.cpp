/*
 * Cuts a payload into packets and puts it together again. At the sender curDataIndex walks through
 * data; at the receiver data must have its full length from the start, because packets overwrite
 * their place in it and may come in any order. The offsets noted there show what is missing,
 * provided that both sides use the same packet size.
 */
#include "game/ar/model/local_match/transmission_data.h"

#include <algorithm>
#include <istream>
#include <ostream>

#include "services/deflate.h"

MapPacketMessage TransmissionData::TakePacket(std::int32_t packetSize) {
    // Ask IsSent first, since substr throws for an offset beyond the end. The index may end past
    // it: 250 bytes in packets of 100 go out as 100, 100 and 50, and leave it at 300.
    const std::int32_t offset = curDataIndex;
    curDataIndex += packetSize;
    return {offset, data.substr(static_cast<std::size_t>(offset), static_cast<std::size_t>(packetSize))};
}

bool TransmissionData::Receive(const MapPacketMessage& packet) {
    // Added in 64 bits, so that a huge offset can't overflow and slip under the length.
    const std::int64_t end = std::int64_t{packet.offset} + static_cast<std::int64_t>(packet.bytes.size());
    if (packet.offset < 0 || packet.bytes.empty() || end > Length()) return false;
    data.replace(static_cast<std::size_t>(packet.offset), packet.bytes.size(), packet.bytes);
    recievedIndexList.push_back(packet.offset);
    recievedByteCount += static_cast<std::int32_t>(packet.bytes.size());
    return true;
}

void TransmissionData::ValidateRecievedIndexList(std::int32_t packetSize) {
    // One more place for a shorter last packet: 250 bytes by 100 need three, and the division
    // gives two. The packet size must be above zero.
    std::vector<bool> isHere(static_cast<std::size_t>(Length() / packetSize) + 1);
    for (const std::int32_t offset : recievedIndexList) {
        if (offset % packetSize == 0) isHere[static_cast<std::size_t>(offset / packetSize)] = true;
    }
    missingIndexList.clear();
    for (std::int32_t offset = 0; offset < Length(); offset += packetSize) {
        if (!isHere[static_cast<std::size_t>(offset / packetSize)]) missingIndexList.push_back(offset);
    }
}

float TransmissionData::Progress(std::int32_t packetSize) const {
    // Not rounded up: 250 bytes by 100 are 2.5 packets, so two make 0.8, and the third would make
    // 1.2 without the cap.
    const float packets = static_cast<float>(Length()) / static_cast<float>(packetSize);
    const float done = recievedIndexList.empty() ? static_cast<float>(curDataIndex) / static_cast<float>(packetSize)
                                                 : static_cast<float>(recievedIndexList.size());
    return packets > 0 ? std::min(done / packets, 1.0f) : 1;
}

std::int64_t TransmissionData::CopyTo(std::istream& source, std::ostream& destination, int length) {
    // At least one byte a step, because reads of zero bytes would never reach the end of the
    // source.
    std::string step(static_cast<std::size_t>(std::max(length, 1)), '\0');
    std::int64_t count = 0;
    while (source) {
        source.read(step.data(), static_cast<std::streamsize>(step.size()));
        // The last read usually comes up short and fails the stream; gcount still tells how much
        // of the step is real.
        destination.write(step.data(), source.gcount());
        count += source.gcount();
    }
    return count;
}

std::string TransmissionData::Compress(const std::string& bytes) {
    return services::Deflate(bytes);
}

std::optional<std::string> TransmissionData::Decompress(const std::string& bytes) {
    constexpr std::size_t c_most = 64 * 1024 * 1024;
    return services::Inflate(bytes, c_most);
}
