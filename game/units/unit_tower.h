#pragma once

#include <vector>

#include "game/core/messaging.h"
#include "game/units/tower_container.h"
#include "game/units/unit_base.h"

namespace Messages {
// The index of the player who lost it, and the tower.
inline constexpr QM::Message<int, LockstepEntityReference*> OnTowerDestroyed{"OnTowerDestroyed"};
}  // namespace Messages

// A player's tower. Its end counts for the match and is reported once; ruins are left in its place.
class UnitTower : public UnitBase {
public:
    static void Describe(engine::TypeBuilder<UnitTower>& type);

    void Init(LockstepEntity* parent, FixedVec3 target) override;
    int OnDeath() override;
    void SetFrozenAnimState(bool frozen) override;

private:
    void OverrideTowerHealthFromMatchConfig(bool isLocalPlayer);
    void OnApplyAttackDelegate(const AttackInfo& attack, Fixed damageApplied);

    // Its looks: a model and ruins for the normal view, and others for augmented reality.
    struct View {
        const TowerContainer::TowerData& content;
        engine::Transform* place;
        const char* modelSuffix;
        const char* remainsSuffix;
        bool augmentedReality;
    };
    void BuildViews();
    void BuildView(const View& view);

    engine::Ref<engine::Transform> m_standardTowerTransform;
    engine::Ref<engine::Transform> m_ARTowerTransform;
    std::vector<engine::Ref<engine::SceneObject>> m_models;
    std::vector<engine::Ref<engine::SceneObject>> m_deathRemains;
    bool m_deathReported = false;
};
