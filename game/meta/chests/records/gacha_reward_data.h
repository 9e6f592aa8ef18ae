#pragma once

#include <string>
#include <vector>

#include "engine/canvas/sprite.h"
#include "engine/content/content.h"
#include "engine/objects/scene_object.h"

// How each kind of chest looks and sounds.
class GachaRewardData : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<GachaRewardData>& type);

    struct Mapping {
        static void Describe(engine::TypeBuilder<Mapping>& type);

        engine::SceneObject* SpawnComet(engine::SceneObject& parent) const {
            return Comet ? &engine::Instantiate(*Comet, &parent) : nullptr;
        }

        std::string VisualTypeId;
        engine::Ref<engine::SceneObject> Comet;
        engine::Ref<engine::Sprite> CometIcon;
        std::string AudioID;
    };

    // The first that is for either; or none.
    const Mapping* FindDataForGacha(const std::string& gachaVisualTypeId,
                                    const std::string& optionalDisplayOverride = {}) const;

private:
    std::vector<Mapping> m_mappings;
};
