#pragma once

#include <vector>

#include "engine/objects/scene_object.h"
#include "game/core/services/asset_resource.h"
#include "game/player/catalogue/stats_container.h"
#include "game/player/catalogue/upgrade_method.h"

// What the front end shows of one unit: "units/frontend/<id>_FrontEnd"; the tower's is a resource.
class UnitContainerFrontEnd : public engine::Asset, public DisplayedStats {
public:
    static void Describe(engine::TypeBuilder<UnitContainerFrontEnd>& type);
    static UnitContainerFrontEnd* Find(const std::string& unitId);  // none for a unit that is never shown

    const StatsContainer* DisplayedStatData() const override;      // unless it is set: "<id>_StatsContainer"
    std::span<const UnitStatsHolder> GetDisplayStatTypes() const;  // in the order of display
    bool IsStatSupported(UnitStatType statType) const;
    const UnitStatsHolder* GetStatForDefinitionByStatType(UnitStatType statType, bool isRef) const;  // or none
    void EnsureStatsContainer() const;  // the getters do it by themselves
    const AnimationValues* AnimationMetaData() const { return m_animationMetaData.Get(); }
    TargetingPriorities TargetingData() const;

    mutable engine::Ref<StatsContainer> m_displayedStatData;
    UnitStatType m_displayedStat = UnitStatType::Health;  // for where there is room for one only
    engine::Ref<AnimationValues> m_animationMetaData;
    std::vector<engine::Ref<TargetingPriority>> m_targetingData;
    QM::AssetResource m_audioController;  // may be unset

    // --- Its model, which may be none, and where each stage puts it
    engine::Ref<engine::SceneObject> m_frontEndTemplate;
    engine::Vec3 m_homeScreenPosition;
    engine::Quat m_homeScreenRotation;
    engine::Vec3 m_homeScreenScale{1, 1, 1};
    engine::Vec3 m_gachaScreenPosition;
    engine::Vec3 m_gachaScreenRotation;  // in degrees
    float m_gachaScreenScale = 1;
    engine::Vec3 m_detailsCameraPosition{9, 3, -3};
    engine::Vec3 m_detailsCameraRotation{0, -180, 0};  // only its pitch counts
    float m_sphereRadius = 0, m_sphereYOffset = 0;     // where it can be touched in augmented reality; 0: as any model

    float SpawnUpgradeParticles(engine::Transform& parent, UpgradeMethod upgradeMethod) const;  // for how many seconds

private:
    engine::Ref<engine::SceneObject> m_levelUpgradeParticleTemplate;
    float m_levelUpgradeParticleDuration = 0;
};
