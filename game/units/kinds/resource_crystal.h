#pragma once

#include "game/sim/entities/entity.h"

struct AttackInfo;

// A crystal on the arena that breaks when its health is gone.
class ResourceCrystal : public LockstepEntity {
public:
    static void Describe(engine::TypeBuilder<ResourceCrystal>& type);
    void Init(LockstepEntity* parent, FixedVec3 target) override;
    void OnUpdate() override;

private:
    void OnAttacked(const AttackInfo& attack, Fixed damageDone);

    engine::Ref<engine::SceneObject> m_destroyFX;
};
