#pragma once

#include <vector>

#include "game/core/pools/pool.h"

// On a pooled object that has had effects from other pools put on it: when it goes, they go back to theirs.
class EffectCarrier : public QM::Poolable {
public:
    static void Describe(engine::TypeBuilder<EffectCarrier>& type);

    // At the offset from `parent`, unturned and at scale 1.
    static void Attach(engine::SceneObject& effect, engine::Transform& parent, engine::Vec3 offset = {});
    static void PutBelow(engine::SceneObject& object, engine::Transform& parent, engine::Vec3 offset);  // not pooled

    void OnReturnToPool() override;

private:
    void ForgetThoseThatLeft();

    std::vector<engine::Ref<engine::SceneObject>> m_effects;
};
