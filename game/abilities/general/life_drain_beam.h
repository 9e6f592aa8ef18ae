#pragma once

#include "game/core/pools/pool_manager.h"
#include "game/sim/entities/entity_reference.h"

// A short-lived beam from a source to a victim, in a pool. The battle view derives the one that is seen.
class LifeDrainBeam : public QM::Poolable {
public:
    static void Describe(engine::TypeBuilder<LifeDrainBeam>& type) { type.Class<QM::Poolable>("LifeDrainBeam"); }

    virtual void Init(LockstepEntityReference* /*source*/, engine::Transform* /*sourceTransform*/,
                      LockstepEntityReference* /*target*/, float /*targetHeight*/) {}
};
