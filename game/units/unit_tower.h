#pragma once

#include <array>

#include "game/units/tower_container.h"
#include "game/units/unit_base.h"

// A player's tower. Its end counts for the match and is reported once; ruins are left in its place.
class UnitTower : public UnitBase {
public:
    static void Describe(engine::TypeBuilder<UnitTower>& type);

    void Init(LockstepEntity* parent, FixedVec3 target) override;
    int OnDeath() override;

private:
    void OverrideTowerHealthFromMatchConfig(bool isLocalPlayer);
    void OnApplyAttackDelegate(const AttackInfo& attack, Fixed damageApplied);

    // Models and ruins, made for each life: one pair for the normal and one for the augmented-reality view.
    void BuildView(engine::Transform* place, const TowerContainer::TowerData& models, bool showWhenInAR);
    void RemoveViews();

    engine::Ref<engine::Transform> m_standardTowerTransform;
    engine::Ref<engine::Transform> m_ARTowerTransform;
    std::vector<engine::Ref<engine::SceneObject>> m_models;
    std::vector<engine::Ref<engine::SceneObject>> m_deathRemains;
    bool m_deathReported = false;
};
