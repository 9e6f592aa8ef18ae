/*
 * Turns what two devices tell each other into bytes and back. Writer appends numbers, floats and
 * counted blocks to a string, and Reader takes them off again, so each From must read the fields
 * in the order in which its ToMessage wrote them. Reader doesn't stop at a fault: a bad read
 * clears a flag that stays cleared, later reads give zeros or nothing, and the caller asks IsWhole
 * once after the last field, before it uses what it read.
 */
#include "game/ar/model/local_match/map_messages.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace {

// Numbers travel with their low byte first.
class Writer {
public:
    // Only the lowest bytes are written, so a value too large for the width loses its upper part.
    // With two bytes, 0x0102 becomes 02 01.
    void Number(std::uint32_t value, int bytes = 4) {
        for (; bytes > 0; --bytes, value >>= 8) text += static_cast<char>(value & 0xff);
    }
    // 300 becomes AC 02: its low seven bits are 0x2C, marked with 0x80 because more follows, and
    // 300 >> 7 leaves 2.
    void Packed(std::uint32_t value) {  // seven bits in each byte; the highest says that more follow
        for (; value > 0x7f; value >>= 7) text += static_cast<char>((value & 0x7f) | 0x80);
        text += static_cast<char>(value);
    }
    void Float(float value) { Number(std::bit_cast<std::uint32_t>(value)); }
    void Vector(engine::Vec3 value) {
        Float(value.x);
        Float(value.y);
        Float(value.z);
    }
    void Bytes(const std::string& bytes) {  // up to 65,535
        Number(static_cast<std::uint32_t>(bytes.size()), 2);
        text += bytes;
    }
    std::string text;
};

// What it reads beyond the end, or what is no finite number, makes the whole message unsound.
class Reader {
public:
    explicit Reader(const std::string& text) : m_text(text) {}

    std::uint32_t Number(int bytes = 4) {
        std::uint32_t value = 0;
        for (int byte = 0; byte < bytes; ++byte) value |= std::uint32_t{Next()} << (8 * byte);
        return value;
    }
    std::uint32_t Packed() {
        std::uint64_t value = 0;
        // Five bytes carry up to 35 bits, so the sum is kept in 64 bits and checked against 32
        // before it is narrowed. A fifth byte that still announces another one ends the loop as
        // unsound.
        for (int shift = 0; shift < 35; shift += 7) {
            const std::uint8_t byte = Next();
            value |= std::uint64_t{byte & 0x7fu} << shift;
            if (byte < 0x80) {
                m_isSound &= value <= UINT32_MAX;
                return static_cast<std::uint32_t>(value);
            }
        }
        m_isSound = false;
        return 0;
    }
    float Float() {
        const float value = std::bit_cast<float>(Number());
        m_isSound &= std::isfinite(value);
        return value;
    }
    engine::Vec3 Vector() {
        const float x = Float(), y = Float(), z = Float();
        return {x, y, z};
    }
    std::string Bytes() {
        const std::size_t size = Number(2);
        // Compares with what is left instead of adding to m_at. The subtraction can't wrap, since
        // m_at never passes the end.
        m_isSound &= size <= m_text.size() - m_at;
        if (!m_isSound) return {};
        m_at += size;
        return m_text.substr(m_at - size, size);
    }
    // Bytes left over count as a fault too, so a message that is too long is refused like one that
    // is too short.
    bool IsWhole() const { return m_isSound && m_at == m_text.size(); }

private:
    std::uint8_t Next() {
        // The position moves only while everything is sound, which keeps it inside the text
        // however many reads follow a failure.
        m_isSound &= m_at < m_text.size();
        return m_isSound ? static_cast<std::uint8_t>(m_text[m_at++]) : 0;
    }

    // Not a copy: the string must outlive the reader.
    const std::string& m_text;
    std::size_t m_at = 0;
    bool m_isSound = true;
};

// A player's id and a time: letters and digits, as in any id of the server.
bool IsMatchMakingId(const std::string& id) {
    // The id must be longer than the time alone, so 18 to 128 characters pass.
    constexpr std::size_t c_timeDigits = 17, c_longest = 128;
    return id.size() > c_timeDigits && id.size() <= c_longest && std::ranges::all_of(id, [](char letter) {
               return (letter >= '0' && letter <= '9') || (letter >= 'a' && letter <= 'z') ||
                      (letter >= 'A' && letter <= 'Z') || letter == '-' || letter == '_';
           });
}

}  // namespace

std::string ToMessage(ArSharedPlayState status) {
    Writer writer;
    writer.Number(static_cast<std::uint32_t>(status));
    return writer.text;
}

std::optional<ArSharedPlayState> StatusFrom(const std::string& body) {
    Reader reader(body);
    const std::uint32_t status = reader.Number();
    // The bound is the last state of the enum; a state added after it is refused until this line
    // names it.
    if (!reader.IsWhole() || status > static_cast<std::uint32_t>(ArSharedPlayState::SyncedEnvironment))
        return std::nullopt;
    return static_cast<ArSharedPlayState>(status);
}

std::string MapDataMessage::ToMessage() const {
    Writer writer;
    writer.Vector(ArenaRotation);
    writer.Vector(ArenaPosition);
    writer.Float(ArenaScale);
    writer.Bytes(MatchMakingID);
    writer.Packed(MapDataLength);
    return writer.text;
}

std::optional<MapDataMessage> MapDataMessage::From(const std::string& body) {
    Reader reader(body);
    MapDataMessage message;
    message.ArenaRotation = reader.Vector();
    message.ArenaPosition = reader.Vector();
    message.ArenaScale = reader.Float();
    message.MatchMakingID = reader.Bytes();
    message.MapDataLength = reader.Packed();
    // An announced length of zero is refused, and so is one above 16 MiB, before anyone can act on
    // it.
    const bool isSound = reader.IsWhole() && message.MapDataLength > 0 && message.MapDataLength <= c_longest &&
                         IsMatchMakingId(message.MatchMakingID);
    return isSound ? std::optional(message) : std::nullopt;
}

std::string ToBytes(engine::Vec3 vector) {
    Writer writer;
    writer.Vector(vector);
    return writer.text;
}

engine::Vec3 VectorFrom(const std::string& bytes) {
    Reader reader(bytes);
    const engine::Vec3 vector = reader.Vector();
    return reader.IsWhole() ? vector : engine::Vec3{};
}

std::string MapPacketMessage::ToMessage() const {
    // The offset goes inside the counted block: 100 bytes of map travel as the count 104, four
    // bytes of offset, then the 100. That leaves at most 65,531 bytes for a piece.
    Writer content;
    content.Number(static_cast<std::uint32_t>(offset));
    Writer writer;
    writer.Bytes(content.text + bytes);
    return writer.text;
}

std::optional<MapPacketMessage> MapPacketMessage::From(const std::string& body) {
    Reader reader(body);
    const std::string content = reader.Bytes();
    // Four bytes alone pass as an empty piece. That one, and an offset that is negative after the
    // cast, are turned away by TransmissionData::Receive, which knows the payload's length.
    if (!reader.IsWhole() || content.size() < 4) return std::nullopt;
    return MapPacketMessage{static_cast<std::int32_t>(Reader(content).Number()), content.substr(4)};
}
