#pragma once

#include <vector>

#include "game/abilities/general/life_drain_beam.h"

// Shows beams from the casting hero to its victims, one at a time and well spread over them.
class HarvestOfSpirits_View : public QM::Poolable {
public:
    static void Describe(engine::TypeBuilder<HarvestOfSpirits_View>& type);

    void OnAllocFromPool() override;
    void OnUpdate() override;

    void ProcessVictims(LockstepEntity* parent, const std::vector<EntityHandle>& victims);  // may start a beam

protected:
    virtual void SpawnBeam(LockstepEntity& source, LockstepEntity& victim);

private:
    std::vector<engine::Ref<engine::SceneObject>> m_lifeDrainTemplates;
    std::vector<float> m_lifeDrainTemplateLengthThresholds;  // one for each template: it serves longer ways
    float m_minTimeBetweenBeams = 0;                         // seconds

    float m_beamTimer = 0;
    BeamTargets m_targets;
};
