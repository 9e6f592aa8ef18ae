#pragma once

#include <functional>
#include <string>
#include <utility>

#include "engine/objects/scene_object.h"
#include "game/platform/model/adverts/advertising_provider.h"

// Takes the real provider's place: at one place of the game an advert is always ready, and is watched to its end.
class WatchedAdverts : public AdvertisingProvider {
public:
    static void Describe(engine::TypeBuilder<WatchedAdverts>& type) {
        type.Class<AdvertisingProvider>("WatchedAdverts");
    }
    static void OfferAt(std::string placement) {
        engine::SceneObject::New("Adverts").AddComponent<WatchedAdverts>().m_placement = std::move(placement);
    }
    bool IsAdReady(const std::string& placement) const override { return placement == m_placement; }
    bool ShowAdvert(const std::string& /*placement*/, std::function<void(ShowResult)> callback) override {
        callback(ShowResult::Finished);
        return true;
    }

private:
    std::string m_placement;
};
