#pragma once

#include "engine/shown/motion/curve.h"
#include "game/core/pools/pool.h"

// A pooled visual that flies from one place to another as its owner drives it.
class DrivenInterpolatingMovementPoolableObject : public QM::Poolable {
public:
    static void Describe(engine::TypeBuilder<DrivenInterpolatingMovementPoolableObject>& type);

    void Init(engine::Vec3 origin, engine::Vec3 target);
    void Process(float progress);  // from 0 to 1
    void OnUpdate() override;

private:
    engine::Curve m_heightAnimCurve;  // how much of the way up or down is made at which progress
    bool m_lookAlongMovement = false;

    engine::Vec3 m_origin;
    engine::Vec3 m_target;
    engine::Vec3 m_currentPosition;
    engine::Quat m_lookAtDirection;
};
