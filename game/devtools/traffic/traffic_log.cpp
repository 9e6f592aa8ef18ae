/*
 * Records the traffic of the backend as a bounded list of entries. Follow hooks into
 * services::Traffic, whose events then create entries; an answer finds its request by number and
 * completes the entry already listed. Requests and pushes go through Masked before their text is
 * kept. Save and Open write the requests to a file and add them again.
 */
#include "game/devtools/traffic/traffic_log.h"

#include <algorithm>
#include <string_view>

#include "engine/base/letter_case.h"
#include "engine/base/process_state.h"
#include "engine/device/data_folder.h"
#include "engine/time/clock.h"

namespace {

// Part of a name is enough, in any case: "sessionToken" is lowered to "sessiontoken", which
// contains "token".
bool IsSecret(std::string_view written) {
    constexpr std::string_view c_secrets[] = {"password", "token", "secret", "credential", "signature"};
    const std::string name = engine::LowerCase(written);
    return std::ranges::any_of(c_secrets, [&](std::string_view secret) { return name.find(secret) != name.npos; });
}

}  // namespace

TrafficLog& TrafficLog::Instance() {
    return engine::ProcessState<TrafficLog>();
}

// Builds a masked copy and leaves the original as it was. A secret name hides its whole value,
// even an object or a list; other values are searched further down. A bare value without a name
// comes back unchanged.
services::Json TrafficLog::Masked(const services::Json& json) {
    using services::Json;
    if (json.IsArray()) {
        Json masked = Json::Array();
        for (const Json& item : json.Items()) masked.Add(Masked(item));
        return masked;
    }
    if (!json.IsObject()) return json;
    Json masked = Json::Object();
    for (const auto& [name, value] : json.Members()) masked[name] = IsSecret(name) ? Json("***") : Masked(value);
    return masked;
}

// Each call registers all the handlers anew, so a second one would list everything twice. They
// hold this, so the log has to outlive the traffic.
void TrafficLog::Follow() {
    services::Traffic& traffic = services::Traffic::Instance();
    traffic.requestSent.Add(
        [this](auto number, const auto& request, const auto& from) { OnRequestSent(number, request, from); });
    traffic.requestAnswered.Add([this](auto number, const auto& answer) { OnRequestAnswered(number, answer); });
    traffic.pushReceived.Add([this](const auto& push) { Add(std::make_shared<DisplayedMessage>(Masked(push))); });
    traffic.packetPassed.Add([this](const auto& packet, auto direction) { OnPacketPassed(packet, direction); });
}

// --- Files

std::filesystem::path TrafficLog::Save() const {
    services::Json requests = services::Json::Array();
    for (const auto& entry : m_entries) {
        // Pushes and packets are passed over. A request still waiting is saved too, with an empty
        // answer.
        if (const auto* const pair = dynamic_cast<const DisplayedRequestResponsePair*>(entry.get()))
            requests.Add(pair->ToJson());
    }
    const std::filesystem::path file = engine::DataFolder::Path() / "traffic.json";
    engine::WriteFileSafely(file, requests.ToText());
    return file;
}

bool TrafficLog::Open(const std::filesystem::path& file) {
    const std::string text = engine::ReadFile(file).value_or("");
    // A missing file, a damaged one and an empty list all end up without items, and so as false.
    const services::Json requests = services::Json::Parse(text).value_or(services::Json());
    // Goes through Add, so a long file pushes out the oldest entries here as well.
    for (const services::Json& request : requests.Items())
        Add(std::make_shared<DisplayedRequestResponsePair>(DisplayedRequestResponsePair::From(request)));
    return !requests.Items().empty();
}

// --- What passes

void TrafficLog::Add(std::shared_ptr<BaseDisplayedEntry> entry) {
    m_entries.push_back(std::move(entry));
    if (m_entries.size() > c_most) m_entries.pop_front();
    // The panel compares this number, as the size no longer changes once the list is full.
    ++m_changes;
}

void TrafficLog::OnRequestSent(std::int64_t number, const services::BackendRequest& request,
                               const std::source_location& from) {
    const auto pair = std::make_shared<DisplayedRequestResponsePair>();
    pair->GUID = std::to_string(number);
    pair->RequestClass = request.EventKey() ? "LogEventRequest" : "AccountRequest";
    pair->RequestEventKey = request.key;
    pair->RequestStackTrace = std::string(from.file_name()) + " (" + std::to_string(from.line()) + ")";
    pair->RequestJSON = Masked(request.attributes).ToText();
    pair->RequestTime = engine::Clock::UtcNow();
    // Held here as well as in the list, so that a late answer still finds its entry after a
    // thousand others have pushed it out.
    m_running[number] = pair;
    Add(pair);
}

void TrafficLog::OnRequestAnswered(std::int64_t number, const services::BackendAnswer& answer) {
    const auto found = m_running.find(number);
    // The number is unknown if, for instance, the request was sent before Follow.
    if (found == m_running.end()) return;
    DisplayedRequestResponsePair& pair = *found->second;
    pair.ResponseJSON = Masked(answer.body).ToText();
    pair.ResponseTime = engine::Clock::UtcNow();
    // Without a profile the time becomes -1, the mark for "didn't say".
    const services::Json& profiler = answer.body["profiler"];
    pair.ProfilerTime = profiler["milliseconds"].AsDouble(-1);
    for (const auto& [table, count] : profiler["queries"].Members())
        pair.QueryCounts[table] = static_cast<int>(count.AsInt());
    pair.SetHasErrors(answer.HasErrors());
    // Has to come after the last use of pair: if the list has dropped the entry, this map holds
    // its last owner and erasing destroys it.
    m_running.erase(found);
    ++m_changes;
}

void TrafficLog::OnPacketPassed(const services::Packet& packet, services::Traffic::PacketDirection direction) {
    const auto entry = std::make_shared<DisplayedRealTimePacket>(packet, direction);
    // Replaced before the entry is listed. Its size is still that of the real packet.
    if (packet.opCode == services::RelayCode::Enter) entry->PacketContents = "***";  // the match's token
    Add(entry);
}
