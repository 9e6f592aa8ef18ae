#include "game/devtools/traffic/displayed_entries.h"

#include <algorithm>
#include <variant>

#include "engine/time/clock.h"
#include "game/core/data/json.h"
#include "game/core/text/string_extension_methods.h"
#include "game/sim/sync/net_message.h"

namespace {

template <class... Texts>
bool AnyIsIn(const std::vector<std::string>& terms, const Texts&... texts) {
    const auto isIn = [&](const std::string& term) {
        return (QM::StringExtensionMethods::Contains(texts, term, QM::StringComparison::OrdinalIgnoreCase) || ...);
    };
    return std::ranges::any_of(terms, isIn);
}

// "1: 20, 2: Anna".
std::string TextOf(const services::NetData& data) {
    std::string text;
    for (const auto& [key, value] : data.Values()) {
        if (!text.empty()) text += ", ";
        text += std::to_string(key) + ": ";
        if (const auto* const written = std::get_if<std::string>(&value)) {
            text += *written;
        } else if (const auto* const number = std::get_if<float>(&value)) {
            text += std::to_string(*number);
        } else {
            text += std::to_string(std::get<std::int32_t>(value));
        }
    }
    return text;
}

const char* NameOf(DisplayedRealTimePacket::Direction direction) {
    using Direction = DisplayedRealTimePacket::Direction;
    return direction == Direction::Outgoing ? "Outgoing" : direction == Direction::Incoming ? "Incoming" : "Unknown";
}

}  // namespace

const std::string& PrettyJson::Of(const std::string& json) {
    if (m_laidOut.empty() && !json.empty()) m_laidOut = QM::JsonHelper::FormatJson(json);
    return m_laidOut;
}

// --- Requests

void DisplayedRequestResponsePair::Describe(engine::TypeBuilder<DisplayedRequestResponsePair>& type) {
    type.Record("DisplayedRequestResponsePair");
    type.Field("m_guid", &DisplayedRequestResponsePair::GUID);
    type.Field("m_requestStackTrace", &DisplayedRequestResponsePair::RequestStackTrace);
    type.Field("m_requestClass", &DisplayedRequestResponsePair::RequestClass);
    type.Field("m_requestEventKey", &DisplayedRequestResponsePair::RequestEventKey);
    type.Field("m_requestJSON", &DisplayedRequestResponsePair::RequestJSON);
    type.Field("m_responseJSON", &DisplayedRequestResponsePair::ResponseJSON);
    ENGINE_FIELDS(m_queryCounts_Keys, m_queryCounts_Values);
}

bool DisplayedRequestResponsePair::MatchesSearch(const std::vector<std::string>& splitSearch) const {
    return AnyIsIn(splitSearch, RequestJSON, ResponseJSON);
}

void DisplayedRequestResponsePair::OnBeforeSerialize() {
    m_queryCounts_Keys.clear();
    m_queryCounts_Values.clear();
    for (const auto& [key, count] : QueryCounts) {
        m_queryCounts_Keys.push_back(key);
        m_queryCounts_Values.push_back(count);
    }
}

// A file may have lists of unequal length: what has no partner is left out.
void DisplayedRequestResponsePair::OnAfterDeserialize() {
    QueryCounts.clear();
    const std::size_t count = std::min(m_queryCounts_Keys.size(), m_queryCounts_Values.size());
    for (std::size_t i = 0; i < count; ++i) QueryCounts[m_queryCounts_Keys[i]] = m_queryCounts_Values[i];
}

// --- Pushes

DisplayedMessage::DisplayedMessage(const services::Json& push)
    : MessageTime(engine::Clock::UtcNow()), RequestClass(push["@class"].AsString()), RequestJSON(push.ToText()) {
    m_hasErrors = push.Has("error");
    if (push["type"] != "push") return;
    RequestEventKey = push.Has("extCode") ? push["extCode"].AsString() : "MISSING";
}

bool DisplayedMessage::MatchesSearch(const std::vector<std::string>& splitSearch) const {
    return AnyIsIn(splitSearch, RequestJSON);
}

// --- Packets

DisplayedRealTimePacket::DisplayedRealTimePacket(int opCode, Direction direction)
    : PacketTime(engine::Clock::UtcNow()), PacketDirection(direction), m_opCode(opCode) {}

DisplayedRealTimePacket::DisplayedRealTimePacket(const NetMessage& netMessage, const services::NetData& data,
                                                 int packetSize, Direction direction)
    : DisplayedRealTimePacket(netMessage.OpCode(), direction) {
    PacketContents = TextOf(data);
    m_packetSize = packetSize;
}

DisplayedRealTimePacket::DisplayedRealTimePacket(const services::Packet& packet, Direction direction)
    : DisplayedRealTimePacket(packet.opCode, direction) {
    PacketContents = packet.bytes ? std::to_string(packet.bytes->size()) + " bytes" : TextOf(packet.data);
    m_packetSize = static_cast<int>(packet.Encode().size());
}

std::string DisplayedRealTimePacket::Message() const {
    return std::string(NameOf(PacketDirection)) + " Packet: " + std::to_string(m_opCode);
}

bool DisplayedRealTimePacket::MatchesSearch(const std::vector<std::string>& splitSearch) const {
    return AnyIsIn(splitSearch, PacketContents, std::to_string(m_opCode));
}
