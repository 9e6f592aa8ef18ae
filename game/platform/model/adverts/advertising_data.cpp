/*
 * Decides whether another advert may be watched at a placement, and keeps the counts in the
 * device's stored settings so that they outlast a restart. The constructor loads both windows of
 * each configured placement. CanWatchAdvert first lets UpdateResetTimes begin anew what is over,
 * then compares the counts with the limits. WatchedAdvert only adds to the counts, so the windows
 * must have been brought up to date before it. An id without settings is refused and never
 * counted.
 */
#include "game/platform/model/adverts/advertising_data.h"

#include <algorithm>

#include "engine/device/stored_settings.h"
#include "game/core/text/device_time.h"

namespace {

bool IsPaced(const AdvertSettings::PlacementSettings& placement) {
    return placement.pacingLimit > 0;
}

QM::DateTime InSeconds(std::int64_t seconds) {
    constexpr std::int64_t c_year = 365 * 24 * 60 * 60;
    // The bounds keep a window between nothing and 365 days: -5 gives one that ends now, and
    // 40,000,000 is cut to 31,536,000.
    return QM::DeviceTime::Now() + std::chrono::seconds(std::clamp<std::int64_t>(seconds, 0, c_year));
}

}  // namespace

// --- One window

void AdvertisingData::Window::Load(QM::DateTime nextEnd) {
    using engine::StoredSettings;
    // Missing entries are written first, so the reads below find a value even on the first run.
    // Both keys must be set before this is called.
    if (!StoredSettings::Has(watchedKey)) StoredSettings::SetInt(watchedKey, 0);
    if (!StoredSettings::Has(resetTimeKey)) StoredSettings::SetText(resetTimeKey, QM::DeviceTime::ToText(nextEnd));
    watched = StoredSettings::GetInt(watchedKey);
    end = QM::DeviceTime::FromText(StoredSettings::GetText(resetTimeKey));
}

void AdvertisingData::Window::Begin(QM::DateTime newEnd) {
    watched = 0;
    // Memory holds whole seconds only; the fraction of newEnd is dropped.
    end = std::chrono::floor<std::chrono::seconds>(newEnd);
    engine::StoredSettings::SetInt(watchedKey, 0);
    engine::StoredSettings::SetText(resetTimeKey, QM::DeviceTime::ToText(newEnd));
}

void AdvertisingData::Window::Count() {
    engine::StoredSettings::SetInt(watchedKey, ++watched);
}

// A window can't end after one that begins now: the clock was ahead when it began.
bool AdvertisingData::Window::IsOver(QM::DateTime nextEnd) const {
    // With a pacing of 600 seconds, a window begun at 12:00 ends at 12:10. If the clock is then
    // set back to 11:00, a new one would end at 11:10, so the old one counts as over instead of
    // blocking for over an hour.
    return !end || QM::DeviceTime::Now() > *end || *end > nextEnd;
}

// --- All placements

AdvertisingData::AdvertisingData(const AdvertSettings& settings) {
    for (const auto& [id, placement] : settings.placementSettings) {
        const std::string prefix = "Advertising." + id + ".";
        Placement& known = m_placements[id];
        known.settings = placement;
        // The stored counts hang on these exact names. The cap's say Daily even where its window
        // is a number of seconds.
        known.capping = {.watchedKey = prefix + "DailyWatched", .resetTimeKey = prefix + "DailyResetTime"};
        known.pacing = {.watchedKey = prefix + "PacingWatched", .resetTimeKey = prefix + "PacingResetTime"};
        known.capping.Load(NextCappingTime(placement));
        known.pacing.Load(NextPacingTime(placement));
    }
}

QM::DateTime AdvertisingData::NextPacingTime(const PlacementSettings& settings) {
    return InSeconds(settings.pacingSecondsTimeInterval);
}

QM::DateTime AdvertisingData::NextCappingTime(const PlacementSettings& settings) {
    if (!settings.isCappingDaily) return InSeconds(settings.cappingSecondsTimeInterval);
    // The last second of the current day, 23:59:59.
    return std::chrono::floor<std::chrono::days>(QM::DeviceTime::Now()) + std::chrono::days(1) -
           std::chrono::seconds(1);
}

void AdvertisingData::UpdateResetTimes(const std::string& placementId) {
    const auto found = m_placements.find(placementId);
    if (found == m_placements.end()) return;
    auto& [settings, capping, pacing] = found->second;
    if (const QM::DateTime next = NextCappingTime(settings); capping.IsOver(next)) capping.Begin(next);
    if (!IsPaced(settings)) return;
    if (const QM::DateTime next = NextPacingTime(settings); pacing.IsOver(next)) pacing.Begin(next);
}

bool AdvertisingData::CanWatchAdvert(const std::string& placementId) {
    const auto found = m_placements.find(placementId);
    if (found == m_placements.end()) return false;
    UpdateResetTimes(placementId);
    const auto& [settings, capping, pacing] = found->second;
    constexpr int c_noCap = -1;
    // A limit of -1 means no cap, while 0 refuses every advert, since 0 watched already reaches
    // it. For pacing it is different: there 0 or less means no limit.
    if (settings.cappingLimit != c_noCap && capping.watched >= settings.cappingLimit) return false;
    return !IsPaced(settings) || pacing.watched < settings.pacingLimit;
}

void AdvertisingData::WatchedAdvert(const std::string& placementId) {
    const auto found = m_placements.find(placementId);
    if (found == m_placements.end()) return;
    found->second.capping.Count();
    if (IsPaced(found->second.settings)) found->second.pacing.Count();
}

void AdvertisingData::ResetData() {
    for (auto& [id, placement] : m_placements) {
        placement.capping.Begin(NextCappingTime(placement.settings));
        placement.pacing.Begin(NextPacingTime(placement.settings));
    }
}
