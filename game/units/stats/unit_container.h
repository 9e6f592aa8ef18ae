#pragma once

#include "engine/shown/pictures/texture.h"
#include "game/core/services/asset_resource.h"
#include "game/player/catalogue/unit_stat_data.h"

// All that a match loads of one unit.
class UnitContainer : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<UnitContainer>& type);

    engine::Ref<engine::SceneObject> m_inGameTemplate;
    engine::Ref<engine::Texture> m_cardSprite;
    engine::Ref<engine::Texture> m_abilityCardSprite;
    QM::AssetResource m_audioController;  // its sounds
    engine::Ref<engine::Asset> m_aiData;  // how the computer opponent sees it
    int m_numToPreAlloc = 0;              // for each player who has it
    StatsData_Container UnitStatsDataContainer;
};
