#pragma once

#include "game/sim/entities/entity.h"

// The stomp of a hero, where it stands: it shows the hero's ability and shakes the camera. Its components do the rest.
class TrundlebeastStomp : public LockstepEntity {
public:
    static void Describe(engine::TypeBuilder<TrundlebeastStomp>& type) {
        type.Class<LockstepEntity>("TrundlebeastStomp");
    }

    void Init(LockstepEntity* parent, FixedVec3 target) override;
    void OnUpdate() override;
};
