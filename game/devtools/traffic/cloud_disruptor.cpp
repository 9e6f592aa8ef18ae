/*
 * Delays or loses requests on their way to the server and back. CloudDisruptor holds the choice,
 * one config for all requests plus exceptions by name, and stores it at each change. DisruptedLine
 * carries the requests: Carry looks up the config and puts the sending, and later the answer, into
 * queues that OnUpdate empties as their times come. Begin has to run first, since it sets the line
 * and joins it to the loop; the stored choice is read with the first request.
 */
#include "game/devtools/traffic/cloud_disruptor.h"

#include <algorithm>
#include <utility>

#include "engine/base/process_state.h"
#include "engine/device/stored_settings.h"
#include "engine/time/clock.h"
#include "engine/time/loop.h"
#include "game/devtools/overlays/alerts.h"
#include "services/backend/backend_client.h"

namespace {

using Config = CloudDisruptor::DisruptionConfig;
using services::Json;

Json ToJson(const QM::MinMaxRange& range) {
    return Json::Array({Json(double{range.rangeStart}), Json(double{range.rangeEnd})});
}
Json ToJson(const Config& config) {
    return Json::Object({{"lostOnWayOut", Json(config.LostOnWayOut)},
                         {"lostOnWayBack", Json(config.LostOnWayBack)},
                         {"sendDelay", ToJson(config.SendDelay)},
                         {"receiveDelay", ToJson(config.ReceiveDelay)}});
}

// Bounds both ends to 0 to 60 seconds and puts them in order, so that later code can rely on start
// <= end: a stored [90, -5] becomes 60 and 0, then the range 0 to 60.
QM::MinMaxRange RangeFrom(const Json& json) {
    constexpr double c_most = 60;
    const auto at = [&](std::size_t index) {
        return static_cast<float>(std::clamp(json.At(index).AsDouble(), 0.0, c_most));
    };
    return {std::min(at(0), at(1)), std::max(at(0), at(1))};
}
Config ConfigFrom(const Json& json) {
    return {json["lostOnWayOut"].AsBool(), json["lostOnWayBack"].AsBool(), RangeFrom(json["sendDelay"]),
            RangeFrom(json["receiveDelay"])};
}

// A text that can't be parsed becomes an empty Json, from which the callers read their defaults.
Json Stored(const char* key) {
    return Json::Parse(engine::StoredSettings::GetText(key)).value_or(Json());
}

}  // namespace

// --- What is disrupted

const engine::EnumTable& EnumTableOf(CloudDisruptor::DisruptionPreset) {
    // The numbers have to follow the order of the enum's declaration. TrafficPanel casts such a
    // number straight to a preset.
    static constexpr engine::EnumMember members[] = {
        {"Off", 0}, {"ModerateDelays", 1}, {"ExtremeDelays", 2}, {"LostOnWayOut", 3}, {"LostOnWayBack", 4}};
    static constexpr engine::EnumTable table{"CloudDisruptor.DisruptionPreset", members};
    return table;
}
const engine::EnumTable& EnumTableOf(CloudDisruptor::KnownRequest) {
    static constexpr engine::EnumMember members[] = {{"Player_GetRovorodRewardProgress", 0},
                                                     {"DailyLoginRewards_GetRewardData", 1}};
    static constexpr engine::EnumTable table{"CloudDisruptor.KnownRequest", members};
    return table;
}

void CloudDisruptor::DisruptionConfig::Describe(engine::TypeBuilder<DisruptionConfig>& type) {
    type.Record("CloudDisruptor.DisruptionConfig");
    ENGINE_FIELDS(LostOnWayOut, LostOnWayBack, SendDelay, ReceiveDelay);
}
void CloudDisruptor::SpecificRequestDisruption::Describe(engine::TypeBuilder<SpecificRequestDisruption>& type) {
    type.Record("CloudDisruptor.SpecificRequestDisruption");
    ENGINE_FIELDS(LostOnWayOut, LostOnWayBack, SendDelay, ReceiveDelay, RequestName);
}
void CloudDisruptor::Describe(engine::TypeBuilder<CloudDisruptor>& type) {
    type.Class<SingletonSettingsAsset>("CloudDisruptor");
    ENGINE_FIELDS(GlobalDisruption, SpecificRequestDisruptions);
}

// The upper end is enough to tell: a range of 0 to 1 can delay, one of 0 to 0 can't.
bool CloudDisruptor::DisruptionConfig::Disrupts() const {
    return LostOnWayOut || LostOnWayBack || SendDelay.rangeEnd > 0 || ReceiveDelay.rangeEnd > 0;
}

// Off and unknown numbers both give the empty config, which disrupts nothing.
Config CloudDisruptor::ConfigOf(DisruptionPreset preset) {
    switch (preset) {
        case DisruptionPreset::ModerateDelays:
            return {.SendDelay = {0, 1}, .ReceiveDelay = {0, 1}};
        case DisruptionPreset::ExtremeDelays:
            return {.SendDelay = {0, 6}, .ReceiveDelay = {0, 6}};
        case DisruptionPreset::LostOnWayOut:
            return {.LostOnWayOut = true};
        case DisruptionPreset::LostOnWayBack:
            return {.LostOnWayBack = true};
        default:
            return {};
    }
}

void CloudDisruptor::Choose(DisruptionPreset preset) {
    GlobalDisruption = ConfigOf(preset);
    // Other presets leave the exceptions alone, and these still win over the new global config.
    if (preset == DisruptionPreset::Off) SpecificRequestDisruptions.clear();
    Save();
}

// The old exception goes first, so a request has at most one after this. "Off" is kept as an
// exception while the global config disrupts: under ExtremeDelays it lets this one request pass
// freely. With nothing disrupted globally it would say nothing new and is left out.
void CloudDisruptor::ChooseFor(const std::string& request, DisruptionPreset preset) {
    std::erase_if(SpecificRequestDisruptions, [&](const auto& known) { return known.RequestName == request; });
    const bool changesNothing = preset == DisruptionPreset::Off && !GlobalDisruption.Disrupts();
    if (!changesNothing) SpecificRequestDisruptions.push_back({ConfigOf(preset), request});
    Save();
}

// An exception replaces the global config as a whole; the two aren't merged. The reference points
// into the members, so copy it if it must outlive a change of choice.
const Config& CloudDisruptor::ConfigFor(const std::string& request) const {
    const auto found = std::ranges::find(SpecificRequestDisruptions, request, &SpecificRequestDisruption::RequestName);
    return found == SpecificRequestDisruptions.end() ? GlobalDisruption : *found;
}

bool CloudDisruptor::IsOn() const {
    return GlobalDisruption.Disrupts() ||
           std::ranges::any_of(SpecificRequestDisruptions, &SpecificRequestDisruption::Disrupts);
}

void CloudDisruptor::Save() const {
    Json specific = Json::Array();
    for (const SpecificRequestDisruption& disruption : SpecificRequestDisruptions) {
        // ToJson takes the exception as its base config, which has no name, so the name is added
        // here. Load reads it back under the same key.
        specific.Add(ToJson(disruption))["request"] = disruption.RequestName;
    }
    engine::StoredSettings::SetText(c_prefsKey_global, ToJson(GlobalDisruption).ToText());
    engine::StoredSettings::SetText(c_prefsKey_specific, specific.ToText());
}

void CloudDisruptor::Load() {
    if (engine::StoredSettings::Has(c_prefsKey_global)) GlobalDisruption = ConfigFrom(Stored(c_prefsKey_global));
    // A stored list replaces the present one, even when it is empty. Without the key the list
    // stays as it is.
    if (engine::StoredSettings::Has(c_prefsKey_specific)) {
        SpecificRequestDisruptions.clear();
        const Json stored = Stored(c_prefsKey_specific);
        for (const Json& disruption : stored.Items()) {
            SpecificRequestDisruptions.push_back({ConfigFrom(disruption), disruption["request"].AsString()});
        }
    }
    // The flag is set only once something is disrupted, so a load that finds nothing doesn't use
    // up the one warning.
    if (!IsOn() || std::exchange(m_hasWarnedOfPrefsLoad, true)) return;
    if (const auto alerts = QM::OnScreenDebugAlerts::Instance())
        alerts->DisplayAlert("Requests are still disrupted: see the command \"traffic\".");
}

// --- The line

void DisruptedLine::Begin() {
    DisruptedLine& line = engine::ProcessState<DisruptedLine>();
    RequestDisruption::Set(&line);
    engine::Loop::Join(engine::FrameStep::Callbacks, [&line] { line.OnUpdate(); });
}

// Decides the fate of a request as it sets out. Lost on the way out, it isn't sent at all; lost on
// the way back, the server does its work but the answer is dropped. Both report a timeout through
// the same answered callback.
void DisruptedLine::Carry(const std::string& request, Send send, Answered answered) {
    auto* const disruptor = CloudDisruptor::Instance();
    // The flag is touched only if there is a disruptor; without one, the next request tries again.
    if (disruptor && !std::exchange(m_isLoaded, true)) disruptor->Load();
    // A copy, because onAnswer uses it much later, when the choice may be another. A request keeps
    // the config it started with.
    const Config config = disruptor ? disruptor->ConfigFor(request) : Config();
    constexpr auto c_timeout = static_cast<float>(services::BackendClient::c_timeoutSeconds);
    const auto isLost = [answered] { answered(services::BackendAnswer::Failure("timeout")); };
    // Lost requests wait in a queue of their own, so they don't hold up those that get through. As
    // all wait equally long, that queue is in order of time too.
    if (config.LostOnWayOut) return Queue(m_lost, c_timeout, isLost);
    const auto onAnswer = [this, config, answered, isLost](const services::BackendAnswer& answer) {
        if (config.LostOnWayBack) return Queue(m_lost, c_timeout, isLost);
        Queue(m_back, config.ReceiveDelay.GetRandomValue(), [answered, answer] { answered(answer); });
    };
    Queue(m_out, config.SendDelay.GetRandomValue(), [send, onAnswer] { send(onAnswer); });
}

// At once when nothing is before it and it isn't late.
void DisruptedLine::Queue(std::deque<Waiting>& way, float delay, std::function<void()> go) {
    // An empty queue and no delay mean no waiting for the next frame. With something queued, even
    // a delay of 0 has to line up, or it would overtake.
    if (way.empty() && delay <= 0) return go();
    way.push_back({engine::Clock::SinceStartUnscaled() + delay, std::move(go)});
}

void DisruptedLine::Move(std::deque<Waiting>& way) {
    // Looks at the front alone, which keeps the order: if the first is due at 5 s and the second
    // at 1 s, both leave at 5 s.
    while (!way.empty() && way.front().due <= engine::Clock::SinceStartUnscaled()) {
        // Taken out before it runs, since go may put new entries into this same queue.
        const std::function<void()> go = std::move(way.front().go);
        way.pop_front();
        go();
    }
}

void DisruptedLine::OnUpdate() {
    // Out comes before back, so an answer given during the sending can still arrive in this frame.
    Move(m_out);
    Move(m_back);
    Move(m_lost);
}
