#pragma once

#include <vector>

#include "engine/fixed/fixed.h"
#include "game/abilities/general/life_drain_beam.h"

class UnitBase;
class UnitTower;

// One who is being drained, or whose life is linked to a hero's.
struct LifeDrainVictim {
    EntityHandle m_entityRef;
    Fixed m_tickTimer;  // in tick periods: at 0 the next tick is due
};

// Beams from a unit's staff, or from its tower, to one of its victims at a time.
class VesperineLifeDrain_View : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<VesperineLifeDrain_View>& type);

    void Init();
    void ProcessVictims(UnitBase& general, UnitTower* tower, const std::vector<LifeDrainVictim>& victims);
    void SpawnImpactEffect(engine::Vec3 gameplayPos) const;

    void OnUpdate() override;

private:
    engine::Ref<engine::SceneObject> m_lifeDrainImpactTemplate;
    std::vector<engine::Ref<engine::SceneObject>> m_lifeDrainTemplates;
    std::vector<float> m_lifeDrainTemplateLengthThresholds;  // one for each template: it serves longer ways
    float m_minTimeBetweenBeams = 0;                         // seconds
    engine::Ref<engine::Transform> m_staffTransform;
    engine::Ref<engine::Transform> m_towerBeamTransform;
    float m_beamOnGeneralChance = 0.5f;

    float m_beamTimer = 0;
    BeamTargets m_targets;
};
