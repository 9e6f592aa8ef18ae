#pragma once

#include <array>
#include <vector>

#include "game/ar/session/ar_view.h"
#include "game/core/messages/messaging.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/stats/tower_container.h"

namespace Messages {
// The index of the player who lost it, and the tower.
inline constexpr QM::Message<int, LockstepEntityReference*> OnTowerDestroyed{"OnTowerDestroyed"};
}  // namespace Messages

// A player's tower. Its end counts for the match and is reported once; ruins are left in its place.
class UnitTower : public UnitBase {
public:
    static void Describe(engine::TypeBuilder<UnitTower>& type);

    enum class TowerVisualMode { Standard, AR };

    void Init(LockstepEntity* parent, FixedVec3 target) override;
    int OnDeath() override;
    void SetFrozenAnimState(bool frozen) override;

    // The model that is seen now, on which hits flash. None without content.
    engine::SceneObject* ActiveModel() const { return m_models[ARView::IsOn() ? 1 : 0].Get(); }

private:
    void OverrideTowerHealthFromMatchConfig(bool isLocalPlayer);
    void OnApplyAttackDelegate(const AttackInfo& attack, Fixed damageApplied);

    // Its looks: a model and ruins for the normal view, and others for augmented reality.
    struct View {
        const TowerContainer::TowerData& content;
        engine::Transform* place;
        const char* modelSuffix;
        const char* remainsSuffix;
        TowerVisualMode mode;
    };
    void BuildViews();
    void BuildView(const View& view);

    engine::Ref<engine::Transform> m_standardTowerTransform;
    engine::Ref<engine::Transform> m_ARTowerTransform;
    std::array<engine::Ref<engine::SceneObject>, 2> m_models;  // by mode
    std::vector<engine::Ref<engine::SceneObject>> m_deathRemains;
    bool m_deathReported = false;
};
