/*
 * Runs the advert service and puts the placement limits in front of it. Once ShouldRun holds, the
 * service is initialised, and PerformOperation waits for the backend's settings to build the
 * counts from. ShowAdvert repeats the whole check of IsAdReady, so a button that was drawn earlier
 * can't pass a limit reached since.
 */
#include "game/platform/model/adverts/advertising_provider.h"

#include <utility>

#include "game/core/settings/settings.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/providers/property_provider.h"
#include "game/online/session/game_server_backend.h"
#include "game/platform/privacy/compliance.h"

void AdvertisingProvider::Describe(engine::TypeBuilder<AdvertisingProvider>& type) {
    type.Class<Provider>("AdvertisingProvider");
}

bool AdvertisingProvider::ShouldRun() const {
    return Compliance::GDPRAccepted() && services::Adverts::Get().IsSupported() &&
           ClientCompatibilityProvider::IsAuthenticatedAndCompatible();
}

void AdvertisingProvider::BeginPerformOperation() {
    services::Adverts::Get().Initialise(QM::Settings::Instance().AdvertsGameID, false);
}

void AdvertisingProvider::PerformOperation() {
    // Once the data exists the settings aren't asked for again, so later changes to them don't
    // reach it.
    const AdvertSettings* const settings = m_advertisingData ? nullptr : PropertyProvider::AdvertSettings();
    if (settings) m_advertisingData = std::make_unique<::AdvertisingData>(*settings);
}

bool AdvertisingProvider::IsAdReady(const std::string& placementId) const {
    // The limits come last, since asking them may begin a new window and write it to the stored
    // settings, even from this const method.
    return !placementId.empty() && ShouldRun() && m_advertisingData && services::Adverts::Get().IsReady(placementId) &&
           m_advertisingData->CanWatchAdvert(placementId);
}

// It counts from its beginning, whatever the player does then.
bool AdvertisingProvider::ShowAdvert(const std::string& placementId, std::function<void(ShowResult)> callback) {
    if (!IsAdReady(placementId)) return false;
    const std::string& playerId = GameServerBackend::Instance()->UserId();
    // An advert that the service refuses to show uses up nothing of the limits.
    if (!services::Adverts::Get().Show(placementId, playerId, std::move(callback))) return false;
    m_advertisingData->WatchedAdvert(placementId);
    return true;
}
