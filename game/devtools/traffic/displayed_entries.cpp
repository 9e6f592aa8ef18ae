/*
 * Builds the entries of the traffic inspector from requests, pushes and packets and gives them
 * their searchable text. Requests can also be turned into JSON and back, for which one table of
 * names serves both directions. Pushes and packets take the present time when constructed, while a
 * request's fields are filled in from outside, as it is sent and answered. Every kind searches
 * through the same helper.
 */
#include "game/devtools/traffic/displayed_entries.h"

#include <algorithm>
#include <variant>

#include "engine/time/clock.h"
#include "game/core/data/json.h"
#include "game/core/text/string_extension_methods.h"
#include "game/sim/sync/net_message.h"

namespace {

// True if any term is in any of the texts, whatever the case: "gold" and "gem" find a text with
// "GEM" alone. Without terms nothing matches, so a caller that wants everything for an empty
// search has to see to that itself.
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
            // std::to_string writes six decimals, so 1.5 reads "1.500000"; a search for a number
            // has to fit that.
            text += std::to_string(*number);
        } else {
            // What is neither text nor float has to be a 32-bit integer here; std::get throws for
            // anything else.
            text += std::to_string(std::get<std::int32_t>(value));
        }
    }
    return text;
}

// Pairs each stored name with its field. ToJson and From both walk this table, so a text added
// here is written and read alike. Renaming an entry makes files saved earlier lose that text.
constexpr struct {
    const char* name;
    std::string DisplayedRequestResponsePair::*text;
} c_storedTexts[] = {
    {"m_guid", &DisplayedRequestResponsePair::GUID},
    {"m_requestStackTrace", &DisplayedRequestResponsePair::RequestStackTrace},
    {"m_requestClass", &DisplayedRequestResponsePair::RequestClass},
    {"m_requestEventKey", &DisplayedRequestResponsePair::RequestEventKey},
    {"m_requestJSON", &DisplayedRequestResponsePair::RequestJSON},
    {"m_responseJSON", &DisplayedRequestResponsePair::ResponseJSON},
};

const char* NameOf(DisplayedRealTimePacket::Direction direction) {
    using Direction = DisplayedRealTimePacket::Direction;
    return direction == Direction::Outgoing ? "Outgoing" : direction == Direction::Incoming ? "Incoming" : "Unknown";
}

}  // namespace

// An empty text isn't remembered, so a look at a request without an answer doesn't spoil the later
// one.
const std::string& PrettyJson::Of(const std::string& json) {
    if (m_laidOut.empty() && !json.empty()) m_laidOut = QM::JsonHelper::FormatJson(json);
    return m_laidOut;
}

// --- Requests

bool DisplayedRequestResponsePair::MatchesSearch(const std::vector<std::string>& splitSearch) const {
    return AnyIsIn(splitSearch, RequestJSON, ResponseJSON);
}

services::Json DisplayedRequestResponsePair::ToJson() const {
    services::Json stored = services::Json::Object();
    for (const auto& [name, text] : c_storedTexts) stored[name] = this->*text;
    // Times are stored as bare counts of QM::DateTime's own unit. From has to build them with the
    // same duration type.
    stored["m_requestTime"] = RequestTime.time_since_epoch().count();
    stored["m_responseTime"] = ResponseTime.time_since_epoch().count();
    stored["m_profilerTime"] = services::Json(ProfilerTime);
    stored["m_hasErrors"] = HasErrors();
    // The map becomes two lists of equal length, in which a table and its count share an index:
    // {"players": 2, "items": 5} gives ["items", "players"] and [5, 2], as the map is sorted by
    // key.
    for (const auto& [table, count] : QueryCounts) {
        stored["m_queryCounts_Keys"].Add(table);
        stored["m_queryCounts_Values"].Add(count);
    }
    return stored;
}

DisplayedRequestResponsePair DisplayedRequestResponsePair::From(const services::Json& stored) {
    DisplayedRequestResponsePair pair;
    for (const auto& [name, text] : c_storedTexts) pair.*text = stored[name].AsString();
    pair.RequestTime = QM::DateTime(QM::DateTime::duration(stored["m_requestTime"].AsInt()));
    pair.ResponseTime = QM::DateTime(QM::DateTime::duration(stored["m_responseTime"].AsInt()));
    // A missing time reads as -1, not 0, so it still means that the server didn't say.
    pair.ProfilerTime = stored["m_profilerTime"].AsDouble(-1);
    pair.SetHasErrors(stored["m_hasErrors"].AsBool());
    const auto& tables = stored["m_queryCounts_Keys"].Items();
    const services::Json& counts = stored["m_queryCounts_Values"];  // what has no partner is left out
    // Stops at the shorter list: three tables with two counts give two entries.
    for (std::size_t i = 0; i < std::min(tables.size(), counts.Size()); ++i) {
        pair.QueryCounts[tables[i].AsString()] = static_cast<int>(counts.At(i).AsInt());
    }
    return pair;
}

// --- Pushes

DisplayedMessage::DisplayedMessage(const services::Json& push)
    : MessageTime(engine::Clock::UtcNow()), RequestClass(push["@class"].AsString()), RequestJSON(push.ToText()) {
    // Set before the return below, so it holds for pushes of every type.
    m_hasErrors = push.Has("error");
    // Other types keep an empty event key. "MISSING" marks a push that should have named one and
    // didn't.
    if (push["type"] != "push") return;
    RequestEventKey = push.Has("extCode") ? push["extCode"].AsString() : "MISSING";
}

bool DisplayedMessage::MatchesSearch(const std::vector<std::string>& splitSearch) const {
    return AnyIsIn(splitSearch, RequestJSON);
}

// --- Packets

DisplayedRealTimePacket::DisplayedRealTimePacket(int opCode, Direction direction)
    : PacketTime(engine::Clock::UtcNow()), PacketDirection(direction), m_opCode(opCode) {}

// The shared constructor sets time, direction and code; here the text and the size given by the
// caller are added.
DisplayedRealTimePacket::DisplayedRealTimePacket(const NetMessage& netMessage, const services::NetData& data,
                                                 int packetSize, Direction direction)
    : DisplayedRealTimePacket(netMessage.OpCode(), direction) {
    PacketContents = TextOf(data);
    m_packetSize = packetSize;
}

DisplayedRealTimePacket::DisplayedRealTimePacket(const services::Packet& packet, Direction direction)
    : DisplayedRealTimePacket(packet.opCode, direction) {
    PacketContents = packet.bytes ? std::to_string(packet.bytes->size()) + " bytes" : TextOf(packet.data);
    // The packet is encoded once more just to learn its size, a cost for each packet recorded.
    m_packetSize = static_cast<int>(packet.Encode().size());
}

std::string DisplayedRealTimePacket::Message() const {
    return std::string(NameOf(PacketDirection)) + " Packet: " + std::to_string(m_opCode);
}

bool DisplayedRealTimePacket::MatchesSearch(const std::vector<std::string>& splitSearch) const {
    // The code is searched as text, so "1" also finds 10 and 21.
    return AnyIsIn(splitSearch, PacketContents, std::to_string(m_opCode));
}
