#pragma once

#include "engine/content/content.h"
#include "engine/objects/scene_object.h"

// The models of a match's towers and of their ruins, for the normal and for the augmented-reality view.
class TowerContainer : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<TowerContainer>& type);

    struct TowerData {
        static void Describe(engine::TypeBuilder<TowerData>& type);
        engine::Ref<engine::SceneObject> TowerTemplate;
        engine::Ref<engine::SceneObject> TowerDestructionTemplate;
    };
    TowerData m_towerStandardInfo;
    TowerData m_towerARInfo;
};
