/*
 * Answers what a client asks about versions, time, card definitions and properties.
 * SetClientVersion also stores the caller's clock offset, which GetServerTime then reports. The
 * rest only reads the game data, which CheckVersions has tested for versions that can be compared.
 */
#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

#include "server/play/feature.h"
#include "server/rules/adverts.h"

namespace server {
namespace {

using VersionNumbers = std::array<unsigned, 4>;

// "1.2" or "1.2.3"; whatever follows the numbers doesn't count.
std::optional<VersionNumbers> ReadVersion(std::string_view text) {
    // Numbers that aren't given stay 0, so "1.2" equals "1.2.0" and arrays compare number by
    // number.
    VersionNumbers numbers{};
    const char* next = text.data();
    const char* const end = next + text.size();
    for (unsigned& number : numbers) {
        const auto [after, error] = std::from_chars(next, end, number);
        // Each dot has to be followed by a number: "1.2b" reads as 1.2, but "1.2." and an empty
        // text give nothing.
        if (error != std::errc()) return std::nullopt;
        if (after == end || *after != '.') break;
        next = after + 1;
    }
    return numbers;
}

Json GetServerTime(Call& call) {
    return Json::Object({{"serverTime", call.now}, {"clientOffset", call.caller.clockOffsetHours}});
}

Json SetClientVersion(Call& call) {
    constexpr double kQuarterHour = 15 * 60 * 1000;
    // Rounding to quarter hours drops the delay of the request and small errors of the clock. A
    // client that is 329 minutes ahead gives 21.9 quarters, thus 22, which is 5.5 hours.
    const double quarters = std::round(static_cast<double>(call.Int("localTime_ms") - call.now) / kQuarterHour);
    // Clamped to 14 hours either way while still in quarters, so a wildly wrong clock can't shift
    // the caller's day any further.
    call.caller.clockOffsetHours = static_cast<int>(std::clamp(quarters, -14.0 * 4, 14.0 * 4)) / 4.0;

    const Json& versions = call.data.File("versions");
    const std::optional<VersionNumbers> client = ReadVersion(call.Text("clientVersion"));
    // Only now, so that the answer holds the offset just set.
    Json answer = GetServerTime(call);
    // An empty optional is less than any version. A client whose version can't be read is thus
    // incompatible and is told of an update.
    answer["compatible"] = client >= ReadVersion(versions["oldestClient"].AsString());
    answer["updateAvailable"] = client < ReadVersion(versions["newestClient"].AsString());
    answer["serverClientVersion"] = versions["newestClient"];
    answer["matchMakingVersion"] = versions["matchMakingVersion"];
    answer["gsSettings"]["connectivity"]["telemetry"] =
        Json::Object({{"sendTimeoutTelemetry", false},
                      {"generalRequestTracking", Json::Object({{"enabled", false}, {"sendCount", 0}})}});
    return answer;
}

Json GetUnitDefinitions(Call& call) {
    return Json::Object({{"versionRevision", call.data.Revision()}, {"results", call.data.File("definitions")}});
}

Json CheckIsReloadRequired(Call& call) {
    // Any difference counts, even a higher number, as the client may come from other data.
    return Json::Object({{"reloadRequired", call.Int("unitDefsId") != call.data.Revision()}});
}

Json GetPropertySet(Call& call) {
    if (call.Text("shortCode") != "Client") throw Refusal("UNKNOWN_PROPERTY_SET");
    // A copy, since what follows changes it for this caller alone.
    Json properties = call.data.File("properties");
    if (!AdvertsPay(call)) properties.Erase("AdvertSettings");
    for (const auto& [name, path] : call.data.Property("WebData").Members()) {
        // The data holds only paths; the address in front is that of the link by which the caller
        // came.
        properties["WebData"][name] = call.caller.link.fileAddress + path.AsString();
    }
    return Json::Object({{"propertySet", properties}});
}

void CheckVersions(const DataCheck& file, const GameData&) {
    const std::optional<VersionNumbers> oldest = ReadVersion(file["oldestClient"].Text());
    file["oldestClient"].Require(oldest.has_value(), "expected a version such as \"1.2.0\"");
    // The two may be equal, which leaves a single version without an update.
    file["newestClient"].Require(ReadVersion(file["newestClient"].Text()) >= oldest, "is older than the oldest");
    file["matchMakingVersion"].Text();
}

}  // namespace

Feature ConfigurationFeature() {
    return {
        .name = "configuration",
        .rules = {{".propertySet", {Attribute::Text("shortCode")}, GetPropertySet},
                  {"SetClientVersion",
                   {Attribute::Text("clientVersion"), Attribute::Int("localTime_ms", 0, int64_t{1} << 53)},
                   SetClientVersion},
                  {"GetServerTime", {}, GetServerTime},
                  {"GetUnitDefinitions", {}, GetUnitDefinitions},
                  {"CheckIsReloadRequired",
                   {Attribute::Int("unitDefsId", INT32_MIN, INT32_MAX)},
                   CheckIsReloadRequired}},
        .dataFile = "versions",
        .checkData = CheckVersions,
    };
}

}  // namespace server
