/*
 * Prices the wait for a chest in hard currency, and tells when an advert may shorten it and by how
 * much.
 */
#include "game/meta/chests/model/slots/slot_prices.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "game/online/providers/property_provider.h"
#include "game/online/requests/server_time.h"
#include "game/platform/model/adverts/advertising_provider.h"

int GetNowHardCurrencyCost(const MatchWinGachaBox& chest) {
    const GachaSettings settings = PropertyProvider::GachaSettingsOrDefaults();
    // The price divides by this length, so without a positive one it is 0.
    if (settings.rushTimeBucket <= 0) return 0;

    const bool isTicking = chest.isUnlocking && ServerTime::IsServerTimeValid();
    // Without a valid server time the whole duration counts. A time left below zero counts as
    // none.
    const std::chrono::milliseconds span =
        std::max(isTicking ? chest.GetTimeRemaining() : std::chrono::milliseconds(chest.UnlockDuration()), {});
    // A begun bucket counts in full: 601 seconds in buckets of 600 make 2, which at 5 each cost
    // 10.
    const float buckets =
        std::ceil(static_cast<float>(span.count()) / (static_cast<float>(settings.rushTimeBucket) * 1000));
    const double price = static_cast<double>(buckets) * settings.rushCostPerTimeBucket;
    // Clamped while still a double, since casting one beyond the range of int is undefined.
    return static_cast<int>(std::clamp<double>(price, 0, std::numeric_limits<int>::max()));
}

bool AdvertValid(const MatchWinGachaBox& chest) {
    return (chest.IsActivelyUnlocking() || chest.isQueued) && chest.advertsWatched < chest.MaximumAdverts() &&
           !chest.askedForAdvert && chest.AboveMinimumTimeForAdverts() && AdvertisingProvider::HasInstance() &&
           AdvertisingProvider::Instance()->IsAdReady(chest.AdvertPlacementType());
}

TimeLeft TakenOffByAdvert(const MatchWinGachaBox& chest) {
    return std::chrono::duration_cast<TimeLeft>(chest.UnlockDuration() * double{chest.AdvertReductionPercent()});
}
