#pragma once

#include <string>

#include "game/online/requests/properties/store_settings.h"

// How many adverts were watched at each placement, as this device remembers it, and whether another is allowed.
class AdvertisingData {
public:
    explicit AdvertisingData(const AdvertSettings& settings) : m_settings(settings) {}

    bool CanWatchAdvert(const std::string& /*placementId*/) { return false; }
    void WatchedAdvert(const std::string& /*placementId*/) {}
    void UpdateResetTimes(const std::string& /*placementId*/) {}
    void ResetData() {}  // as if none had been watched

private:
    AdvertSettings m_settings;
};
