#pragma once

#include <cstdint>
#include <iosfwd>
#include <optional>
#include <string>
#include <vector>

#include "game/ar/model/local_match/map_messages.h"

// A payload on its way in packets: the whole of it at the sender, what has come of it at the receiver.
class TransmissionData {
public:
    explicit TransmissionData(std::string bytes) : data(std::move(bytes)) {}

    // --- At the sender
    bool IsSent() const { return curDataIndex >= Length(); }
    MapPacketMessage TakePacket(std::int32_t packetSize);  // the next one

    // --- At the receiver
    bool Receive(const MapPacketMessage& packet);  // false for one that doesn't lie inside
    void ValidateRecievedIndexList(std::int32_t packetSize);

    float Progress(std::int32_t packetSize) const;  // of either, from 0 to 1

    static std::string Compress(const std::string& bytes);
    static std::optional<std::string> Decompress(const std::string& bytes);  // nothing for what is damaged or too large
    static std::int64_t CopyTo(std::istream& source, std::ostream& destination, int length);  // in steps of that length
    static std::string ConvertVector3ToBytes(engine::Vec3 vector) { return ToBytes(vector); }
    static engine::Vec3 ConvertBytesToVector3(const std::string& bytes) { return VectorFrom(bytes); }

    std::int32_t curDataIndex = 0;  // where the next packet begins
    std::string data;
    std::vector<std::int32_t> recievedIndexList;  // where the packets that came began, twice for one that came twice
    std::vector<std::int32_t> missingIndexList;   // after the last validation
    std::int32_t recievedByteCount = 0;

private:
    std::int32_t Length() const { return static_cast<std::int32_t>(data.size()); }
};
