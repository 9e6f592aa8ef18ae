#pragma once

#include <functional>
#include <memory>
#include <string>

#include "game/core/services/provider.h"
#include "game/platform/model/adverts/advertising_data.h"
#include "services/adverts.h"

// Shows films that the player may watch for a small reward. Each place in the game that offers one has an id, and its
// own limits. Whoever shows a button for it asks IsAdReady first, also in every frame.
class AdvertisingProvider : public QM::Provider<AdvertisingProvider> {
public:
    static void Describe(engine::TypeBuilder<AdvertisingProvider>& type);

    using ShowResult = services::Adverts::Result;

    virtual bool IsAdReady(const std::string& placementId) const;
    // False when none was begun: nobody is called then. Only a finished one earns the reward.
    virtual bool ShowAdvert(const std::string& placementId, std::function<void(ShowResult)> callback);

    // None before the backend's settings are there; those of a run hold until its end.
    ::AdvertisingData* AdvertisingData() const { return m_advertisingData.get(); }

    // Once the player has consented, and signed in with a client that may play.
    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override {}

private:
    std::unique_ptr<::AdvertisingData> m_advertisingData;
};
