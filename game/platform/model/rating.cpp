/*
 * Decides whether the player may be asked for a rating, and remembers each request in the stored
 * settings. Two entries work together: a flag whose key holds the release version, and a JSON list
 * of request times shared by all releases. A request passes the check, is recorded and then shows
 * the dialog.
 */
#include "game/platform/model/rating.h"

#include "engine/device/stored_settings.h"
#include "engine/time/clock.h"
#include "game/core/settings/settings.h"
#include "services/address_opener.h"
#include "services/json.h"

namespace {

constexpr const char* c_allRequestsKey = "AllRatingRequests";

// A new release version makes a new key, so the flag of an earlier release no longer blocks. Only
// the key's presence is tested, not its value.
std::string KeyOfThisRelease() {
    return "RatingRequested_" + QM::Settings::Instance().ReleaseVersion;
}

// Tenths of a microsecond since 1601.
std::int64_t FileTimeNow() {
    using FileTicks = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;
    // sys_days counts from 1970, so this value is negative, and subtracting it adds 11,644,473,600
    // seconds.
    constexpr auto c_begin = std::chrono::sys_days(std::chrono::year(1601) / 1 / 1);
    return std::chrono::floor<FileTicks>(engine::Clock::UtcNow().time_since_epoch()).count() -
           FileTicks(c_begin.time_since_epoch()).count();
}

}  // namespace

void Rating::RequestUserRating() {
    if (!CanRequestRating()) return;
    // Recorded before the dialog is queued, so the request counts whatever the player does with
    // it.
    RecordRatingRequest();
    ShowInGameReviewPrompt();
}

bool Rating::CanRequestRating() {
    constexpr std::size_t c_mostInAYear = 3;
    return !engine::StoredSettings::Has(KeyOfThisRelease()) && GetRatingRequests().size() < c_mostInAYear;
}

void Rating::RecordRatingRequest() {
    engine::StoredSettings::SetInt(KeyOfThisRelease(), 1);
    services::Json times = services::Json::Array();
    // Copies only the times still inside the year, so older ones drop out of the store here.
    for (const std::int64_t time : GetRatingRequests()) times.Add(time);
    times.Add(FileTimeNow());
    engine::StoredSettings::SetText(c_allRequestsKey, services::Json::Object({{"Timestamps", times}}).ToText());
}

// What is damaged counts as none.
std::vector<std::int64_t> Rating::GetRatingRequests() {
    // 365 days make 315,360,000,000,000 ticks; the ll suffix keeps the product from overflowing an
    // int.
    constexpr std::int64_t c_year = 365ll * 24 * 60 * 60 * 10'000'000;
    const auto stored = services::Json::Parse(engine::StoredSettings::GetText(c_allRequestsKey));
    std::vector<std::int64_t> recent;
    if (!stored) return recent;
    for (const services::Json& time : (*stored).Get("Timestamps").Items()) {
        if (time.IsInt() && time.AsInt() >= FileTimeNow() - c_year) recent.push_back(time.AsInt());
    }
    return recent;
}

void Rating::ShowInGameReviewPrompt() {
    DialogDefinition_ReviewGame().EnqueueNow();
}

void Rating::GoToReviewPage() {
    services::AddressOpener::Open(QM::Settings::Instance().StoreURL());
}
