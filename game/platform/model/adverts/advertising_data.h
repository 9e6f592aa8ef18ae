#pragma once

#include <map>
#include <optional>
#include <string>

#include "game/core/text/date_time_helper.h"
#include "game/online/requests/properties/store_settings.h"

// How many adverts were watched at each placement, as this device remembers it, and whether another is allowed. Two
// windows of time count them, by the device's clock: one that may be the day, and a short one against several in a row.
// A window begins when somebody asks after the end of the last one.
class AdvertisingData {
public:
    explicit AdvertisingData(const AdvertSettings& settings);

    bool CanWatchAdvert(const std::string& placementId);
    void WatchedAdvert(const std::string& placementId);
    void UpdateResetTimes(const std::string& placementId);
    void ResetData();  // as if none had been watched
    void Debug() const {}

private:
    using PlacementSettings = AdvertSettings::PlacementSettings;
    // One as it is stored: read once, since somebody may ask in every frame.
    struct Window {
        std::string watchedKey, resetTimeKey;
        int watched = 0;
        std::optional<QM::DateTime> end{};  // none for a damaged one, which is over

        void Load(QM::DateTime nextEnd);  // creates what isn't stored yet
        void Begin(QM::DateTime newEnd);
        void Count();
        bool IsOver(QM::DateTime nextEnd) const;
    };
    struct Placement {
        PlacementSettings settings;
        Window capping, pacing;
    };

    static QM::DateTime NextCappingTime(const PlacementSettings& settings);
    static QM::DateTime NextPacingTime(const PlacementSettings& settings);

    std::map<std::string, Placement, std::less<>> m_placements;
};
