#pragma once

#include "game/sim/entities/entity.h"

// A spell that lies where it was aimed at, and faces as its caster does.
class SpellBase : public LockstepEntity {
public:
    static void Describe(engine::TypeBuilder<SpellBase>& type);

    void Init(LockstepEntity* parent, FixedVec3 target) override;
    void OnUpdate() override;
    bool ExcitesBattlefield() const override { return true; }
};
