#pragma once

#include <vector>

#include "engine/shown/motion/curve.h"
#include "game/core/pools/pool_manager.h"
#include "game/sim/entities/entity_handle.h"

// A short-lived beam from a pool: a mask sweeps along its model, which rolls, arcs and follows both ends.
class LifeDrainBeam : public QM::Poolable {
public:
    static void Describe(engine::TypeBuilder<LifeDrainBeam>& type);

    void Init(LockstepEntity& srcEntity, engine::Transform& srcTransform, LockstepEntity& dstEntity, float dstHeight);
    void OnUpdate() override;

private:
    void Place(float seconds, float blend);
    void WriteValues() const;

    float m_unscaledLength = 2;  // of the model, along z
    float m_duration = 2;        // seconds; long ones take up to twice that
    engine::Curve m_arcHeightFromLength;
    bool m_reverseProgress = false;  // the mask sweeps from 0 to 1
    float m_intensity = 1;

    EntityHandle m_srcEntity;
    EntityHandle m_dstEntity;
    engine::Ref<engine::Transform> m_srcTransform;
    engine::Vec3 m_srcPos;  // in gameplay space; it trails after the source
    float m_dstHeight = 0;
    float m_lifeTimer = 0;  // from 1 to 0
    float m_lifeTimerRate = 0;
    float m_roll = 0;  // degrees
    float m_rollRate = 0;
    float m_length = 0;
    float m_maskScale = 0;
    float m_arcHeight = 0;
    float m_currentIntensity = 0;
};

// Whose turn it is for a beam, so that they jump between victims and between places.
class BeamTargets {
public:
    void Clear() { m_targetsHit.clear(); }
    LockstepEntity* Next(const std::vector<EntityHandle>& victims);  // none when the best is no unit with health

private:
    float Score(const LockstepEntity& victim) const;

    std::vector<EntityHandle> m_targetsHit;  // the last few, the oldest first
};

// The last template whose threshold the length exceeds, else the first; none without any.
const engine::SceneObject* BeamTemplateFor(const LockstepEntity& source, const LockstepEntity& victim,
                                           const std::vector<engine::Ref<engine::SceneObject>>& templates,
                                           const std::vector<float>& lengthThresholds);
void SpawnLifeDrainBeam(const engine::SceneObject* original, LockstepEntity& source, engine::Transform* start,
                        LockstepEntity& victim, float height);
