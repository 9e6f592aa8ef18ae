#pragma once

#include <functional>
#include <string>

#include "game/core/services/provider.h"

class AdvertisingData;

// Shows films that the player may watch for a small reward. Each place in the game that offers one has an id, and its
// own limits. Whoever shows a button for it asks IsAdReady first, also in every frame.
class AdvertisingProvider : public QM::Provider<AdvertisingProvider> {
public:
    static void Describe(engine::TypeBuilder<AdvertisingProvider>& type);

    enum class ShowResult { Failed, Skipped, Finished };

    virtual bool IsAdReady(const std::string& placementId) const;
    // False when none was begun: nobody is called then. Only a finished one earns the reward.
    virtual bool ShowAdvert(const std::string& placementId, std::function<void(ShowResult)> callback);

    ::AdvertisingData* AdvertisingData() const { return nullptr; }  // none before the backend's settings are there

    bool ShouldRun() const override { return false; }
    void BeginPerformOperation() override {}
    void PerformOperation() override {}
    void EndPerformOperation() override {}
};
