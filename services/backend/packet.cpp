/*
 * Turns a packet into the bytes of one message and back. Decode reads in the order in which Encode
 * writes, so a change to one needs the same change in the other. Reading never stops at the first
 * fault: WireReader remembers it and yields zeros, and Decode looks at that mark before it returns
 * a packet.
 */
#include "services/backend/packet.h"

#include <bit>

// On the wire: flags, code, sender, the number of receivers and each of them; then to the end either the raw bytes, or
// values as key, kind and content (a text: its length first). Flags and kinds are a byte; numbers four, lowest first.
namespace services {
namespace {

enum PacketFlag { Unreliable = 1, RawBytes = 2 };
// Encode sends the place of the value's type in the variant as its kind, so another order here or
// there changes the format.
enum ValueKind { IntValue, FloatValue, TextValue };  // as NetData lists them

void AppendNumber(std::string& wire, std::uint32_t number) {
    // 258 goes out as 2, 1, 0, 0. Negative numbers wrap, -1 to four bytes of 255, and the casts in
    // Decode bring them back.
    for (int shift = 0; shift < 32; shift += 8) wire += static_cast<char>(number >> shift);
}

// Reads zeros once it has failed.
struct WireReader {
    std::string_view Bytes(std::size_t count) {
        failed |= count > rest.size();
        const std::string_view taken = failed ? std::string_view() : rest.substr(0, count);
        // Emptied after a failure, so that loops over the rest come to an end.
        rest = failed ? std::string_view() : rest.substr(count);
        return taken;
    }
    std::uint32_t Number(std::size_t size = 4) {
        std::uint32_t number = 0;
        int shift = 0;
        // As a signed char, a byte from 128 up would set all the higher bits too.
        for (const unsigned char byte : Bytes(size)) number |= std::uint32_t(byte) << 8 * shift++;
        return number;
    }

    std::string_view rest;
    bool failed = false;
};

void ReadValue(WireReader& reader, NetData& data) {
    const int key = static_cast<int>(reader.Number());
    // Keys must rise: 1, 3 passes, but 3, 3 and 3, 1 fail. So no value replaces an earlier one.
    reader.failed |= !data.Values().empty() && key <= data.Values().rbegin()->first;
    const std::uint32_t kind = reader.Number(1);
    // Read before the kind is looked at, since four bytes follow in each case: the whole number,
    // the bits of the float or the length of the text.
    const std::uint32_t content = reader.Number();
    if (kind == IntValue) data.SetInt(key, static_cast<std::int32_t>(content));
    if (kind == FloatValue) data.SetFloat(key, std::bit_cast<float>(content));
    if (kind == TextValue) data.SetText(key, std::string(reader.Bytes(content)));
    reader.failed |= kind > TextValue;
}

}  // namespace

std::string Packet::Encode() const {
    std::string wire(1, static_cast<char>((delivery == Delivery::Reliable ? 0 : Unreliable) | (bytes ? RawBytes : 0)));
    AppendNumber(wire, opCode);
    AppendNumber(wire, sender);
    AppendNumber(wire, receivers.size());
    for (const int receiver : receivers) AppendNumber(wire, receiver);
    // Raw bytes carry no length, so nothing may follow them.
    if (bytes) return wire.append(bytes->begin(), bytes->end());

    for (const auto& [key, value] : data.Values()) {
        AppendNumber(wire, key);
        wire += static_cast<char>(value.index());
        if (const auto* whole = std::get_if<IntValue>(&value)) AppendNumber(wire, *whole);
        if (const auto* real = std::get_if<FloatValue>(&value)) AppendNumber(wire, std::bit_cast<std::uint32_t>(*real));
        if (const auto* text = std::get_if<TextValue>(&value)) {
            AppendNumber(wire, text->size());
            wire += *text;
        }
    }
    return wire;
}

std::optional<Packet> Packet::Decode(std::string_view wire) {
    if (wire.size() > c_maxPacketBytes) return std::nullopt;
    WireReader reader{wire};
    Packet packet;
    const std::uint32_t flags = reader.Number(1);
    // Both flags together make 3; anything above has an unknown bit.
    reader.failed |= flags > (Unreliable | RawBytes);
    if (flags & Unreliable) packet.delivery = Delivery::UnreliableSequenced;
    packet.opCode = static_cast<int>(reader.Number());
    packet.sender = static_cast<int>(reader.Number());
    // The number of receivers is only a claim. Nothing is reserved for it, and the loop ends as
    // soon as the bytes run out.
    for (std::uint32_t left = reader.Number(); left > 0 && !reader.failed; --left) {
        packet.receivers.push_back(static_cast<int>(reader.Number()));
    }
    // With the flag set and nothing left this is an empty vector, not none, so the packet still
    // counts as one of raw bytes.
    if (flags & RawBytes) packet.bytes.emplace(reader.rest.begin(), reader.rest.end());
    while (!packet.bytes && !reader.failed && !reader.rest.empty()) ReadValue(reader, packet.data);
    if (reader.failed) return std::nullopt;
    return packet;
}

}  // namespace services
